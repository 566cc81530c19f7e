import { useCartStore } from '@/domain/cart/cartStore';
import type { CartTable } from '@/domain/cart/types';
import { notesOf } from '@/domain/orders/rules/notes';
import { lastCharacters } from '@/domain/orders/rules/ticketNames';
import type { CartLine } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { paperWidthChars, resolveKitchenAddress } from '@/domain/printers/choice';
import { inOrdersTurn, notePrintedTicket, ticketOfRest } from '@/domain/printing/printedTickets';
import { executeKotOnly } from '@/domain/printing/printFlow';
import {
  kotPrintParams,
  linesToPrintItems,
  printedDueTime,
  withQuantity,
} from '@/domain/printing/printItems';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { dialogs } from '@/platform/dialogs';

/*
 * Prints a kitchen ticket for the cart, before there is an order. It says "DRAFT" in place of the order's number.
 * There is no draft of a bill, because only an order gets an invoice number.
 */

/** Shows the result to the user itself. `onPrinting` is called when the ticket is sent to the printer. */
export async function printDraftKot(
  lines: readonly CartLine[],
  table: CartTable | null,
  onPrinting: () => void,
): Promise<void> {
  if (!usePosSettingsStore.getState().kotEnabled) {
    return dialogs.alert('KOT disabled', 'Enable KOT printing in Settings → Printing.');
  }
  if (!isNativeAvailable()) {
    return dialogs.alert(
      'Printer not connected',
      'Install a native build and connect a kitchen printer in Settings.',
    );
  }
  const { takeIdEnd, orderNotes, scheduledAtIso, preOrderFulfillmentDetails } = useCartStore.getState();
  const customerNotes = notesOf({ ...preOrderFulfillmentDetails, customerNotes: orderNotes });
  const ticket = { items: withQuantity(linesToPrintItems(lines)), orderKey: takeIdEnd() };
  return inOrdersTurn(ticket.orderKey, async () => {
    const address = resolveKitchenAddress();
    if (!address || ticket.items.length === 0)
      return dialogs.alert('Print KOT', 'No kitchen print data available for this cart.');
    const params = kotPrintParams({
      address,
      paperWidth: paperWidthChars(),
      orderLabel: 'DRAFT',
      tableName: table?.name || 'Counter',
      tokenNumber: lastCharacters(ticket.orderKey),
      dueAt: printedDueTime(scheduledAtIso),
      customerNotes,
      // The note may be new: cooks leave out what was only printed again.
      ...(await ticketOfRest(ticket, { saysMore: customerNotes !== '' })),
    });
    onPrinting();
    if (await executeKotOnly(params, { interactive: true })) await notePrintedTicket(ticket, address);
  });
}

export const explainDraftBill = (): Promise<void> =>
  isNativeAvailable()
    ? dialogs.alert(
        'Print bill',
        'Complete checkout to get a final invoice number. Draft cart reprint does not include an invoice.',
      )
    : dialogs.alert(
        'Printer not connected',
        'Install a native build and connect a billing printer in Settings.',
      );
