/** Checkout and receipts, as far as they follow the app's language. */
export const checkoutEn = {
  receiptNotSentTitle: 'WhatsApp receipt not sent',
  receiptNotSentBody: 'Choose Manual to send it from this device.',

  saleNotStoredTitle: 'Order not saved on this device',
  saleNotStoredBody:
    '{amount} is kept only while the app runs. Leave it open until the order has reached the server.',
  saleHeldWithout: 'Add again when you resume it:\n{what}',
  saleRefusedLaterTitle: 'Order not accepted by the server',
  saleLeftTitle: 'Order saved',
  saleLeftBody:
    '{amount} was saved when the app closed. Tap Print if its bill or kitchen ticket did not come out.',
  printerBusyBody: '{paper}: the printer has been busy for a while. Check it, then tap Print.',
  saleLeftSkip: 'Skip',
  saleLeftPrint: 'Print',
};
