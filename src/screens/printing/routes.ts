/*
 * Lists the printing screens with their titles; the code of each screen is imported through
 * lazyScreen.
 */
import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';

/**
 * `undefined` means that the route takes no parameters.
 */
export type PrintingRoutes = {
  BillingPrintingSettings: undefined;
  ReceiptPreview: undefined;
};

export const printingRoutes: Routes<PrintingRoutes> = {
  BillingPrintingSettings: {
    // A function of the texts, so this title follows the language, while the other one is fixed.
    title: (t) => t.printingBilling,
    screen: lazyScreen(
      async () => (await import('./BillingPrintingSettingsScreen')).BillingPrintingSettingsScreen,
    ),
  },
  ReceiptPreview: {
    title: always('Receipt Preview'),
    screen: lazyScreen(async () => (await import('./preview/ReceiptPreviewScreen')).default),
  },
};
