import { create } from 'zustand';
import { displayInvoiceFromOrder } from '@/domain/billing/invoiceNumber';
import { orderAPI } from '@/domain/orders/api';
import type { PosOrder } from '@/domain/orders/types';
import { apiClient } from '@/server/http/client';
import { forgetAfter } from '@/server/session/lifetimes';
import { pause } from '@/utils/pause';
import { membersOf, readText, unwrapData } from '@/utils/serverValues';

/** The number that the server will give the next bill; null when it can't tell. Never rejects. */
export async function fetchNextInvoiceNumberFromApi(): Promise<string | null> {
  try {
    const { data } = await apiClient.get('/restaurant/next-bill-number');
    return readText(membersOf(membersOf(data).data).billNumber) || null;
  } catch {
    return null;
  }
}

/** For the preview on the checkout sheet. Null until the server has told one. */
export const useNextBillNumberStore = create<{ number: string | null }>()(() => ({ number: null }));

forgetAfter('restaurant', () => useNextBillNumberStore.setState({ number: null }));

/** Without an answer the last known number stays. */
export async function refreshNextBillNumber(): Promise<void> {
  const number = await fetchNextInvoiceNumberFromApi();
  if (number) useNextBillNumberStore.setState({ number });
}

export const resolveOrderBillNumber = (order: PosOrder | null | undefined): string | null =>
  displayInvoiceFromOrder(order) || null;

/** Some servers number a bill a moment after its order. Null when the number doesn't come; never rejects. */
export async function fetchOrderBillNumber(
  orderId: string,
  { maxAttempts = 5, delayMs = 300 } = {},
): Promise<string | null> {
  for (let attempt = 1; attempt <= maxAttempts; attempt++) {
    if (attempt > 1) await pause(delayMs);
    const reply = await orderAPI.getOrder(orderId, { __goesAtOnce: true }).catch(() => null);
    const number = reply && resolveOrderBillNumber(unwrapData<PosOrder>(reply.data));
    if (number) return number;
  }
  return null;
}
