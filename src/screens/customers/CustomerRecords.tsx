/*
 * Lists the customers of a search, in two columns on a tablet and one on a phone. The caller
 * supplies the search head, the empty state and the found data; a tap opens the customer's detail
 * page. Above the rows stand new customers that still wait to be sent, and below them a line tells
 * how many matches aren't shown.
 */
import { useNavigation } from '@react-navigation/native';
import type { ReactElement } from 'react';
import { StyleSheet, Text } from 'react-native';
import { NotLoaded } from '@/components/Loaded';
import { RecordList } from '@/components/RecordList';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { useTabletLayout } from '@/components/useTabletLayout';
import { formatMsg, useTranslation } from '@/i18n';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { Colors, Type } from '@/theme';
import { textOf } from '@/utils/serverValues';
import { CustomerCard } from './CustomerCard';
import type { FoundCustomers } from './useFoundCustomers';

interface Props {
  found: FoundCustomers;
  /** Search field and segments. */
  head: ReactElement;
  empty: ReactElement;
  /**
   * Passed on to each card, which then shows source and badge too.
   */
  isFull?: boolean;
  roomBelow?: number;
}

/** The customers that a search has found. */
export function CustomerRecords({ found, head, empty, isFull, roomBelow }: Props) {
  const navigation = useNavigation();
  const { isTablet } = useTabletLayout();
  // `total` may be undefined, and is then handed to the foot as it is: subtracting from it would
  // give NaN, which the foot couldn't tell from a number.
  const { load, rows, total, contentKey } = found;
  const open = (customerId: string) => navigation.navigate('CrmCustomerDetail', { customerId });
  return (
    <RecordList
      load={load}
      rows={rows}
      contentKey={contentKey}
      columns={isTablet ? 2 : 1}
      loading="Loading customers"
      scene="empty-no-orders"
      roomBelow={roomBelow}
      head={
        <>
          {head}
          <WaitingCustomers />
        </>
      }
      foot={<Rest load={load} count={total === undefined ? total : total - rows.length} />}
      empty={empty}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <CustomerCard customer={item} isFull={isFull} onOpen={open} />}
    />
  );
}

/** Says how many more customers fit. The number is unknown if the server couldn't be asked. */
function Rest({ load, count }: { load: FoundCustomers['load']; count: number | undefined }) {
  const { t } = useTranslation();
  // Without a count there is either a failed load to report or nothing to say. Rows may be on the
  // screen at the same time, so the failure is told here at the foot.
  if (count === undefined) return load.isError ? <NotLoaded load={load} loading="" /> : null;
  // With a total of 120 and 50 rows the count is 70. At 0 the line is left out.
  return count > 0 ? <Text style={styles.more}>{formatMsg(t.customersMore, { count })}</Text> : null;
}

/** New customers that wait for the network. The list lacks them: without these rows staff would add them again. */
function WaitingCustomers() {
  const { t } = useTranslation();
  // Takes the waiting writes for this path alone. Their fields go through `textOf` before they are
  // shown, and a row without a name reads "Unnamed".
  const waiting = useWaitingNew('/crm/customer');
  // Leaves out the group altogether, so no title stands over an empty space.
  if (waiting.length === 0) return null;
  return (
    <RowGroup title={t.customersWaiting}>
      {waiting.map(({ id, name, phone }) => (
        <Row
          key={textOf(id)}
          icon="cloud-upload-outline"
          label={textOf(name) || 'Unnamed'}
          value={textOf(phone)}
        />
      ))}
    </RowGroup>
  );
}

const styles = StyleSheet.create({
  more: { ...Type.label, color: Colors.textSecondary, textAlign: 'center' },
});
