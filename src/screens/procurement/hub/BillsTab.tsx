/*
 * Lists the loaded purchase bills that match the search, below a head with the tab choice, the
 * search bar and the bills still waiting to be sent. The parent owns the search text and the load;
 * this component only filters and draws them, so typing goes up through `onSearchChange` and comes
 * back as a new `search`. Layout props it doesn't read itself pass straight to `RecordList` in
 * `list`.
 */
import { useNavigation } from '@react-navigation/native';
import { RecordList } from '@/components/RecordList';
import { useOneJob } from '@/components/useOneJob';
import { filterPurchaseBills } from '@/domain/procurement/bills';
import type { usePurchaseEntries } from '@/domain/procurement/queries';
import { sharePurchaseBillPdf } from '@/domain/procurement/shareDocuments';
import type { SavedPurchaseEntry } from '@/domain/procurement/types';
import { useTranslation } from '@/i18n';
import { InventoryEmptyState } from '@/screens/inventory/kit/InventoryEmptyState';
import { InventorySearchBar } from '@/screens/inventory/kit/InventorySearchBar';
import type { TabProps } from './OrdersTab';
import { PurchaseBillPremiumCard } from './PurchaseBillPremiumCard';
import { WaitingBills } from './WaitingBills';

export function BillsTab({
  load,
  search,
  onSearchChange,
  tabs,
  ...list
}: TabProps<ReturnType<typeof usePurchaseEntries>>) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // One job is shared by the whole list: while a PDF is being made, `job` isn't null and the PDF
  // buttons of all cards are disabled, not just the pressed one.
  const { job, run } = useOneJob();
  const open = ({ _id }: SavedPurchaseEntry) =>
    navigation.navigate('PurchaseEntryDetail', { purchaseEntryId: _id });
  // Until `load.data` exists the search bar is left out and the rows are an empty list. A search
  // of only spaces counts as none for the empty state, which then says there are no bills instead
  // of no matches.
  return (
    <RecordList
      {...list}
      load={load}
      rows={filterPurchaseBills(load.data ?? [], search)}
      contentKey={search}
      loading={t.peLoading}
      roomBelow={88}
      head={
        <>
          {tabs}
          {load.data && (
            <InventorySearchBar value={search} onChangeText={onSearchChange} placeholder={t.peSearchBills} />
          )}
          <WaitingBills />
        </>
      }
      empty={
        <InventoryEmptyState
          icon="receipt-outline"
          title={search.trim() ? t.emptyNoMatches : t.peEmpty}
          subtitle={search.trim() ? undefined : t.peBillsSub}
        />
      }
      keyExtractor={({ _id }) => _id}
      renderItem={({ item }) => (
        <PurchaseBillPremiumCard
          entry={item}
          isBusy={job !== null}
          onOpen={open}
          onPdf={(entry) => void run('document', () => sharePurchaseBillPdf(entry))}
        />
      )}
    />
  );
}
