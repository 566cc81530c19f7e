/**
 * English texts for printing, tax and kitchen quick texts. `{text}` in `kotQuickTextRemove` is
 * filled with the quick text concerned.
 */
export const printingEn = {
  printingSaveFailedTitle: 'Could not save',
  printingSaveFailed: 'Check the connection and try again.',
  printingScanForKitchen: 'Tap "Scan for printers" above to choose another one.',
  gstPercentWrong: 'Enter a GST rate up to 100.',
  gstPercentNone: 'To charge none, switch GST billing off.',
  kotQuickTextsFull: 'The list is full. Remove a text first.',
  kotQuickTextRemove: 'Remove {text}',
  taxSettingsLoading: 'Loading tax settings…',
};
