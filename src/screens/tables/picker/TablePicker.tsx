/*
 * Runs the table picker: it joins tables, orders and the business day into rows, lets the floor
 * plan turn these into list items, and shows them in a bottom sheet. A tap on a tile is first
 * judged by `tapOnTile`, which leads to the action sheet, the choice among orders, or a selection
 * to be confirmed in the footer. The opened table is remembered here, but its row is looked up
 * afresh on each render, so its sheets follow incoming changes. Tiles get handlers that never
 * change, which keeps redraws small.
 */
import { useEffect, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BottomSheet } from '@/components/BottomSheet';
import { isLowWindow } from '@/components/useTabletLayout';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import { useCartStore } from '@/domain/cart/cartStore';
import { hasTile, resolveTableRowId } from '@/domain/tables/tableStatus';
import type { TableRow } from '@/domain/tables/types';
import { useOrdersAtTables } from '@/domain/tables/useOrdersAtTables';
import { useTableRows } from '@/domain/tables/useTableRows';
import { useShownTables } from '@/domain/tables/useTables';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { confirmTable, tapOnTile } from '../openTable';
import type { TableInHand } from '../tableInHand';
import { reprintKotFromTableCard } from '../tableTickets';
import { ConfirmBar } from './ConfirmBar';
import { FloorList, type TileActions } from './FloorList';
import { PickerButtons } from './PickerButtons';
import { type OpenedTable, openedForActions, TableSheets } from './TableSheets';
import { TablesStatus } from './TablesStatus';
import { useAfterFirstFrame } from './useAfterFirstFrame';
import { useFloorPlan } from './useFloorPlan';

/**
 * The limit itself belongs to the wider layout: 600 gives three columns, 599 gives two.
 */
const THREE_COLUMNS_FROM = 600;
/**
 * Strictly below: a window 360 wide still gets the full tiles.
 */
const COMPACT_BELOW = 360;

interface Props {
  open: boolean;
  onClosed: () => void;
}

export function TablePicker({ open, onClosed }: Props) {
  const { t } = useTranslation();
  const { width, height } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const isLow = isLowWindow(height);
  const columns = width >= THREE_COLUMNS_FROM ? 3 : 2;
  const close = usePosUiStore((ui) => ui.closeTablePicker);

  const tables = useShownTables();
  const lists = useOrdersAtTables(useAfterFirstFrame());
  const { orders } = lists;
  const { rows, recordVerifiedCount, ...facts } = useTableRows(tables.data, lists);
  const { businessDate } = useBusinessDay();
  const hasTables = rows.some(hasTile);
  // An empty list counts only once data has arrived. Without the first check, the picker would
  // tell staff that there are no tables while they are still loading.
  const isKnownEmpty = tables.dataUpdatedAt > 0 && !hasTables;
  /** If the restaurant has no tables, goes back to counter sales: for dine-in orders each dish would ask for a table. */
  const leave = () => {
    // Reads the store at the time of the tap instead of subscribing, so cart changes don't redraw
    // the picker.
    if (isKnownEmpty) useCartStore.getState().setOrderType('counter');
    close();
  };

  // Outlives the sheet's closing: `isOpen` turns false first, and null follows when the sheet has
  // gone, so it still has content while it slides away.
  const [opened, setOpened] = useState<OpenedTable | null>(null);
  const tableNow = (row: TableRow, chosenOrderId: string | null): TableInHand => {
    // The remembered row may be outdated, so the current one with the same id is preferred. If the
    // table has left the list, the old row keeps an open sheet filled.
    const live = rows.find((one) => resolveTableRowId(one) === resolveTableRowId(row)) ?? row;
    return { row: live, chosenOrderId, orders, businessDate };
  };
  // No order is chosen here, as the button stands for the table and not for one of its orders.
  const { reprintBusyId, reprint } = useReprint((row) => reprintKotFromTableCard(tableNow(row, null)));
  const plan = useFloorPlan({ rows, orders, ...facts, columns, reprintBusyId });
  const actions = useSteady({
    press(row) {
      const tap = tapOnTile(row, orders);
      if (tap.opens === 'actions') setOpened(openedForActions(tableNow(row, tap.chosenOrderId)));
      else if (tap.opens === 'orders') {
        // A null subject is what makes the sheets start with the choice among orders.
        setOpened({ row, chosenOrderId: null, subject: null, isOpen: true });
      } else {
        void triggerHaptic('light');
        // Other results end with the light vibration alone and leave the selection as it was.
        if (tap.opens === 'selection') plan.select(resolveTableRowId(row));
      }
    },
    reprint,
  });

  return (
    <>
      <BottomSheet
        ownScroll
        open={open}
        onClose={leave}
        onClosed={onClosed}
        title={t.tablePickerTitle}
        tabletWidth={680}
        maxHeight={columns === 3 && !isLow ? 0.9 : 1 - (top + 4) / height}
        action={
          <PickerButtons
            tables={plan.filters.sections.flatMap((section) =>
              section.rows.filter(({ isActive }) => isActive !== false),
            )}
            isRefreshing={tables.isFetching}
            onRefresh={() => void tables.refetch()}
          />
        }
        footer={
          // On a phone on its side the button takes room from the tables, so it shows only when a table is chosen.
          (plan.selected || !isLow) &&
          !isKnownEmpty && <ConfirmBar table={plan.selected} onConfirm={(row) => void confirmTable(row)} />
        }
      >
        <TablesStatus tables={tables} columns={columns}>
          <FloorList
            items={plan.items}
            columns={columns}
            compactPhone={width < COMPACT_BELOW}
            onLeave={isKnownEmpty ? leave : undefined}
            actions={actions}
            isLow={isLow}
            {...plan.filters}
          />
        </TablesStatus>
      </BottomSheet>
      {opened && (
        <TableSheets
          opened={{ ...opened, isOpen: open && opened.isOpen }}
          onChange={setOpened}
          table={tableNow(opened.row, opened.chosenOrderId)}
          onVerifiedCount={recordVerifiedCount}
        />
      )}
    </>
  );
}

/** Prints a table's ticket again. While it prints, further taps are ignored. */
function useReprint(print: (row: TableRow) => Promise<void>) {
  const [reprintBusyId, setReprintBusyId] = useState('');
  // Repeats the state in a ref, because a second tap can come before the next render and would
  // still see the old state.
  const busyId = useRef('');
  const show = (tableId: string) => {
    busyId.current = tableId;
    setReprintBusyId(tableId);
  };
  const reprint = (row: TableRow) => {
    const tableId = resolveTableRowId(row);
    // Holds back only the table that is marked as busy; a tap on another table goes ahead and
    // takes over the mark.
    if (busyId.current === tableId) return;
    show(tableId);
    // Clears the mark only if it is still this table's. If A is printing and B is tapped, A's end
    // leaves B marked as busy until B is done.
    void print(row).finally(() => busyId.current === tableId && show(''));
  };
  return { reprintBusyId, reprint };
}

/** Functions that stay the same. With new ones, each change of any order would draw all tiles again. */
function useSteady(actions: TileActions): TileActions {
  const latest = useRef(actions);
  // Has no dependency list, so it runs after each render and the ref always holds the handlers of
  // the last one, with their current rows and orders.
  useEffect(() => {
    latest.current = actions;
  });
  // The initial function runs once, so this object keeps its identity for the picker's lifetime.
  // Its methods read the ref only when called, which is how old tiles reach new handlers.
  const [steady] = useState<TileActions>(() => ({
    press: (row) => latest.current.press(row),
    reprint: (row) => latest.current.reprint(row),
  }));
  return steady;
}
