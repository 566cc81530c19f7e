import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { CustomerFields, type TypedCustomer } from './CustomerFields';
import { useKeptText } from './useKeptText';

interface Props extends TypedCustomer {
  /** With every letter: whoever taps the button hasn't left the field before. */
  onSaveToCart: (customer: TypedCustomer) => void;
}

/** Who gets this bill, if anybody asks. */
export function CustomerDetailsCard({ name, phone, onSaveToCart }: Props) {
  const colors = useThemeColors();
  const [typedName, typeName] = useKeptText(name);
  const [typedPhone, typePhone] = useKeptText(phone);
  return (
    <View style={[styles.card, { backgroundColor: colors.surface, borderColor: colors.border }]}>
      <View style={styles.head}>
        <Icon name="person-outline" size={IconSize.sm} color={colors.primary} />
        <Text style={[styles.title, { color: colors.textPrimary }]}>Customer</Text>
        <Text style={[styles.subtitle, { color: colors.textSecondary }]}>Optional · used on bill & CRM</Text>
      </View>
      <CustomerFields
        countsDigits
        name={typedName}
        phone={typedPhone}
        onChange={(customer) => {
          typeName(customer.name);
          typePhone(customer.phone);
          onSaveToCart({ name: customer.name.trim(), phone: customer.phone.trim() });
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: Space[2], padding: Space[3], borderWidth: Layout.divider, borderRadius: BorderRadius.lg },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: Space[2] },
  title: { ...Type.label, fontWeight: FontWeight.bold },
  subtitle: { ...Type.caption, flexShrink: 1 },
});
