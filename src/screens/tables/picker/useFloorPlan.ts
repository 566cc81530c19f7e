import { useState } from 'react';
import type { PosOrder } from '@/domain/orders/types';
import { keepSameParts } from '@/domain/tables/keepSameParts';
import type { TileFacts } from '@/domain/tables/tableRows';
import { resolveTableRowId } from '@/domain/tables/tableStatus';
import { getSectionGroupSummary } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { useTranslation } from '@/i18n';
import { type FloorItem, layOut, type SeatFilter, sectionsOf } from './floor';

interface Floor extends TileFacts {
  rows: readonly TableRow[];
  orders: readonly PosOrder[];
  columns: number;
  reprintBusyId: string;
}

/** The tables that the filters let through, and the one that is chosen for the next order. */
export function useFloorPlan({ rows, orders, statuses, openGuestOrders, columns, reprintBusyId }: Floor) {
  const { t } = useTranslation();
  const [seats, setSeats] = useState<SeatFilter>('all');
  const [floor, setFloor] = useState('');
  const [selectedId, setSelectedId] = useState('');
  const [sameParts] = useState(() => keepSameParts<FloorItem[]>());

  const sections = sectionsOf(rows, seats, t.tableDefaultSection);
  if (floor !== '' && !sections.some(({ title }) => title === floor)) setFloor('');
  const shown = sections.filter(({ title }) => floor === '' || title === floor);
  const summarize = (found: readonly TableRow[]) => getSectionGroupSummary(found, t, orders);
  const layout = { columns, statuses, openGuestOrders, selectedId, reprintBusyId, summarize };
  return {
    items: sameParts(layOut(shown, layout)),
    filters: {
      sections,
      floor,
      onFloor: (title: string) => {
        setFloor(title);
        setSelectedId('');
      },
      seats,
      onSeats: (count: SeatFilter) => {
        setSeats(count);
        setSelectedId('');
      },
    },
    // Only while it is free: another device may have seated guests there since it was chosen.
    selected: rows.find(
      (row) => resolveTableRowId(row) === selectedId && statuses.get(selectedId) === 'available',
    ),
    /** A second tap on the same table takes the choice back. */
    select: (tableId: string) => setSelectedId(tableId === selectedId ? '' : tableId),
  };
}
