/*
 * Lists the recorded waste with its totals and leads to the form for new waste. Movements of the
 * kind 'WASTAGE' arrive page by page; the rows and the figures above them come from the pages
 * loaded so far. Waste still queued for the network stands in the head and isn't part of these
 * figures. The header button and the floating button open the same form.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { HeaderButton } from '@/components/HeaderButton';
import { RecordList } from '@/components/RecordList';
import { useHeaderRight } from '@/components/useHeaderRight';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { exactNumber } from '@/domain/inventory/quantities';
import type { StockTransaction } from '@/domain/inventory/readMovement';
import { readMovementsFromTheTop } from '@/domain/inventory/refreshStock';
import { useAllMovements } from '@/domain/inventory/useMovements';
import { useTranslation } from '@/i18n';
import { InventoryEmptyState } from '@/screens/inventory/kit/InventoryEmptyState';
import { InventoryFab } from '@/screens/inventory/kit/InventoryFab';
import { InventoryListCard } from '@/screens/inventory/kit/InventoryListCard';
import { InventoryScreenShell } from '@/screens/inventory/kit/InventoryScreenShell';
import { InventoryStatStrip } from '@/screens/inventory/kit/InventoryStatStrip';
import { soFar } from '@/screens/inventory/kit/soFar';
import { Colors } from '@/theme';
import { formatDate } from '@/utils/timeFormatter';
import { useCardColumns } from '../kit/useCardColumns';
import { WaitingWastage } from './WaitingWastage';

export function WastageListScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const columns = useCardColumns();
  const wastage = useAllMovements('WASTAGE');
  // Reads once on opening; the hook below does it again on return, so that waste just saved in the
  // form can show up.
  useEffect(readMovementsFromTheTop, []);
  useRefetchOnReturn(readMovementsFromTheTop);
  const entries = wastage.data ?? [];
  // The change is signed, so its size is summed: -2 and -0.5 give 2.5.
  const total = entries.reduce((sum, { change }) => sum + Math.abs(change), 0);
  // While more pages exist, soFar is told that count and total are partial. Before the first page
  // hasNextPage can't tell yet, but then the figures aren't drawn either.
  const isComplete = !wastage.hasNextPage;
  const record = () => navigation.navigate('WastageForm');
  useHeaderRight(<HeaderButton icon="add" label={t.wastageRecordTitle} onPress={record} />);
  return (
    <InventoryScreenShell>
      <RecordList
        load={wastage}
        rows={entries}
        readsOn
        columns={columns}
        loading={t.wastageLoading}
        scene="empty-inventory"
        roomBelow={88}
        head={
          <>
            {wastage.data && (
              <InventoryStatStrip
                items={[
                  { label: 'Entries', value: soFar(entries.length, isComplete), tone: 'primary' },
                  { label: 'Total qty', value: soFar(total, isComplete, total.toFixed(1)), tone: 'warning' },
                ]}
              />
            )}
            <WaitingWastage />
          </>
        }
        empty={
          <InventoryEmptyState
            icon="trash-outline"
            illustrationScene="empty-inventory"
            title={t.wastageEmpty}
            subtitle="Record spoilage or wastage to keep stock accurate."
          />
        }
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => <Entry entry={item} />}
      />
      <InventoryFab accessibilityLabel={t.wastageRecordTitle} onPress={record} />
    </InventoryScreenShell>
  );
}

/**
 * A missing time shows as a dash, and an empty reason drops out together with its separator. The
 * amount gets its minus sign here, so the size is used: a change of -2 must not show two of them.
 */
const Entry = ({ entry: { materialName, at, reason, change } }: { entry: StockTransaction }) => (
  <InventoryListCard
    icon="trash-outline"
    iconColor={Colors.error}
    title={materialName || 'Ingredient'}
    meta={[at ? formatDate(at, 'en-IN', MOMENT) : '—', reason].filter(Boolean).join(' · ')}
    amount={`-${exactNumber(Math.abs(change))}`}
    amountColor={Colors.badge.error.text}
  />
);

const MOMENT = {
  day: 'numeric',
  month: 'short',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
} as const;
