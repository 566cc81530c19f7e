import { create } from 'zustand';
import { refreshStock } from '@/domain/inventory/refreshStock';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { currentTexts } from '@/i18n/currentTexts';
import { storedList } from '@/platform/storedList';
import { getHttpStatus, getServerMessage, OfflineQueuedError } from '@/server/http/errors';
import { getIsOnlineCached } from '@/server/offline/network';
import { type AccountStamp, currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { onAuthEvent } from '@/server/session/authEvents';
import { entityId } from '@/utils/ids';
import { isRecord, readText, unwrapOne } from '@/utils/serverValues';
import { purchaseAPI, purchaseEntryAPI } from './api';
import type { PurchaseEntry, PurchaseOrder, PurchaseReceiveRequest } from './types';

/*
 * Goods that have arrived, and their bill. Both are stored before the server hears of either. From then on they are brought
 * into its books, each once, or given back with the reason.
 */

export interface Delivery {
  /** The key of both requests. */
  id: string;
  /** Only its own user sends it. */
  account: AccountStamp;
  orderId: string;
  savedAt: number;
  /** The received quantities that the screen showed at the tap, by line. */
  seen: number[];
  goods: PurchaseReceiveRequest;
  bill: PurchaseEntry | null;
  /** When the goods were known to be in the books. */
  goodsInAt: number | null;
  /** Why the server doesn't want it: only a new tap sends it again. */
  refused: string | null;
}

export type NewDelivery = Pick<Delivery, 'orderId' | 'seen' | 'goods' | 'bill'>;

export const seenOf = ({ items }: PurchaseOrder): number[] =>
  items.map(({ receivedQuantity }) => receivedQuantity);

// ------------------------------------------------------------------------------------------------------------- storage

const isDelivery = (entry: unknown): entry is Delivery =>
  isRecord(entry) && readText(entry.id) !== '' && isRecord(entry.goods) && Array.isArray(entry.seen);

const stored = storedList<Delivery>({
  key: 'tavolex-deliveries-v1',
  read: (list) => (Array.isArray(list) ? list.filter(isDelivery) : []),
  ignoresBrokenText: true,
});

/** What the device holds. */
export const useDeliveryStore = create(() => ({ deliveries: [] as readonly Delivery[] }));

const known = () => useDeliveryStore.getState().deliveries;

async function update(change: (deliveries: readonly Delivery[]) => readonly Delivery[]): Promise<void> {
  const deliveries = await stored.update(change);
  useDeliveryStore.setState({ deliveries });
}

export async function loadDeliveries(): Promise<void> {
  useDeliveryStore.setState({ deliveries: await stored.load() });
}

const note = (id: string, members: Partial<Delivery>) =>
  update((all) => all.map((one) => (one.id === id ? { ...one, ...members } : one)));

/** Staff give it up: it is never sent again. */
export const dismissDelivery = (id: string) => update((all) => all.filter((one) => one.id !== id));

const isOwn = ({ account }: Delivery) => isSameAccount(account, currentAccountStamp());

// ------------------------------------------------------------------------------------------------------------- the tap

/** The id of the bill; '' when there is none, or the server didn't tell it. */
export interface DeliveredBill {
  purchaseEntryId: string;
}

type Outcome = DeliveredBill | { refused: string } | 'waits';

/** Who waits for an answer on the screen. */
const taps = new Map<string, (outcome: Outcome) => void>();

/** For `useWrite`. Resolves once all of it is in the books; rejects with why it isn't, or as one that waits. */
export async function saveDelivery(made: NewDelivery, key: string): Promise<DeliveredBill> {
  const account = currentAccountStamp();
  if (!account) throw new Error(currentTexts().poReceiveFailed);
  const id = await keep(made, key, account).catch((error) => {
    if (error instanceof StillWaiting) throw error;
    return keep(made, key, account);
  });
  const outcome = await new Promise<Outcome>((resolve) => {
    taps.set(id, resolve);
    void sendDeliveries();
  });
  if (outcome === 'waits') throw new OfflineQueuedError();
  if ('refused' in outcome) throw new Error(outcome.refused);
  return outcome;
}

class StillWaiting extends Error {}

/** Resolves with the id under which it is sent. */
async function keep(made: NewDelivery, key: string, account: AccountStamp): Promise<string> {
  let id = key;
  await update((all) => {
    const earlier = all.find((one) => one.orderId === made.orderId && isSameAccount(one.account, account));
    if (earlier && earlier.refused === null && earlier.id !== key) {
      throw new StillWaiting(currentTexts().poDeliveryWaits);
    }
    const others = all.filter((one) => one !== earlier);
    if (earlier?.goodsInAt == null) {
      return [...others, { ...made, id: key, account, savedAt: Date.now(), goodsInAt: null, refused: null }];
    }
    // Its goods are in: under another key they would come in once more.
    id = earlier.id;
    return [...others, { ...earlier, bill: made.bill, goodsInAt: Date.now(), refused: null }];
  });
  return id;
}

// ------------------------------------------------------------------------------------------------------- to the server

const AGAIN_AFTER_MS = 2 * 60_000;
/** The server knows a key for 48 hours. */
const LONGEST_REPEAT_MS = 47 * 60 * 60_000;

let running: Promise<void> | null = null;
let nextRun: ReturnType<typeof setTimeout> | undefined;

/** Sends what waits. One run at a time: whoever asks meanwhile joins it, and it takes along what is added until its end. */
export function sendDeliveries(): Promise<void> {
  clearTimeout(nextRun);
  running ??= sendAll();
  return running;
}

/** Each user sends the own ones: what one has left here waits until that one is back. */
export function sendDeliveriesOfWhoeverComes(): void {
  for (const type of ['LOGIN', 'HYDRATED'] as const) onAuthEvent(type, () => void sendDeliveries());
}

async function sendAll(): Promise<void> {
  const tried = new Set<string>();
  let isReached = true;
  const isRead = await loadDeliveries().then(
    () => true,
    () => false,
  );
  for (;;) {
    const waiting = known().filter((one) => one.refused === null && isOwn(one));
    // Somebody is looking at the newest one.
    const next = isReached ? waiting.findLast(({ id }) => !tried.has(id)) : undefined;
    if (!next) {
      // No wait from here to the end, or somebody could join a run that has stopped looking.
      running = null;
      for (const answer of taps.values()) answer('waits');
      taps.clear();
      if ((waiting.length > 0 || !isRead) && getIsOnlineCached()) {
        nextRun = setTimeout(() => void sendDeliveries(), AGAIN_AFTER_MS);
      }
      return;
    }
    tried.add(next.id);
    const outcome = await send(next).catch((error): Promise<Outcome> | Outcome => {
      isReached = getHttpStatus(error) !== null;
      return 'waits';
    });
    const answer = taps.get(next.id);
    taps.delete(next.id);
    if (answer) answer(outcome);
    else if (outcome !== 'waits' && 'refused' in outcome) {
      const isIn = known().some(({ id, goodsInAt }) => id === next.id && goodsInAt !== null);
      const { peSaveFailed, poReceiveFailed } = currentTexts();
      showToastFailure({ title: isIn ? peSaveFailed : poReceiveFailed, subtitle: outcome.refused });
    }
  }
}

/** The server says no for good, or can't tell any more. */
class Refusal extends Error {
  constructor(
    reason: string,
    /** Whether the goods are in stock, where the reason says it itself. */
    readonly isWhole = false,
  ) {
    super(reason);
  }
}

const asSentence = (text: string) => (/[.!?।]$/.test(text) ? text : `${text}.`);

async function send(delivery: Delivery): Promise<Outcome> {
  const { id, bill } = delivery;
  let { goodsInAt } = delivery;
  try {
    if (goodsInAt === null) {
      await bringGoodsIn(delivery);
      goodsInAt = Date.now();
      refreshStock();
      if (bill) await note(id, { goodsInAt });
    }
    const purchaseEntryId = bill ? await saveBill(delivery, bill, goodsInAt) : '';
    // Left behind by a full device, it is sent again, and the server counts it once.
    await dismissDelivery(id).catch(() => undefined);
    return { purchaseEntryId };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const t = currentTexts();
    const where = goodsInAt === null ? t.poDeliveryGoodsOut : t.poDeliveryGoodsIn;
    const refused = error.isWhole ? error.message : `${asSentence(error.message)} ${where}`;
    // Told and not stored, it would be sent later all the same.
    await note(id, { refused }).catch(() => note(id, { refused }));
    return { refused };
  }
}

async function bringGoodsIn(delivery: Delivery): Promise<void> {
  const { id, orderId, seen, goods } = delivery;
  const t = currentTexts();
  const order = await ask(delivery, t.poReceiveFailed, () => purchaseAPI.get(orderId));
  const now = seenOf(order);
  if (now.length === seen.length && now.every((quantity, line) => quantity === seen[line])) {
    await ask(delivery, t.poReceiveFailed, () => purchaseAPI.receive(orderId, goods, id));
    return;
  }
  // Either these very goods are in and the reply was lost, or others have come. The server knows a key whatever it is sent
  // with, and takes no empty receipt.
  const isForgotten = Date.now() - delivery.savedAt > LONGEST_REPEAT_MS;
  await ask(delivery, '', () => purchaseAPI.receive(orderId, { items: [] }, id)).catch((error) => {
    if (!(error instanceof Refusal)) throw error;
    throw isForgotten ? new Refusal(t.poDeliveryGoodsUnsure, true) : new Refusal(t.poDeliveryOthersCame);
  });
}

async function saveBill(delivery: Delivery, bill: PurchaseEntry, goodsInAt: number): Promise<string> {
  const t = currentTexts();
  if (Date.now() - goodsInAt > LONGEST_REPEAT_MS) throw new Refusal(t.poDeliveryBillUnsure, true);
  const { data } = await ask(delivery, t.peSaveFailed, () =>
    purchaseEntryAPI.createDelivered(bill, delivery.id),
  );
  refreshStock();
  return entityId(unwrapOne(data));
}

/** `failed`: what a refusal says where the server says nothing. */
async function ask<Reply>(delivery: Delivery, failed: string, request: () => Promise<Reply>): Promise<Reply> {
  // Somebody else may have signed in since the last request.
  if (!isOwn(delivery) || !getIsOnlineCached()) throw new Error('Not now');
  try {
    return await request();
  } catch (error) {
    // 403 says nothing about the goods: the right is missing today, and they may be in.
    if (![400, 404, 409, 422].includes(getHttpStatus(error) ?? 0)) throw error;
    throw new Refusal(getServerMessage(error) || failed);
  }
}
