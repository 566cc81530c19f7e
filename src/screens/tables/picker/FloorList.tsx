/*
 * Draws the scrolling floor of the table picker: filter chips on top, then section headings and
 * rows of table tiles. The items arrive already grouped, and the presence of `tiles` in an item
 * decides whether it becomes a row or a heading. Filter values and their setters belong to the
 * parent and are only handed through to the chips, so no state is kept here. Taps go the other
 * way, from a tile through `actions` up to the parent.
 */
import { memo } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { EmptyList } from '@/components/EmptyList';
import type { TableRow } from '@/domain/tables/types';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { type FloorItem, SEAT_FILTERS, type SeatFilter, type Section, type Tile } from './floor';
import { TableCard } from './TableCard';

export interface TileActions {
  press(table: TableRow): void;
  reprint(table: TableRow): void;
}

interface Props extends Filters {
  items: readonly FloorItem[];
  columns: number;
  compactPhone: boolean;
  /** Given if the restaurant has no tables at all, so the filters aren't to blame. */
  onLeave?: () => void;
  actions: TileActions;
}

export function FloorList({ items, columns, compactPhone, onLeave, actions, ...filters }: Props) {
  const { t } = useTranslation();
  // Picks the wording for an empty list: with floor '' and seats 'all' the floor itself is called
  // empty, while seats 4 alone is enough to name the filters as the reason.
  const isFiltered = filters.floor !== '' || filters.seats !== 'all';
  // `onLeave` goes first: when it is given, the filter rows are hidden too, so a text about
  // filters would make no sense. Only this case offers a button.
  const none = onLeave
    ? { title: t.tablesNone, subtitle: t.tablesNoneHint, actionLabel: t.billAtCounter, onAction: onLeave }
    : { title: isFiltered ? t.tableEmptyFilters : t.tableEmptyFloor };
  return (
    <FlatList
      data={items}
      keyExtractor={({ id }) => id}
      initialNumToRender={2}
      maxToRenderPerBatch={3}
      windowSize={9}
      contentContainerStyle={styles.list}
      ListHeaderComponent={onLeave ? null : <FilterRows {...filters} />}
      ListEmptyComponent={<EmptyList {...none} />}
      renderItem={({ item }) =>
        'tiles' in item ? (
          <TileRow tiles={item.tiles} columns={columns} compactPhone={compactPhone} actions={actions} />
        ) : (
          <SectionHead title={item.title} summary={item.summary} />
        )
      }
    />
  );
}

interface Filters {
  sections: readonly Section[];
  /** The title of a section; '' for all. */
  floor: string;
  onFloor: (title: string) => void;
  seats: SeatFilter;
  onSeats: (seats: SeatFilter) => void;
  /** On a phone on its side both filters share one line. */
  isLow: boolean;
}

function FilterRows({ sections, floor, onFloor, seats, onSeats, isLow }: Filters) {
  const { t } = useTranslation();
  // The chip's value is the bare title, because `floor` holds a title; the number of rows goes
  // into the label only, as in "Garden (8)".
  const floors = sections.map(({ title, rows }) => ({ value: title, label: `${title} (${rows.length})` }));
  // Needs a label for each value in SEAT_FILTERS, since the chips look theirs up here by value.
  const seatLabels = { all: t.tableAllSeats, 2: t.tableSeats2, 4: t.tableSeats4, 6: t.tableSeats6Plus };
  return (
    <View style={isLow && styles.row}>
      <View style={isLow && styles.cell}>
        <ChipRow
          options={[{ value: '', label: t.tableAllFloors }, ...floors]}
          value={floor}
          onChange={onFloor}
        />
      </View>
      <View style={isLow && styles.cell}>
        <ChipRow
          options={SEAT_FILTERS.map((value) => ({ value, label: seatLabels[value] }))}
          value={seats}
          onChange={onSeats}
        />
      </View>
    </View>
  );
}

function SectionHead({ title, summary }: { title: string; summary: string }) {
  return (
    <View style={styles.head}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.summary}>{summary}</Text>
    </View>
  );
}

interface RowProps {
  tiles: readonly Tile[];
  columns: number;
  compactPhone: boolean;
  actions: TileActions;
}

/**
 * `memo` compares props by identity, so a row is skipped on a redraw only while its `tiles` array
 * and `actions` object stay the same ones.
 */
const TileRow = memo(function TileRow({ tiles, columns, compactPhone, actions }: RowProps) {
  return (
    <View style={styles.row}>
      {Array.from({ length: columns }, (_, place) => {
        // Undefined past the end of a short row. The empty cell is still drawn, so two tiles in
        // three columns keep a third of the width each instead of stretching to half.
        const tile = tiles[place];
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the place is what stays.
          <View key={place} style={styles.cell}>
            {tile && (
              <TableCard
                {...tile}
                compactPhone={compactPhone}
                onPress={actions.press}
                onReprintKot={actions.reprint}
              />
            )}
          </View>
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  list: { gap: Space[2.5], paddingHorizontal: Space[4], paddingBottom: Space[4] },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: Space[2] },
  title: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  summary: { ...Type.label, color: Colors.textSecondary },
  row: { flexDirection: 'row', gap: Space[2.5] },
  cell: { flex: 1 },
});
