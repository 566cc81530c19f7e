import { StyleSheet, Text, TextInput, View } from 'react-native';
import { appendKotQuickText, noteHoldsQuickText } from '@/domain/restaurant/kotQuickTexts';
import { BorderRadius, Box, Colors, FontSize, FontWeight, IconSize, NoOutline, Space, Type } from '@/theme';
import { FilterChip } from './FilterChip';
import { Icon } from './Icon';

interface Props {
  value: string;
  onChange: (note: string) => void;
  /** From `kotQuickTextsFromUser(user)`. A tap on one adds it to the note. */
  quickTexts: readonly string[];
  label?: string;
  placeholder?: string;
}

/** A note for the kitchen, printed on the order's ticket. It has no limit: its last words may name an allergy. */
export function KotNoteField({
  value,
  onChange,
  quickTexts,
  label = 'KOT note',
  placeholder = 'Note for kitchen (e.g. daily vegetable of thali)',
}: Props) {
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Icon name="restaurant-outline" size={IconSize.xs} color={Colors.primary} />
        <Text style={styles.label}>{label}</Text>
      </View>
      <TextInput
        multiline
        value={value}
        onChangeText={onChange}
        accessibilityLabel={label}
        placeholder={placeholder}
        placeholderTextColor={Colors.textSecondary}
        style={styles.input}
      />
      <View style={styles.chips}>
        {quickTexts.map((text) => (
          <FilterChip
            key={text}
            label={text}
            active={noteHoldsQuickText(value, text)}
            onPress={() => onChange(appendKotQuickText(value, text))}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2], padding: Space[3] },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  label: { ...Type.label, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  input: {
    ...NoOutline,
    minHeight: 64,
    padding: Space[2.5],
    borderRadius: BorderRadius.sm,
    fontSize: FontSize.md,
    textAlignVertical: 'top',
    color: Colors.textPrimary,
    backgroundColor: Colors.background,
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
});
