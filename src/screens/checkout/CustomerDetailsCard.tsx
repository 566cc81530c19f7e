/*
 * Lets staff enter the guest's name and number right on the checkout screen, without a save
 * button. Each change goes two ways: as typed into the local text that the fields show, and
 * trimmed to the cart.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Box, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { CustomerFields, type TypedCustomer } from './CustomerFields';
import { useKeptText } from './useKeptText';

interface Props extends TypedCustomer {
  /** Called with every letter: a tap on the sell button doesn't take the focus from the field first. */
  onSaveToCart: (customer: TypedCustomer) => void;
}

export function CustomerDetailsCard({ name, phone, onSaveToCart }: Props) {
  // What the field shows is kept apart from the cart's value, because the two differ while
  // somebody types: 'Guest ' is stored as 'Guest'.
  const [typedName, typeName] = useKeptText(name);
  const [typedPhone, typePhone] = useKeptText(phone);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Icon name="person-outline" size={IconSize.sm} color={Colors.primary} />
        <Text style={styles.title}>Customer</Text>
        <Text style={styles.subtitle}>Optional · used on bill & CRM</Text>
      </View>
      <CustomerFields
        countsDigits
        name={typedName}
        phone={typedPhone}
        onChange={(customer) => {
          // The untrimmed text goes back to the field; otherwise the space between two names would
          // vanish as soon as it was typed.
          typeName(customer.name);
          typePhone(customer.phone);
          // Both values are sent each time, also when only one has changed. A field that was
          // emptied arrives as an empty string.
          onSaveToCart({ name: customer.name.trim(), phone: customer.phone.trim() });
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2], padding: Space[3] },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: Space[2] },
  title: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  subtitle: { ...Type.caption, flexShrink: 1, color: Colors.textSecondary },
});
