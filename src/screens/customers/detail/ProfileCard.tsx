/*
 * Shows a customer's profile as labelled values in a card, with a button that hands editing to the
 * caller. A missing or empty value appears as a dash in a paler colour, so the fields keep their
 * places for every customer.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Card } from '@/components/Card';
import type { CrmCustomer } from '@/domain/customers/types';
import { Colors, Space, Type } from '@/theme';

/**
 * Label first, then the key in the record. `as const` keeps the keys as literal types, without
 * which `customer[name]` wouldn't compile.
 */
const FIELDS = [
  ['Address', 'address'],
  ['Email', 'email'],
  ['Birthday', 'birthday'],
  ['Anniversary', 'anniversary'],
  ['Company', 'companyName'],
  ['GST', 'gstNumber'],
  ['Allergies', 'allergies'],
  ['Diet', 'dietaryPreferences'],
  ['Preferred table', 'preferredTable'],
] as const;

export const ProfileCard = ({ customer, onEdit }: { customer: CrmCustomer; onEdit: () => void }) => (
  <Card title="Profile" action={<Button size="sm" variant="ghost" label="Edit" onPress={onEdit} />}>
    <View style={styles.fields}>
      {FIELDS.map(([label, name]) => (
        <View key={name} style={styles.field}>
          <Text style={styles.label}>{label}</Text>
          <Text style={[styles.value, !customer[name] && styles.none]}>{customer[name] || '—'}</Text>
        </View>
      ))}
    </View>
  </Card>
);

/**
 * With a basis of 45% two fields fit a line and a third wraps. The ninth is alone on its line and
 * grows to the full width.
 */
const styles = StyleSheet.create({
  fields: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[3], rowGap: Space[3] },
  // Two in a row.
  field: { flexGrow: 1, flexBasis: '45%', gap: Space[0.5] },
  label: { ...Type.caption, color: Colors.textSecondary },
  value: { ...Type.body, color: Colors.textPrimary },
  none: { color: Colors.textHint },
});
