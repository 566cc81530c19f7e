import { SheetFor } from '@/components/SheetFor';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { TablePicker } from './picker/TablePicker';

/** The restaurant's tables, above the billing screen. They are mounted anew, and so start afresh, each time. */
export function TablePickerModal() {
  const isShown = usePosUiStore((ui) => ui.showTablePicker);
  return <SheetFor subject={isShown}>{(_isShown, sheet) => <TablePicker {...sheet} />}</SheetFor>;
}
