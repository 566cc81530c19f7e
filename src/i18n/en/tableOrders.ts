/** Messages about a table's order that may come when no table is open on the screen. */
export const tableOrdersEn = {
  tablePaymentLostTitle: 'Payment not recorded',
  tablePaymentOtherTitle: 'Check this payment',
  // Comes before one of the sentences below.
  tablePaymentPlace: 'Table {table}:',
  tablePaymentOrderClosed: 'Its order is no longer open.',
  tablePaymentLost: 'The payment of {amount} taken here ({method}) is in no order.',
  tablePaymentOther:
    '{amount} was collected here ({method}), but the order is booked with {booked} ({bookedMethod}).',
  tablePaymentTwice: '{amount} was collected here ({method}), but the order had been paid before.',
  tablePaymentBookedTitle: 'Payment recorded',
  tablePaymentBooked:
    'The payment of {amount} taken here ({method}), which was refused before, is in the books now.',
  tablePaymentCheckOrders: 'Check the orders list.',
  tableUnsentOtherOrderBody:
    '{count} unsent item(s) were typed for another order of this table. They will belong to the order that you open now.',
  tableOrderEndedTitle: 'Order has ended',
  tableOrderEndedBody: '{table} · It was paid or cancelled on another device.',
  tableToastAdditionRejectedSubtitle: '{table} · The running order stays as it is.',
  // Comes after the name of the table or the number of the order.
  tableAdditionLost:
    '{dishes}. The order was paid or changed on another device first: these dishes are in no order and on no ticket.',
  tableWantsToCancel: 'Wants to cancel',
  tablePaidShort: 'Paid',
  tableToastPaidAccepted: '{table} · It is paid already.',
  tableRejectPaidHint: '{amount} is paid: give it back',
  tableRejectAdditionHint: 'Refuses what the guest wants to add. The running order stays.',
  tableRejectOneHint: "Cancels this guest's order. The other orders stay.",
  tableFreeOneConfirmBody:
    'The order {order} at {table} will be cancelled without a bill. The other orders stay.',
  tableFreeMoreBody: 'Added at {table} meanwhile: {dishes}. It will be cancelled too.',
  tableToastOthersStay: '{table} · The other orders stay.',
  tableToastOrderCancelledTitle: 'Order cancelled',
  tableAdditionBanner:
    'A guest wants to add dishes to this order. Accept them before they are cooked and billed.',
  tableKotCheckPrinter: 'Check printer connection and try again.',
  dineWaitingTitle: 'New dishes from the guest',
  dineWaitingBillBody: '{dishes}\n\nOnce accepted, they go to the kitchen and on the bill.',
  dineWaitingAccept: 'Accept',
  dineWaitingBillWithout: 'Bill without them',
  dineWaitingCollectBody: '{dishes}\n\nNobody has accepted them yet. Collecting now refuses them.',
  dineWaitingCollectWithout: 'Collect without them',
  dineBillConfirmedNow: 'The order has just reached the server. Check the amount, then tap Collect again.',
  dineBillChanged: 'The order has changed meanwhile. Check the amount, then tap Collect again.',
  dineSendFirst: 'There are new items on this table. Send them to the kitchen first.',
  dineNoteWaits: 'The kitchen gets this note with the next dishes. Until then, tell the cooks yourself.',
  dineKotLeftBody:
    '{table} · {time}\n{dishes}\n\nThe app closed before this ticket was out. Tap Print if the kitchen does not have it.',
  dineTryAgain: 'Try again',
  dinePaymentOpenTitle: 'Payment not recorded',
  dinePaymentOpenBody: 'The order is still open on its table.',
};
