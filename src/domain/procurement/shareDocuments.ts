import type { TranslationTable } from '@/i18n';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { shareHtmlAsPdf } from '@/platform/shareFile';
import { useAuthStore } from '@/server/session/authStore';
import {
  buildPurchaseEntryPdfHtml,
  buildPurchaseOrderPdfHtml,
  buildReceivedItemsPdfHtml,
  hasReceivedItems,
  inventoryPdfLabelsFromT,
} from './documents';
import { purchaseOrderShortId } from './orderLabels';
import type { PurchaseOrder, SavedPurchaseEntry } from './types';

/* Hands the papers of purchases to the device's share sheet. Failures are told here: no function rejects. */

async function shareDocument(document: Parameters<typeof shareHtmlAsPdf>[0]): Promise<void> {
  const t = currentTexts();
  const shared = await shareHtmlAsPdf(document);
  if (!shared.ok) await dialogs.alert(t.menuAlertTitle, shared.message || t.pdfShareFailed);
  else if (shared.format === 'html') await dialogs.alert(t.menuAlertTitle, t.pdfSharedHtmlHint);
}

function sharePurchaseOrderPdf(order: PurchaseOrder): Promise<void> {
  const t = currentTexts();
  return shareDocument({
    html: buildPurchaseOrderPdfHtml(order, useAuthStore.getState().user, inventoryPdfLabelsFromT(t)),
    filename: `TAVOLEX_PO_${purchaseOrderShortId(order._id)}.pdf`,
    dialogTitle: t.pdfDownloadPo,
  });
}

async function shareReceivedItemsPdf(order: PurchaseOrder): Promise<void> {
  const t = currentTexts();
  if (!hasReceivedItems(order)) {
    await dialogs.alert(t.menuAlertTitle, t.pdfNoReceivedItems);
    return;
  }
  await shareDocument({
    html: buildReceivedItemsPdfHtml(order, useAuthStore.getState().user, inventoryPdfLabelsFromT(t)),
    filename: `TAVOLEX_Received_${purchaseOrderShortId(order._id)}.pdf`,
    dialogTitle: t.pdfDownloadReceived,
  });
}

export function sharePurchaseBillPdf(entry: SavedPurchaseEntry): Promise<void> {
  const t = currentTexts();
  return shareDocument({
    html: buildPurchaseEntryPdfHtml(entry, useAuthStore.getState().user, inventoryPdfLabelsFromT(t)),
    filename: `TAVOLEX_Purchase_Bill_${entry.invoiceNumber ?? entry._id.slice(-8)}.pdf`,
    dialogTitle: t.pdfDownloadBill,
  });
}

/** The list of received goods is there as soon as some have come. */
export const orderPapers = (order: PurchaseOrder, t: TranslationTable) => [
  ...(hasReceivedItems(order)
    ? [{ label: t.pdfDownloadReceived, share: () => shareReceivedItemsPdf(order) }]
    : []),
  { label: t.pdfDownloadPo, share: () => sharePurchaseOrderPdf(order) },
];

export async function chooseOrderPaper(order: PurchaseOrder) {
  const t = currentTexts();
  const papers = orderPapers(order, t);
  const choice = await dialogs.choose(t.poDetailTitle, '', [
    { text: t.cancel, style: 'cancel' },
    ...papers.map(({ label }) => ({ text: label })),
  ]);
  return papers[choice - 1];
}
