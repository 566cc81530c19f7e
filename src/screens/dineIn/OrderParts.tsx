import { StyleSheet, Text, View } from 'react-native';
import { KotNoteField } from '@/components/KotNoteField';
import { TextField } from '@/components/TextField';
import { kotQuickTextsFromUser } from '@/domain/restaurant/kotQuickTexts';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, FontWeight, Frame, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import type { Guest } from './billAndCollect';

export function TotalCard({ isBill, total }: { isBill: boolean; total: number }) {
  return (
    <View style={styles.total}>
      <View style={styles.texts}>
        <Text style={styles.label}>{isBill ? 'Amount due' : 'Order total'}</Text>
        <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>
          {isBill ? 'Choose payment, then tap Collect below.' : 'Sent and new items on this table'}
        </Text>
      </View>
      <Text style={styles.amount}>{formatRupees(total)}</Text>
    </View>
  );
}

interface GuestFieldsProps {
  typed: Guest;
  onType: (part: Partial<Guest>) => void;
  nameLabel: string;
  phoneLabel: string;
}

export function GuestFields({ typed, onType, nameLabel, phoneLabel }: GuestFieldsProps) {
  return (
    <View style={styles.fields}>
      <View style={styles.field}>
        <TextField
          label={nameLabel}
          autoCapitalize="words"
          value={typed.name}
          onChangeText={(name) => onType({ name })}
        />
      </View>
      <View style={styles.field}>
        <TextField
          label={phoneLabel}
          keyboardType="phone-pad"
          value={typed.phone}
          onChangeText={(phone) => onType({ phone })}
        />
      </View>
    </View>
  );
}

/** A note for the kitchen, printed on the table's tickets. It is stored with each letter. */
export function TableKotNote({ tableId, note }: { tableId: string; note: string }) {
  const user = useAuthStore((session) => session.user);
  return (
    <KotNoteField
      label="KOT note (dine-in)"
      quickTexts={kotQuickTextsFromUser(user)}
      value={note}
      onChange={(notes) => useDineInStore.getState().setCustomerInfo(tableId, { notes })}
    />
  );
}

const styles = StyleSheet.create({
  total: {
    ...Frame.lg,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: Space[3],
    paddingVertical: Space[2.5],
    paddingHorizontal: Space[3],
    backgroundColor: Colors.primarySubtle,
    borderColor: Colors.primaryTintBorder,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 144 },
  label: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  amount: { ...Type.h1, fontVariant: ['tabular-nums'], color: Colors.primaryPressed },
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  field: { flex: 1, minWidth: 136 },
});
