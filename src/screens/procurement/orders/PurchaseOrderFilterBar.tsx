/*
 * Lets the user narrow and sort the list of purchase orders, with a search field, a button for the
 * order of sorting and a row of status chips. It filters and sorts nothing itself: the parent
 * holds the three values and gets each change through a callback.
 */
import { StyleSheet, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { orderWords } from '@/domain/procurement/orderLabels';
import type { PurchaseOrderFilter, PurchaseOrderSort } from '@/domain/procurement/orderList';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Space } from '@/theme';
import { SearchLine, SearchLineButton } from '../kit/SearchLine';

/**
 * The button steps through these from top to bottom, so their order here is the order of the taps.
 */
const SORTS: readonly [PurchaseOrderSort, string][] = [
  ['newest', 'Newest'],
  ['oldest', 'Oldest'],
  ['amount_desc', 'Amount ↓'],
  ['amount_asc', 'Amount ↑'],
  ['supplier', 'Supplier A–Z'],
];

/**
 * The labels are the same words as on the status badge. They are read once, when the module loads.
 */
const STATUSES: readonly { value: PurchaseOrderFilter; label: string }[] = [
  { value: 'ALL', label: 'All' },
  ...(['draft', 'sent', 'partially_received', 'received'] as const).map((value) => ({
    value,
    label: orderWords(value).list[0],
  })),
];

/**
 * `counts` needs a number for each filter, "ALL" included, as each chip shows its own.
 */
interface Props {
  search: string;
  onSearchChange: (text: string) => void;
  searchPlaceholder: string;
  status: PurchaseOrderFilter;
  onStatusChange: (status: PurchaseOrderFilter) => void;
  counts: Record<PurchaseOrderFilter, number>;
  sort: PurchaseOrderSort;
  onSortChange: (sort: PurchaseOrderSort) => void;
}

export function PurchaseOrderFilterBar(props: Props) {
  const { search, onSearchChange, searchPlaceholder, status, onStatusChange, counts, sort, onSortChange } =
    props;
  const place = SORTS.findIndex(([key]) => key === sort);
  // The remainder leads from the last back to the first: at place 4 of 5, (4 + 1) % 5 is 0, which
  // is "newest". A sort that is not in the list has place -1, shows no caption and also goes to 0.
  const sortNext = () => {
    void triggerHaptic('light');
    onSortChange(SORTS[(place + 1) % SORTS.length]![0]);
  };
  return (
    <View style={styles.bar}>
      <SearchLine search={search} onSearchChange={onSearchChange} placeholder={searchPlaceholder}>
        <SearchLineButton
          icon="swap-vertical"
          caption={SORTS[place]?.[1]}
          minWidth={128}
          onPress={sortNext}
        />
      </SearchLine>
      <ChipRow
        options={STATUSES.map((option) => ({ ...option, count: counts[option.value] }))}
        value={status}
        onChange={onStatusChange}
      />
    </View>
  );
}

/**
 * Keeps the search line and the chips apart.
 */
const styles = StyleSheet.create({ bar: { gap: Space[2] } });
