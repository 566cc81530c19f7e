import { showToastDone } from '@/domain/notifications/toastStore';
import { shareTableQrsPdf } from '@/domain/tables/qrPosters';
import { resolveTableRowId } from '@/domain/tables/tableStatus';
import type { TableRow } from '@/domain/tables/types';
import { dialogs } from '@/platform/dialogs';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';

/** Makes a printable sheet with the QR codes of these tables and opens the share sheet for it. */
export async function shareTableCodes(rows: readonly TableRow[]): Promise<void> {
  const tables = rows.flatMap((row) => {
    const id = resolveTableRowId(row);
    return id ? [{ _id: id, tableNumber: row.tableNumber ?? id }] : [];
  });
  if (tables.length === 0) {
    await dialogs.alert('No tables', 'Add tables first to generate QR codes');
    return;
  }
  const restaurantName = restaurantOf(useAuthStore.getState().user)?.name || 'Restaurant';
  const result = await shareTableQrsPdf({ restaurantName, tables });
  if (result.ok) {
    showToastDone({
      title: 'Table QR ready',
      subtitle: `${tables.length} table QR codes — save or print the PDF`,
    });
  } else {
    await dialogs.alert('Export failed', result.message || 'Could not export table QRs');
  }
}
