import { useEffect, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BottomSheet } from '@/components/BottomSheet';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import { keepSameParts } from '@/domain/tables/keepSameParts';
import { resolveTableRowId } from '@/domain/tables/tableStatus';
import { getSectionGroupSummary } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { useAutoAcceptance } from '@/domain/tables/useAutoAcceptance';
import { useOrdersAtTables } from '@/domain/tables/useOrdersAtTables';
import { useTableRows } from '@/domain/tables/useTableRows';
import { useShownTables } from '@/domain/tables/useTables';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { confirmTable, tapOnTile } from '../openTable';
import { TableActionSheet } from '../TableActionSheet';
import { TableQrOrdersSheet } from '../TableQrOrdersSheet';
import { type Subject, subjectOf } from '../tableSubject';
import { reprintKotFromTableCard } from '../tableTickets';
import { ConfirmBar } from './ConfirmBar';
import { FloorList, type TileActions } from './FloorList';
import { type FloorItem, layOut, type SeatFilter, sectionsOf } from './floor';
import { PickerButtons } from './PickerButtons';
import { TablesStatus } from './TablesStatus';
import { useAfterFirstFrame } from './useAfterFirstFrame';

const THREE_COLUMNS_FROM = 600;
const COMPACT_BELOW = 360;

/** What staff opened at a table: its actions, or the choice among its orders. */
interface InHand {
  row: TableRow;
  chosenOrderId: string | null;
  /** Null while staff still choose. */
  subject: Subject | null;
}

interface Props {
  open: boolean;
  onClosed: () => void;
}

export function TablePicker({ open, onClosed }: Props) {
  const { t } = useTranslation();
  const { width, height } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const columns = width >= THREE_COLUMNS_FROM ? 3 : 2;
  const close = usePosUiStore((ui) => ui.closeTablePicker);

  const tables = useShownTables();
  const lists = useOrdersAtTables(useAfterFirstFrame());
  const { rows, statuses, openGuestOrders, recordVerifiedCount } = useTableRows(tables.data, lists);
  const { businessDate } = useBusinessDay();
  useAutoAcceptance(lists.orders);

  const [seats, setSeats] = useState<SeatFilter>('all');
  const [floor, setFloor] = useState('');
  const [selectedId, setSelectedId] = useState('');
  const [reprintBusyId, setReprintBusyId] = useState('');
  const [inHand, setInHand] = useState<InHand | null>(null);
  const [isSheetOpen, setSheetOpen] = useState(false);

  const sections = sectionsOf(rows, seats, t.tableDefaultSection);
  if (floor !== '' && !sections.some(({ title }) => title === floor)) setFloor('');
  const [sameParts] = useState(() => keepSameParts<FloorItem[]>());
  const items = sameParts(
    layOut(
      sections.filter(({ title }) => floor === '' || title === floor),
      {
        columns,
        statuses,
        openGuestOrders,
        selectedId,
        reprintBusyId,
        summarize: (found) => getSectionGroupSummary(found, t, lists.orders),
      },
    ),
  );
  // Somebody else may have seated guests there meanwhile.
  const selected = rows.find(
    (row) => resolveTableRowId(row) === selectedId && statuses.get(selectedId) === 'available',
  );

  const handOf = (row: TableRow, chosenOrderId: string | null) => {
    const live = rows.find((one) => resolveTableRowId(one) === resolveTableRowId(row)) ?? row;
    return { row: live, chosenOrderId, orders: lists.orders, businessDate };
  };
  const openActions = (row: TableRow, chosenOrderId: string | null) => {
    setInHand({ row, chosenOrderId, subject: subjectOf(handOf(row, chosenOrderId)) });
    setSheetOpen(true);
  };
  const actions = useSteady({
    press(row) {
      const tap = tapOnTile(row, lists.orders);
      if (tap.opens === 'actions') openActions(row, tap.chosenOrderId);
      else if (tap.opens === 'orders') {
        setInHand({ row, chosenOrderId: null, subject: null });
        setSheetOpen(true);
      } else {
        void triggerHaptic('light');
        const id = resolveTableRowId(row);
        if (tap.opens === 'selection') setSelectedId(id === selectedId ? '' : id);
      }
    },
    reprint(row) {
      setReprintBusyId(resolveTableRowId(row));
      void reprintKotFromTableCard(handOf(row, null)).finally(() => setReprintBusyId(''));
    },
  });

  return (
    <>
      <BottomSheet
        ownScroll
        open={open}
        onClose={close}
        onClosed={onClosed}
        title={t.tablePickerTitle}
        tabletWidth={680}
        maxHeight={columns === 3 ? 0.9 : 1 - (top + 4) / height}
        action={
          <PickerButtons
            tables={sections.flatMap((section) => section.rows)}
            isRefreshing={tables.isFetching}
            onRefresh={() => void tables.refetch()}
          />
        }
        footer={<ConfirmBar table={selected} onConfirm={(row) => void confirmTable(row)} />}
      >
        <TablesStatus tables={tables} columns={columns}>
          <FloorList
            items={items}
            columns={columns}
            compactPhone={width < COMPACT_BELOW}
            hasTables={rows.some(({ isActive }) => isActive !== false)}
            actions={actions}
            sections={sections}
            floor={floor}
            onFloor={(title) => {
              setFloor(title);
              setSelectedId('');
            }}
            seats={seats}
            onSeats={(count) => {
              setSeats(count);
              setSelectedId('');
            }}
          />
        </TablesStatus>
      </BottomSheet>
      {inHand && !inHand.subject && (
        <TableQrOrdersSheet
          open={open && isSheetOpen}
          table={inHand.row}
          knownOrders={lists.orders}
          onClose={() => setSheetOpen(false)}
          onClosed={() => {
            if (inHand.chosenOrderId) openActions(inHand.row, inHand.chosenOrderId);
            else setInHand(null);
          }}
          onSelectOrder={(chosenOrderId) => {
            setInHand({ ...inHand, chosenOrderId });
            setSheetOpen(false);
          }}
          onVerifiedCount={recordVerifiedCount}
        />
      )}
      {inHand?.subject && (
        <TableActionSheet
          open={open && isSheetOpen}
          table={handOf(inHand.row, inHand.chosenOrderId)}
          subject={inHand.subject}
          onClose={() => setSheetOpen(false)}
          onClosed={() => setInHand(null)}
        />
      )}
    </>
  );
}

/** The same functions each time, or every tile would be drawn anew with each order that changes. */
function useSteady(actions: TileActions): TileActions {
  const latest = useRef(actions);
  useEffect(() => {
    latest.current = actions;
  });
  const [steady] = useState<TileActions>(() => ({
    press: (row) => latest.current.press(row),
    reprint: (row) => latest.current.reprint(row),
  }));
  return steady;
}
