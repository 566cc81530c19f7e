/*
 * Search line, status chips and two option sheets for narrowing and ordering the orders list. The
 * bar filters nothing itself: each pick goes to the parent as a one-field change, and the parent's
 * new `choice` comes back to mark what is selected. Its only own state is which sheet is open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { OptionSheet } from '@/components/OptionSheet';
import type {
  ReceivingDateFilter,
  ReceivingFilter,
  ReceivingSort,
  ReceivingStats,
} from '@/domain/procurement/receivingList';
import { Space } from '@/theme';
import { SearchLine, SearchLineButton } from '../kit/SearchLine';

/**
 * The three picks are independent: the list applies status and dates together, then sorts what is
 * left.
 */
export interface ReceivingChoice {
  filter: ReceivingFilter;
  dates: ReceivingDateFilter;
  sort: ReceivingSort;
}

/**
 * Chips appear in this order. The type doesn't force the list to be complete: a new
 * `ReceivingFilter` value compiles without an entry here, but then has no chip. The same holds for
 * the dates and sorts below, which use `key` instead of `value`.
 */
const STATUSES: readonly { value: ReceivingFilter; label: string }[] = [
  { value: 'ALL', label: 'All' },
  { value: 'PENDING', label: 'Pending' },
  { value: 'TODAY', label: 'Today' },
  { value: 'OVERDUE', label: 'Overdue' },
  { value: 'RECEIVED', label: 'Received' },
];

const DATES: readonly { key: ReceivingDateFilter; label: string }[] = [
  { key: 'ALL', label: 'All dates' },
  { key: 'TODAY', label: 'Today' },
  { key: 'WEEK', label: 'This week' },
];

const SORTS: readonly { key: ReceivingSort; label: string }[] = [
  { key: 'ACTION_FIRST', label: 'Action first' },
  { key: 'NEWEST', label: 'Newest first' },
  { key: 'OLDEST', label: 'Oldest first' },
  { key: 'VALUE_HIGH', label: 'Highest value' },
  { key: 'VALUE_LOW', label: 'Lowest value' },
];

interface Props {
  search: string;
  onSearchChange: (text: string) => void;
  placeholder: string;
  choice: ReceivingChoice;
  onChange: (part: Partial<ReceivingChoice>) => void;
  /**
   * Looked up by each status value to put a number on its chip.
   */
  counts: ReceivingStats['filterCounts'];
}

export function ReceivingFilterBar({ search, onSearchChange, placeholder, choice, onChange, counts }: Props) {
  // One value for both sheets, so they can't be open together; null means both are closed.
  const [chooser, setChooser] = useState<'dates' | 'sort' | null>(null);
  const { filter, dates, sort } = choice;
  // 'ALL' means no date limit, so the button isn't marked and reads "Date". With 'WEEK' it is
  // marked and reads "This week".
  const isDated = dates !== 'ALL';
  const close = () => setChooser(null);
  // The sheets stay mounted and are shown by `open`. A pick passes only its own field, such as `{
  // sort: 'NEWEST' }`, so it can't reset the other two. The sort button has no caption or mark, as
  // some order is always in force.
  return (
    <View style={styles.bar}>
      <SearchLine search={search} onSearchChange={onSearchChange} placeholder={placeholder}>
        <SearchLineButton
          icon="calendar-outline"
          caption={isDated ? DATES.find(({ key }) => key === dates)?.label : 'Date'}
          accessibilityLabel="Filter by date"
          isChosen={isDated}
          onPress={() => setChooser('dates')}
        />
        <SearchLineButton
          icon="swap-vertical"
          accessibilityLabel="Sort orders"
          onPress={() => setChooser('sort')}
        />
      </SearchLine>
      <ChipRow
        options={STATUSES.map((option) => ({ ...option, count: counts[option.value] }))}
        value={filter}
        onChange={(value) => onChange({ filter: value })}
      />
      <OptionSheet
        open={chooser === 'dates'}
        onClose={close}
        title="Date range"
        options={DATES}
        selected={dates}
        onSelect={(value) => onChange({ dates: value })}
      />
      <OptionSheet
        open={chooser === 'sort'}
        onClose={close}
        title="Sort orders"
        options={SORTS}
        selected={sort}
        onSelect={(value) => onChange({ sort: value })}
      />
    </View>
  );
}

const styles = StyleSheet.create({ bar: { gap: Space[2] } });
