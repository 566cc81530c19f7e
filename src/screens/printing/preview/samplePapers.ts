/*
 * Builds the sample data for a bill or a kitchen ticket and hands it to the native printer module,
 * which returns the picture. The paper width and the restaurant's details are read at the time of
 * the call, so each preview reflects the current settings and user.
 */
import { paperWidthChars } from '@/domain/printers/choice';
import { TavolexPrinter } from '@/platform/printer';
import type { PreviewResult } from '@/platform/printer/types';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';

export type Paper = 'bill' | 'kot';

/** Draws a sample bill or ticket exactly as this device's printer would print it. */
export async function previewPaper(paper: Paper): Promise<PreviewResult> {
  // Some builds lack the printer module, and older modules have no previews.
  const { previewBill, previewKOT } = (TavolexPrinter ?? {}) as Partial<typeof TavolexPrinter>;
  // With no module at all, the `{}` above leaves both functions undefined, so that case ends here
  // as well. Both are required, even though a call uses just one.
  if (!previewBill || !previewKOT) throw new Error('Receipt preview requires Android native module');
  const paperWidth = paperWidthChars();
  if (paper === 'kot') {
    return previewKOT({
      paperWidth,
      orderNumber: '42',
      tableName: 'T5',
      items: [
        { name: 'कॉफी', quantity: 1, price: 0 },
        { name: 'Paneer Tikka', quantity: 2, price: 0 },
      ],
    });
  }
  // A missing restaurant becomes `{}`, and `||` below also replaces empty texts, so each detail
  // falls back to its sample separately.
  const { name, address, phone } = restaurantOf(useAuthStore.getState().user) ?? {};
  // The total is written by hand and has to match the items: 40 + 25 + 2 × 180 = 425. Change it
  // along with them.
  return previewBill({
    paperWidth,
    shopName: name || 'Your Restaurant',
    address_line: address || '12 Market Road',
    phone: phone || '98765 43210',
    orderNumber: 'INV-DEMO',
    dateTime: '23 Jul, 03:30 pm',
    orderType: 'DINE_IN',
    tableName: 'T5',
    items: [
      { name: 'कॉफी', quantity: 1, price: 40 },
      { name: 'पानी', quantity: 1, price: 25 },
      { name: 'Chicken Biryani', quantity: 2, price: 180 },
    ],
    totalAmount: 425,
    thankYouMessage: 'Thank you!',
    reviewQrUrl: 'https://example.com/review',
  });
}
