import { showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import {
  isValidWhatsAppMobile,
  normalizeWhatsAppPhone,
  openLink,
  openWhatsAppWithMessage,
  whatsAppDeepLink,
} from '@/domain/support/whatsApp';
import { currentTexts } from '@/i18n/currentTexts';
import { ids } from '@/platform/ids';
import { isOfflineQueuedError } from '@/server/http/errors';
import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';
import { membersOf, readText, textOf, unwrapData } from '@/utils/serverValues';
import { receiptDeliveryAPI, type WhatsAppReceiptJobBody } from './api';
import { buildLocalWhatsAppReceiptMessage, nameForMessage } from './receiptText';
import {
  readDeliveryMode,
  type WhatsAppDeliveryMode,
  type WhatsAppReceiptInput,
  type WhatsAppReceiptResult,
} from './types';

/** In passing, so that it doesn't take the place of how the sale itself went. */
const tell = (title: string, subtitle: string) =>
  showToastSuccess({ title, subtitle, category: 'billing_events', priority: 'high' });

/** How the restaurant signs its receipts. */
export function receiptSenderOf(user: AuthUser | null) {
  const restaurant = restaurantOf(user);
  return {
    restaurantName: readText(restaurant?.name) || 'Restaurant',
    supportPhone: textOf(restaurant?.phone) || undefined,
  };
}

/**
 * Sends the receipt of a sale that is safe already; nobody needs to wait for it. Never rejects: whatever goes wrong, the
 * sale stands, and this tells staff itself.
 */
export async function sendWhatsAppReceiptAfterPayment(
  input: WhatsAppReceiptInput,
): Promise<WhatsAppReceiptResult> {
  if (!isValidWhatsAppMobile(input.customerPhone)) return { ok: false };
  try {
    return await send(input);
  } catch {
    return { ok: false };
  }
}

/** Nothing is told then: WhatsApp is in front of the app, with the receipt in it. */
const OPENED: WhatsAppReceiptResult = { ok: true, opened: true, mode: 'device_share' };

async function send(input: WhatsAppReceiptInput): Promise<WhatsAppReceiptResult> {
  const { customerPhone, openDeviceShare = true } = input;
  const mode = readDeliveryMode(input.deliveryMode);
  const clientDeliveryId = ids.uuid();
  const message = buildLocalWhatsAppReceiptMessage(input);

  // The server only hears of it: staff must not wait for it with a guest before them.
  if (openDeviceShare && mode === 'device_share' && (await openWhatsAppWithMessage(customerPhone, message))) {
    void enqueueWhatsAppReceiptAudit(input, clientDeliveryId, mode);
    return OPENED;
  }

  const job = await createJob(input, clientDeliveryId, mode);
  if (job.mode === 'cloud_api' && job.isSent) {
    tell('WhatsApp receipt sent', 'Delivered automatically via Business API');
    return { ok: true, opened: false, mode: 'cloud_api' };
  }
  // Sent from here as well, the customer would get it twice.
  if (openDeviceShare && !job.isWaiting) {
    const text = job.message || message;
    const lastLink = (!job.message && job.link) || whatsAppDeepLink(customerPhone, text);
    if ((await openWhatsAppWithMessage(customerPhone, text)) || (await openLink(lastLink))) {
      if (job.id) tellOpened(job.id);
      return OPENED;
    }
  }
  if (job.mode === 'cloud_api') tell('WhatsApp receipt queued', 'Sending automatically…');
  else if (openDeviceShare) {
    showToastFailure({ title: 'Could not open WhatsApp', subtitle: 'Install the app or try again' });
  } else {
    const t = currentTexts();
    showToastFailure({ title: t.receiptNotSentTitle, subtitle: t.receiptNotSentBody });
  }
  return { ok: true, opened: false, mode: job.mode };
}

interface Job {
  mode: WhatsAppDeliveryMode;
  /** Without a network the request is kept: once it arrives, the server sends the receipt. */
  isWaiting: boolean;
  /** '' when unknown, like the texts. */
  id: string;
  isSent: boolean;
  /** The server's own wording. */
  message: string;
  link: string;
}

async function createJob(
  input: WhatsAppReceiptInput,
  clientDeliveryId: string,
  mode: WhatsAppDeliveryMode,
): Promise<Job> {
  try {
    const { data } = await receiptDeliveryAPI.createJob(jobBody(input, clientDeliveryId, mode));
    const { deliveryMode, jobId, cloud, messageBody, deepLink } = membersOf(unwrapData(data));
    return {
      mode: readText(deliveryMode) ? readDeliveryMode(deliveryMode) : mode,
      isWaiting: false,
      id: textOf(jobId),
      isSent: membersOf(cloud).success === true,
      message: readText(messageBody),
      link: readText(deepLink),
    };
  } catch (error) {
    const isWaiting = mode === 'cloud_api' && isOfflineQueuedError(error);
    const unknown = { id: '', isSent: false, message: '', link: '' };
    return { mode: isWaiting ? mode : 'device_share', isWaiting, ...unknown };
  }
}

const jobBody = (
  input: WhatsAppReceiptInput,
  clientDeliveryId: string,
  deliveryMode: WhatsAppDeliveryMode,
): WhatsAppReceiptJobBody => ({
  clientDeliveryId,
  clientOrderId: input.clientOrderId || undefined,
  orderId: input.orderId || undefined,
  customerPhone: normalizeWhatsAppPhone(input.customerPhone),
  // The server may put it into a message of its own.
  customerName: nameForMessage(input.customerName) || undefined,
  invoiceNumber: input.invoiceNumber || undefined,
  orderNumber: input.orderNumber || undefined,
  amountPaid: input.amountPaid,
  amountDue: input.amountDue,
  dueAt: input.dueAt,
  paymentMode: input.paymentMode || undefined,
  reviewUrl: input.reviewUrl || undefined,
  deliveryMode,
});

const tellOpened = (jobId: string) => void receiptDeliveryAPI.deviceOpened(jobId).catch(() => undefined);

/** For the restaurant's books: a receipt that left from this device. */
async function enqueueWhatsAppReceiptAudit(
  input: WhatsAppReceiptInput,
  clientDeliveryId: string,
  mode: WhatsAppDeliveryMode,
): Promise<void> {
  const { id } = await createJob(input, clientDeliveryId, mode);
  if (id) tellOpened(id);
}
