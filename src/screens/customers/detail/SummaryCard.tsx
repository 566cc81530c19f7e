/*
 * Draws the head of a customer's record: who the guest is, then six figures, the last visit and
 * the favourite items. Everything comes from the one `customer` prop and the card keeps no state.
 * Missing values get a fallback text, while an empty list of favourites leaves its line out.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '@/components/Card';
import { Initials } from '@/components/Initials';
import { StatTiles } from '@/components/StatTiles';
import type { CrmCustomer } from '@/domain/customers/types';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { initialOf, inWords } from '../CustomerCard';
import { dateOf } from './dates';

/**
 * A guest who came today shows 0 days since the visit, because `??` puts the dash only in place of
 * null or undefined. `favoriteItems` has to be an array, as its length is read without a check.
 */
export function SummaryCard({ customer }: { customer: CrmCustomer }) {
  const { name, phone, customerType, primarySource, lastVisitAt, favoriteItems } = customer;
  // `||` also catches an empty type. With no type and the source 'dine_in', the text handed to
  // `inWords` is "regular · from dine_in"; without a source it is just "regular".
  const kind = customerType || 'regular';
  return (
    <Card>
      <View style={styles.head}>
        <Initials size={56} letters={initialOf(customer)} />
        <View style={styles.texts}>
          <Text style={styles.name}>{name || 'Unnamed customer'}</Text>
          <Text style={styles.text}>{phone}</Text>
          <Text style={[styles.text, styles.kind]}>
            {inWords(primarySource ? `${kind} · from ${primarySource}` : kind)}
          </Text>
        </View>
      </View>
      <StatTiles
        perRow={3}
        stats={[
          { label: 'Lifetime value', value: formatWholeRupees(customer.lifetimeValue) },
          { label: 'Orders', value: customer.totalOrders },
          { label: 'Avg order', value: formatWholeRupees(customer.avgOrderValue) },
          { label: 'Highest bill', value: formatWholeRupees(customer.highestBill) },
          { label: 'Visits', value: customer.visitCount },
          { label: 'Days since visit', value: customer.daysSinceLastVisit ?? '—' },
        ].map((stat) => ({ ...stat, color: Colors.primary }))}
      />
      <Text style={styles.text}>{`Last visit: ${dateOf(lastVisitAt)}`}</Text>
      {favoriteItems.length > 0 && (
        <Text style={styles.text}>{`Favorites: ${favoriteItems.join(', ')}`}</Text>
      )}
    </Card>
  );
}

/**
 * `texts` takes the width left beside the initials, so a long name wraps inside the row.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  texts: { flex: 1, gap: Space[0.5] },
  name: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  text: { ...Type.body, color: Colors.textSecondary },
  kind: { textTransform: 'capitalize' },
});
