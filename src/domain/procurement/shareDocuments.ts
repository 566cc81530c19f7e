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

/* Hands the papers of purchases to the share sheet. What goes wrong is told here; nothing rejects. */

async function shareDocument(document: Parameters<typeof shareHtmlAsPdf>[0]): Promise<void> {
  const t = currentTexts();
  const shared = await shareHtmlAsPdf(document);
  if (!shared.ok) await dialogs.alert(t.menuAlertTitle, shared.message || t.pdfShareFailed);
  else if (shared.format === 'html') await dialogs.alert(t.menuAlertTitle, t.pdfSharedHtmlHint);
}

export function sharePurchaseOrderPdf(order: PurchaseOrder): Promise<void> {
  const t = currentTexts();
  return shareDocument({
    html: buildPurchaseOrderPdfHtml(order, useAuthStore.getState().user, inventoryPdfLabelsFromT(t)),
    filename: `TAVOLEX_PO_${purchaseOrderShortId(order._id)}.pdf`,
    dialogTitle: t.pdfDownloadPo,
  });
}

export async function shareReceivedItemsPdf(order: PurchaseOrder): Promise<void> {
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
