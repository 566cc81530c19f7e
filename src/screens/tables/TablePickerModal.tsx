import { useState } from 'react';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { TablePicker } from './picker/TablePicker';

/** The restaurant's tables over the billing screen. Closed it costs nothing, and each time it starts afresh. */
export function TablePickerModal() {
  const isShown = usePosUiStore((ui) => ui.showTablePicker);
  const [isPresent, setPresent] = useState(isShown);
  if (isShown && !isPresent) setPresent(true);
  return isPresent ? <TablePicker open={isShown} onClosed={() => setPresent(false)} /> : null;
}
