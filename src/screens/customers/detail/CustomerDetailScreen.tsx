/*
 * Loads one customer by the id in the route and shows the record under five tabs. The outer
 * component handles loading, failure and the header title; the inner one exists only once there is
 * a record, so its state can rely on it. A single list carries the page: cards and tabs are its
 * head, orders and events its rows. Editing opens in a sheet over it.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { HeaderButton } from '@/components/HeaderButton';
import type { Load } from '@/components/Load';
import { Loaded } from '@/components/Loaded';
import { AboveKeyboard } from '@/components/Page';
import { RecordList } from '@/components/RecordList';
import { SheetFor } from '@/components/SheetFor';
import { useHeaderRight } from '@/components/useHeaderRight';
import type { CrmCustomer } from '@/domain/customers/types';
import { useCustomer } from '@/domain/customers/useCustomers';
import { useTranslation } from '@/i18n';
import type { ScreenRoute } from '@/screens/routes';
import { getHttpStatus } from '@/server/http/errors';
import { DeleteCustomer } from './DeleteCustomer';
import { EditCustomer } from './EditCustomer';
import { HistoryRow } from './HistoryRow';
import { historyRows } from './historyRows';
import { ProfileCard } from './ProfileCard';
import { StaffNotes } from './StaffNotes';
import { SummaryCard } from './SummaryCard';
import { TagsCard } from './TagsCard';

const TABS = [
  { value: 'overview', label: 'Overview' },
  { value: 'orders', label: 'Orders' },
  { value: 'timeline', label: 'Timeline' },
  { value: 'notes', label: 'Notes' },
  { value: 'profile', label: 'Profile' },
] as const;

/**
 * Derived from TABS, so a tab added there must also be handled wherever the tabs are told apart.
 */
export type DetailTab = (typeof TABS)[number]['value'];

export function CustomerDetailScreen() {
  const { customerId, tab } = useRoute<ScreenRoute<'CrmCustomerDetail'>>().params;
  const { t } = useTranslation();
  const navigation = useNavigation();
  const customer = useCustomer(customerId);
  // Until the record is there, or if it has no name, the header shows the general title.
  const title = customer.data?.name || 'Customer 360';
  // A layout effect runs before the screen is painted, so the old title doesn't flash by. It runs
  // again when a new name arrives.
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);
  return (
    <Loaded
      load={customer}
      loading="Loading customer"
      failed={getHttpStatus(customer.error) === 404 ? t.customerDeleted : undefined}
      scene="empty-no-orders"
    >
      {(loaded) => <Customer customer={loaded} load={customer} firstTab={tab} />}
    </Loaded>
  );
}

interface Props {
  customer: CrmCustomer;
  load: Load<CrmCustomer>;
  firstTab?: DetailTab;
}

function Customer({ customer, load, firstTab }: Props) {
  // The route's tab counts only if it is one of TABS; a missing or unknown one opens the overview.
  // This is read once, so a later change of the parameter doesn't move the user to another tab.
  const [tab, setTab] = useState<DetailTab>(
    () => TABS.find(({ value }) => value === firstTab)?.value ?? 'overview',
  );
  // The header button and the profile card both set this, so they open the same sheet.
  const [isEditing, setEditing] = useState(false);
  /** Kept here, so that a half-written note isn't lost when another tab is opened. */
  const [note, setNote] = useState('');
  // Both histories go to `historyRows` with the current tab, which returns the rows to list.
  const { id, timeline, orders } = customer;
  const edit = () => setEditing(true);

  useHeaderRight(<HeaderButton label="Edit" onPress={edit} />);

  // The overview gathers the cards of other tabs: there `shows('notes')` and `shows('profile')`
  // are both true, while under "orders" both are false. Deletion compares the tab directly
  // instead, so the overview doesn't offer it.
  const shows = (...tabs: DetailTab[]) => tab === 'overview' || tabs.includes(tab);
  return (
    <AboveKeyboard>
      <RecordList
        load={load}
        rows={historyRows(tab, timeline, orders)}
        loading="Loading customer"
        contentContainerStyle={styles.column}
        head={
          <>
            <SummaryCard customer={customer} />
            <ChipRow options={TABS} value={tab} onChange={setTab} />
            {shows('notes') && <TagsCard id={id} tags={customer.tags} />}
            {shows('notes') && (
              <StaffNotes id={id} notes={customer.notes} text={note} onChangeText={setNote} />
            )}
            {shows('profile') && <ProfileCard customer={customer} onEdit={edit} />}
            {tab === 'profile' && <DeleteCustomer id={id} />}
          </>
        }
        empty={<View />}
        keyExtractor={(row) => row.key}
        renderItem={({ item }) => <HistoryRow row={item} />}
      />
      <SheetFor subject={isEditing && customer}>
        {(record, sheet) => <EditCustomer {...sheet} customer={record} onClose={() => setEditing(false)} />}
      </SheetFor>
    </AboveKeyboard>
  );
}

const styles = StyleSheet.create({ column: { width: '100%', maxWidth: 720, alignSelf: 'center' } });
