import type { TableRow } from '@/domain/tables/types';
import { TableActionSheet } from '../TableActionSheet';
import { TableQrOrdersSheet } from '../TableQrOrdersSheet';
import type { TableInHand } from '../tableInHand';
import { type Subject, subjectOf } from '../tableSubject';

export interface OpenedTable {
  row: TableRow;
  chosenOrderId: string | null;
  /** The order that its sheet is about; null while staff choose among several. */
  subject: Subject | null;
  /** False while the sheet slides away. */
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
  /** The table's newest state. */
  table: TableInHand;
  onVerifiedCount: (tableId: string, count: number) => void;
}

/** The two sheets of a table: first the choice among its orders, if there are several, then the actions. */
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
