import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Pill, type PillLook } from '@/components/Pill';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { hubCard } from './hubCardStyles';
import { SupplierAvatar } from './SupplierAvatar';

interface Props {
  supplier: string;
  /** Number and date. */
  about: string;
  status: PillLook & { label: string };
}

/** What a name needs to keep its words whole. */
const NAME_WIDTH = 100;

/** Whose goods or bill a card is about. With large text the state goes below the name. */
export function SupplierHead({ supplier, about, status }: Props) {
  const { fontScale } = useWindowDimensions();
  return (
    <View style={styles.head}>
      <SupplierAvatar name={supplier} />
      <View style={styles.texts}>
        <View style={[styles.names, { flexBasis: NAME_WIDTH * fontScale }]}>
          <Text numberOfLines={2} style={styles.name}>
            {supplier}
          </Text>
          <Text style={hubCard.meta}>{about}</Text>
        </View>
        <Pill dot label={status.label} look={status} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', gap: Space[3] },
  texts: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[3], rowGap: Space[1] },
  names: { flexGrow: 1, flexShrink: 1 },
  name: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
