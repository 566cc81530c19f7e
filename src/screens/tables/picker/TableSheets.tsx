import type { TableRow } from '@/domain/tables/types';
import { TableActionSheet } from '../TableActionSheet';
import { TableQrOrdersSheet } from '../TableQrOrdersSheet';
import type { TableInHand } from '../tableInHand';
import { type Subject, subjectOf } from '../tableSubject';

/** What staff opened at a table: its actions, or the choice among its orders. */
export interface OpenedTable {
  row: TableRow;
  chosenOrderId: string | null;
  /** Null while staff still choose. */
  subject: Subject | null;
  /** False while its sheet leaves the screen. */
  isOpen: boolean;
}

export const openedForActions = (table: TableInHand): OpenedTable => ({
  row: table.row,
  chosenOrderId: table.chosenOrderId ?? null,
  subject: subjectOf(table),
  isOpen: true,
});

interface Props {
  opened: OpenedTable;
  onChange: (opened: OpenedTable | null) => void;
  /** The table as it is now. */
  table: TableInHand;
  onVerifiedCount: (tableId: string, count: number) => void;
}

/** The sheets of one table, one after the other. */
export function TableSheets({ opened, onChange, table, onVerifiedCount }: Props) {
  const { isOpen, subject } = opened;
  const close = () => onChange({ ...opened, isOpen: false });
  if (subject) {
    return (
      <TableActionSheet
        open={isOpen}
        table={table}
        subject={subject}
        onClose={close}
        onClosed={() => onChange(null)}
      />
    );
  }
  return (
    <TableQrOrdersSheet
      open={isOpen}
      table={opened.row}
      knownOrders={table.orders}
      onClose={close}
      onClosed={() => onChange(opened.chosenOrderId ? openedForActions(table) : null)}
      onSelectOrder={(chosenOrderId) => onChange({ ...opened, chosenOrderId, isOpen: false })}
      onVerifiedCount={onVerifiedCount}
    />
  );
}
