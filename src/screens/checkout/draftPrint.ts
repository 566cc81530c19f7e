import { typedNotesOf, useCartStore } from '@/domain/cart/cartStore';
import type { CartTable } from '@/domain/cart/types';
import { PLACES } from '@/domain/checkout/salePapers';
import { tableWords } from '@/domain/checkout/saleRecord';
import { useHoldOrderStore } from '@/domain/holds/holdOrderStore';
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
  const cart = useCartStore.getState();
  const customerNotes = typedNotesOf(cart);
  const dueAt = printedDueTime(cart.scheduledAtIso);
  const ticket = {
    items: withQuantity(linesToPrintItems(lines)),
    orderKey: takeOrderKey(),
    // Without a time it is for now, which is news after a ticket for tomorrow.
    says: [dueAt || PLACES.counter, tableWords(table), customerNotes].filter(Boolean).join('\n'),
  };
  return inOrdersTurn(ticket.orderKey, async () => {
    const address = resolveKitchenAddress();
    if (!address || ticket.items.length === 0)
      return dialogs.alert('Print KOT', 'No kitchen print data available for this cart.');
    const params = kotPrintParams({
      address,
      paperWidth: paperWidthChars(),
      orderLabel: 'DRAFT',
      tableName: table?.name || PLACES.counter,
      tokenNumber: lastCharacters(ticket.orderKey),
      dueAt,
      customerNotes,
      ...(await ticketOfRest(ticket)),
    });
    onPrinting();
    if (await executeKotOnly(params, { interactive: true })) await notePrintedTicket(ticket, address);
  });
}

/** A held order that was resumed has the ticket, too: it stays held when its lines are dropped. */
function takeOrderKey(): string {
  const idEnd = useCartStore.getState().takeIdEnd();
  const { activeHoldId, updateHoldOrder } = useHoldOrderStore.getState();
  if (activeHoldId) updateHoldOrder(activeHoldId, { idEnd });
  return idEnd;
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
