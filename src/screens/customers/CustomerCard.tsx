/*
 * Draws one customer as a list card with initials, name, phone, order count and money spent. The
 * full variant adds the source and a badge. The two text helpers serve other customer screens as
 * well.
 */
import { Badge } from '@/components/Badge';
import { Initials } from '@/components/Initials';
import { ListCard } from '@/components/ListCard';
import type { CrmCustomerRow } from '@/domain/customers/types';
import { firstLetters } from '@/utils/firstLetters';
import { formatWholeRupees } from '@/utils/money';

/**
 * A customer without a name gets the first character of the phone, and one without either gets a
 * question mark.
 */
export const initialOf = ({ name, phone }: Pick<CrmCustomerRow, 'name' | 'phone'>): string =>
  firstLetters(name || phone || '?', 1).toUpperCase();

/** Turns "walk_in" into "walk in". */
export const inWords = (key: string): string => key.replaceAll('_', ' ');

interface Props {
  customer: CrmCustomerRow;
  /** Adds how the customer came to the restaurant, and the badge of a special guest. */
  isFull?: boolean;
  onOpen: (id: string) => void;
}

export function CustomerCard({ customer, isFull = false, onOpen }: Props) {
  const { id, name, phone, totalOrders, totalSpent, primarySource, customerType } = customer;
  const source = isFull && primarySource ? ` · ${inWords(primarySource)}` : '';
  // VIP goes before the order count: a vip with five orders reads "VIP", a regular with two reads
  // "Repeat", and one with a single order has no badge.
  const badge = customerType === 'vip' ? 'VIP' : totalOrders >= 2 ? 'Repeat' : '';
  return (
    <ListCard
      leading={<Initials letters={initialOf(customer)} />}
      title={name || (isFull ? 'Unnamed customer' : 'Unnamed')}
      meta={`${phone} · ${totalOrders} orders · ${formatWholeRupees(totalSpent)}${source}`}
      badge={isFull && badge ? <Badge label={badge} variant={badge === 'VIP' ? 'warning' : 'info'} /> : null}
      onPress={() => onOpen(id)}
    />
  );
}
