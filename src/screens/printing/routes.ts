import { always, type Routes } from '@/screens/areaRoutes';

export type PrintingRoutes = {
  BillingPrintingSettings: undefined;
  ReceiptPreview: undefined;
};

export const printingRoutes: Routes<PrintingRoutes> = {
  BillingPrintingSettings: { title: (t) => t.printingBilling },
  ReceiptPreview: { title: always('Receipt Preview') },
};
