/*
 * Puts a search field and segment chips above the customer records of the hub. Text and segment
 * are controlled by the parent, and each change comes back as props into `useFoundCustomers`,
 * whose whole result goes to `CustomerRecords`.
 */
import { ChipRow } from '@/components/ChipRow';
import { EmptyList } from '@/components/EmptyList';
import { SearchField } from '@/components/SearchField';
import type { CrmSegment } from '@/domain/customers/types';
import { CustomerRecords } from '../CustomerRecords';
import { useFoundCustomers } from '../useFoundCustomers';

/**
 * `satisfies` checks the values against the known segments but keeps them literal, so `HubSegment`
 * is exactly this list and grows with it. The chips are offered from the same list.
 */
const SEGMENTS = [
  { value: 'all', label: 'All' },
  { value: 'today', label: 'Today' },
  { value: 'recent', label: 'Recent' },
  { value: 'repeat', label: 'Repeat' },
  { value: 'vip', label: 'VIP' },
  { value: 'inactive90', label: 'Inactive' },
] as const satisfies readonly { value: CrmSegment | 'all'; label: string }[];

export type HubSegment = (typeof SEGMENTS)[number]['value'];

/**
 * Milliseconds without typing before the server is asked. Until then, customers already loaded are
 * filtered by the new text.
 */
const SETTLED_MS = 300;

interface Props {
  text: string;
  onChangeText: (text: string) => void;
  segment: HubSegment;
  onChangeSegment: (segment: HubSegment) => void;
  onAdd: () => void;
}

/**
 * The hook is called inside the JSX, which is allowed because it runs on every render; it must not
 * move behind a condition.
 */
export function HubCustomers({ text, onChangeText, segment, onChangeSegment, onAdd }: Props) {
  return (
    <CustomerRecords
      found={useFoundCustomers(text, segment, SETTLED_MS)}
      roomBelow={88}
      head={
        <>
          <SearchField value={text} onChangeText={onChangeText} placeholder="Search name or phone" />
          <ChipRow options={SEGMENTS} value={segment} onChange={onChangeSegment} />
        </>
      }
      empty={
        <EmptyList
          scene="empty-no-orders"
          title="No customers"
          subtitle="Add one or wait for paid orders with a phone number"
          actionLabel="Add customer"
          onAction={onAdd}
        />
      }
    />
  );
}
