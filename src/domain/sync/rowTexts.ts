import type { OfflineOrderEntry } from '@/domain/checkout/types';
import { purchaseOrderShortId } from '@/domain/procurement/orderLabels';
import { tableNumberOf } from '@/domain/tables/cachedTables';
import type { DineInWrite } from '@/domain/tables/dineIn/dineInTypes';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { kindOf, type MeantChange, meantBy } from '@/server/offline/writeKinds';
import { isServerId } from '@/utils/ids';
import { formatRupees } from '@/utils/money';
import { isRecord, readText, textOf } from '@/utils/serverValues';

/** "Dine-in · Meera · ₹420". */
export function orderTitle({ payload }: Pick<OfflineOrderEntry, 'payload'>): string {
  const { orderType, customerName, totalAmount }: Partial<OfflineOrderEntry['payload']> = payload ?? {};
  const type = String(orderType ?? 'order');
  return [
    type.charAt(0).toUpperCase() + type.slice(1),
    readText(customerName),
    typeof totalAmount === 'number' ? `₹${Math.round(totalAmount)}` : '',
  ]
    .filter(Boolean)
    .join(' · ');
}

/** "PUT restaurant": what support asks for. */
export function mutationTitle({ method, url }: { method?: string; url?: string }): string {
  const path = (url ?? '').split('?')[0]!;
  const end = path.split('/').filter(Boolean).slice(-2).join('/');
  return `${(method || 'POST').toUpperCase()} ${end || path || 'request'}`;
}

/** "Asha Kelkar · Peanuts": what was meant, in the words that were typed. '' where nobody knows them. */
export function changeWords(write: OfflineMutation): string {
  const kind = kindOf(write);
  if (!kind) return write.amount === undefined ? '' : `${write.about} · ${formatRupees(write.amount)}`;
  const change = meantBy(write);
  const words = kind.words?.(change) ?? typedWords(change);
  return [write.about, words].filter(Boolean).join(' · ');
}

function typedWords({ method, params: { id: _, ...others }, body }: MeantChange): string {
  const isDeleted = /^delete$/i.test(method);
  return [...Object.values(others), ...wordsIn(body), isDeleted && currentTexts().delete]
    .filter(Boolean)
    .join(' · ');
}

function wordsIn(value: unknown, name = ''): string[] {
  if (typeof value === 'boolean') {
    const t = currentTexts();
    return [`${inWords(name)}: ${value ? t.pendingSyncOn : t.pendingSyncOff}`];
  }
  if (Array.isArray(value)) return value.flatMap((one) => wordsIn(one));
  if (isRecord(value)) return Object.entries(value).flatMap(([member, inner]) => wordsIn(inner, member));
  const text = textOf(value);
  return text === '' || isServerId(text) ? [] : [text];
}

/** "allowOnlinePayment" as "Allow online payment". */
const inWords = (name: string): string =>
  name.charAt(0).toUpperCase() + name.slice(1).replace(/[A-Z]+/g, (capitals) => ` ${capitals.toLowerCase()}`);

export const deliveryTitle = (orderId: string): string =>
  formatMsg(currentTexts().poDeliveryTitle, { number: purchaseOrderShortId(orderId) });

export function tableTitle(write: DineInWrite): string {
  const t = currentTexts();
  const table = tableNumberOf(write) || '?';
  if (write.kind === 'pay')
    return formatMsg(t.pendingSyncTablePay, { amount: formatRupees(write.amount), table });
  return formatMsg(write.kind === 'free' ? t.pendingSyncTableFree : t.pendingSyncTableLines, { table });
}
