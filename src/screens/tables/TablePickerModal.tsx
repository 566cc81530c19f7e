import { SheetFor } from '@/components/SheetFor';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { TablePicker } from './picker/TablePicker';

/** The restaurant's tables over the billing screen. Closed it costs nothing, and each time it starts afresh. */
export function TablePickerModal() {
  const isShown = usePosUiStore((ui) => ui.showTablePicker);
  return <SheetFor subject={isShown}>{(_isShown, sheet) => <TablePicker {...sheet} />}</SheetFor>;
}
