/*
 * Shows all customers or one segment of them, with a search, a count and an empty state.
 * `useSegment` takes the segment from the route, and text and segment go through
 * `useFoundCustomers` into both the count and the records. There are two ways to add a guest: the
 * header button opens the full screen, while the empty state opens a dialog over the list.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { EmptyList } from '@/components/EmptyList';
import { HeaderButton } from '@/components/HeaderButton';
import { SearchField } from '@/components/SearchField';
import { useHeaderRight } from '@/components/useHeaderRight';
import type { CrmSegment } from '@/domain/customers/types';
import type { ScreenRoute } from '@/screens/routes';
import { Colors, Type } from '@/theme';
import { CustomerRecords } from '../CustomerRecords';
import { useFoundCustomers } from '../useFoundCustomers';
import { QuickAdd } from './QuickAdd';

/**
 * This list is also what a route's segment is checked against, so a value missing here can't be
 * opened by navigation.
 */
const SEGMENTS = [
  { value: 'all', label: 'All' },
  { value: 'repeat', label: 'Repeat' },
  { value: 'inactive90', label: 'Inactive 90d' },
  { value: 'vip', label: 'VIP' },
  { value: 'highSpend', label: 'High spend' },
  { value: 'new30', label: 'New 30d' },
] as const satisfies readonly { value: CrmSegment | 'all'; label: string }[];

/**
 * Milliseconds without typing before the text is sent to the server.
 */
const SETTLED_MS = 320;

export function CustomerListScreen() {
  const navigation = useNavigation();
  const [text, setText] = useState('');
  const [segment, setSegment] = useSegment();
  const [isAdding, setAdding] = useState(false);
  const found = useFoundCustomers(text, segment, SETTLED_MS);
  // `total` is undefined until the server has answered for the current text and segment, so the
  // count then names only the loaded rows. With VIP chosen it may read "3 shown · 130 total", but
  // with "All" just "3 shown".
  const { rows, total } = found;

  const add = () => navigation.navigate('CrmAddCustomer');
  useHeaderRight(<HeaderButton icon="person-add-outline" label="Add" onPress={add} />);

  // Separates a search without matches from having no customers, which need different advice.
  // Spaces alone don't count as a search.
  const isNarrowed = text.trim() !== '' || segment !== 'all';
  // A first digit brings up the phone keypad, whereas text starting with "+" keeps the search
  // keyboard. `QuickAdd` stays mounted while closed, because its draft lives in its own state.
  return (
    <>
      <CustomerRecords
        isFull
        found={found}
        head={
          <>
            <SearchField
              value={text}
              onChangeText={setText}
              placeholder="Search by name or phone"
              inputMode={/^\d/.test(text) ? 'tel' : 'search'}
            />
            <ChipRow options={SEGMENTS} value={segment} onChange={setSegment} />
            {rows.length > 0 && (
              <Text style={styles.count}>
                {`${rows.length} shown${segment !== 'all' && total ? ` · ${total} total` : ''}`}
              </Text>
            )}
          </>
        }
        empty={
          <EmptyList
            scene="empty-no-orders"
            title={isNarrowed ? 'No matches' : 'No customers yet'}
            subtitle={
              isNarrowed
                ? 'Try another search or filter'
                : 'Customers appear automatically when orders are paid with a phone number'
            }
            actionLabel="Add customer"
            onAction={() => setAdding(true)}
          />
        }
      />
      <QuickAdd open={isAdding} onClose={() => setAdding(false)} />
    </>
  );
}

type Segment = (typeof SEGMENTS)[number]['value'];

/** The segment that the route asks for, until staff choose another. */
function useSegment() {
  const { params } = useRoute<ScreenRoute<'CrmCustomers'>>();
  // Gives undefined for a missing or unknown segment: 'today' finds no entry, so the list starts
  // with "All".
  const wanted = SEGMENTS.find(({ value }) => value === params?.segment)?.value;
  const [segment, setSegment] = useState<Segment>(wanted ?? 'all');
  // Runs only when the route's known segment changes, so a chip that staff chose survives other
  // renders. An unknown segment leaves the current choice alone.
  useEffect(() => {
    if (wanted) setSegment(wanted);
  }, [wanted]);
  return [segment, setSegment] as const;
}

const styles = StyleSheet.create({ count: { ...Type.label, color: Colors.textSecondary } });
