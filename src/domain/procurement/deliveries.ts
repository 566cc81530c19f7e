import { create } from 'zustand';
import { refreshStock } from '@/domain/inventory/refreshStock';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { currentTexts } from '@/i18n/currentTexts';
import { storedList } from '@/platform/storedList';
import {
  getHttpStatus,
  getServerMessage,
  isContentRefusal,
  isServerFault,
  OfflineQueuedError,
} from '@/server/http/errors';
import { apiPath } from '@/server/http/path';
import { getIsOnlineCached } from '@/server/offline/network';
import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { onAuthEvent } from '@/server/session/authEvents';
import { entityId } from '@/utils/ids';
import { msSince } from '@/utils/msSince';
import { isRecord, readText, unwrapOne } from '@/utils/serverValues';
import { succeeds } from '@/utils/succeeds';
import { purchaseAPI, purchaseEntryAPI } from './api';
import type { PurchaseEntry, PurchaseOrder, PurchaseReceiveRequest } from './types';

/*
 * Goods that have arrived, and their bill. Both are stored on the device before either is sent. Each is sent until the server
 * has it once, or has refused it: then the user sees the reason, and what was typed is on the screen again.
 */

/** How much of each line of an order had been received at some moment. */
export interface Counted {
  seen: readonly number[];
  /** The ingredients of these lines. Missing in what earlier versions of the app have stored. */
  seenLines?: readonly string[];
}

export interface Delivery extends Counted {
  /** The key of both requests. */
  id: string;
  /** Who has received the goods: nobody else's session sends them. */
  account: AccountStamp;
  orderId: string;
  savedAt: number;
  goods: PurchaseReceiveRequest;
  bill: PurchaseEntry | null;
  /** When the server was known to have the goods. Their bill follows. */
  goodsInAt: number | null;
  /** Why the server has refused it. Then it is sent again only if the user saves it again. */
  refused: string | null;
  /** How often the server has answered with a fault of its own. */
  faults?: number;
}

export type NewDelivery = Pick<Delivery, 'orderId' | 'seen' | 'seenLines' | 'goods' | 'bill'>;

export const countedIn = ({ items }: PurchaseOrder): Required<Counted> => ({
  seen: items.map(({ receivedQuantity }) => receivedQuantity),
  seenLines: items.map(({ ingredient }) => ingredient._id),
});

function byIngredient({ seen, seenLines }: Required<Counted>): Map<string, number> {
  const sums = new Map<string, number>();
  for (const [place, id] of seenLines.entries()) sums.set(id, (sums.get(id) ?? 0) + (seen[place] ?? 0));
  return sums;
}

/** Whether goods have come since then. Compared by ingredient: the office may have added or removed lines. */
export function haveGoodsCome(order: PurchaseOrder, { seen, seenLines }: Counted): boolean {
  const now = countedIn(order);
  const before = byIngredient({ seen, seenLines: seenLines ?? now.seenLines });
  return [...byIngredient(now)].some(([id, quantity]) => quantity !== (before.get(id) ?? 0));
}

// ------------------------------------------------------------------------------------------------------------- storage

const isDelivery = (entry: unknown): entry is Delivery =>
  isRecord(entry) && readText(entry.id) !== '' && isRecord(entry.goods) && Array.isArray(entry.seen);

const stored = storedList<Delivery>({
  key: 'tavolex-deliveries-v1',
  isEntry: isDelivery,
});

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

/** The user gives it up: it is never sent again. */
export const dismissDelivery = (id: string) => update((all) => all.filter((one) => one.id !== id));

/** Id of the delivery that the user is taking back: it must not be sent meanwhile. */
let takenBack: string | undefined;

/** After three faults of the server (5xx) it may never take the delivery: the user may stop it. */
export const canTakeBack = ({ refused, faults = 0 }: Delivery): boolean => refused === null && faults >= 3;

/** Marks it as refused, so that the user can change it. Reads the order first: the server may have taken the goods. */
export async function takeBackDelivery({ id, orderId }: Delivery): Promise<void> {
  takenBack = id;
  try {
    await running;
    const order = await purchaseAPI.get(orderId);
    // The run that has just ended may have delivered it, or heard that it is refused.
    const present = known().find((one) => one.id === id);
    if (present?.refused !== null) return;
    const t = currentTexts();
    const refused = present.goodsInAt === null ? t.poDeliveryTakenBack : t.poDeliveryBillUnsure;
    await note(id, { refused, ...countedIn(order) });
  } finally {
    takenBack = undefined;
  }
}

const isOwn = ({ account }: Delivery) => isSameAccount(account, currentAccountStamp());

// ------------------------------------------------------------------------------------------------------------- the tap

/** The id of the bill; '' when there is none, or the server didn't tell it. */
export interface DeliveredBill {
  purchaseEntryId: string;
}

/** `fault`: the server has failed (5xx), and the delivery waits as it does without a network. */
type Outcome = DeliveredBill | { refused: string } | { fault: unknown } | 'waits';

/** By delivery: the saves for which somebody waits on the screen. */
const taps = new Map<string, (outcome: Outcome) => void>();

/** For `useWrite`. Resolves when the server has goods and bill; rejects with its refusal, or with `OfflineQueuedError`. */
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
  if ('fault' in outcome) throw new OfflineQueuedError(undefined, outcome.fault);
  if ('refused' in outcome) throw new Error(outcome.refused);
  return outcome;
}

class StillWaiting extends Error {}

/** Stores the delivery. Resolves with the id under which it is sent. */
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
    // The server has these goods under the earlier id. Under a new one it would count them again.
    id = earlier.id;
    return [...others, { ...earlier, bill: made.bill, goodsInAt: Date.now(), refused: null, faults: 0 }];
  });
  return id;
}

// ------------------------------------------------------------------------------------------------------- to the server

const AGAIN_AFTER_MS = 2 * 60_000;
/** Some servers forget the id of a request after 48 hours. Sent again later, it would count twice. */
const LONGEST_REPEAT_MS = 47 * 60 * 60_000;
const isTooLate = (sinceMs: number) => msSince(sinceMs) > LONGEST_REPEAT_MS;

let running: Promise<void> | null = null;
let nextRun: ReturnType<typeof setTimeout> | undefined;

/** Sends what waits. A call during a run joins that run, which also sends what is added before it ends. */
export function sendDeliveries(): Promise<void> {
  clearTimeout(nextRun);
  running ??= sendAll();
  return running;
}

/**
 * For the queue of other changes. The server refuses to take more from a stock than it knows of. So deliveries go first, and
 * the result tells which writes must wait on: those that change the stock of an ingredient whose goods it still lacks.
 */
export async function sendDeliveriesFirst(): Promise<(write: { url: string }) => boolean> {
  await sendDeliveries();
  const present = currentAccountStamp();
  const waiting = known().filter(
    ({ account, refused, goodsInAt }) =>
      refused === null && goodsInAt === null && isSameRestaurant(account, present),
  );
  const stocks = new Set(
    waiting.flatMap(({ goods }) =>
      goods.items.map(({ ingredientId }) => apiPath`/raw-materials/${ingredientId}/adjust-stock`),
    ),
  );
  return ({ url }) => stocks.has(url);
}

/** Deliveries are sent by their own user alone: what one has left on this device goes out when that one signs in. */
export function sendDeliveriesOfWhoeverComes(): void {
  for (const type of ['LOGIN', 'HYDRATED'] as const) onAuthEvent(type, () => void sendDeliveries());
}

async function sendAll(): Promise<void> {
  const tried = new Set<string>();
  let isReached = true;
  const isRead = await succeeds(loadDeliveries());
  for (;;) {
    const waiting = known().filter((one) => one.refused === null && isOwn(one));
    // The newest first: its user may be waiting on the screen.
    const next = isReached ? waiting.findLast(({ id }) => !tried.has(id) && id !== takenBack) : undefined;
    if (!next) {
      // Don't `await` between here and the end: a delivery added meanwhile would join a run that sends nothing more.
      running = null;
      for (const answer of taps.values()) answer('waits');
      taps.clear();
      if (waiting.length > 0 || !isRead) nextRun = setTimeout(() => void sendDeliveries(), AGAIN_AFTER_MS);
      return;
    }
    tried.add(next.id);
    const outcome = await send(next).catch(async (error): Promise<Outcome> => {
      isReached = getHttpStatus(error) !== null;
      if (!isServerFault(error)) return 'waits';
      await note(next.id, { faults: (next.faults ?? 0) + 1 }).catch(() => undefined);
      return { fault: error };
    });
    const answer = taps.get(next.id);
    taps.delete(next.id);
    if (answer) answer(outcome);
    else if (typeof outcome === 'object' && 'refused' in outcome) {
      const isIn = known().some(({ id, goodsInAt }) => id === next.id && goodsInAt !== null);
      const { peSaveFailed, poReceiveFailed } = currentTexts();
      showToastFailure({ title: isIn ? peSaveFailed : poReceiveFailed, subtitle: outcome.refused });
    }
  }
}

/** The server has refused it, or it is too late to send it again safely. */
class Refusal extends Error {
  constructor(
    reason: string,
    /** The reason tells already whether the goods are in stock. */
    readonly isWhole = false,
    /** The order's figures that the user has been told of: only goods that come after these are asked about again. */
    readonly counted?: Counted,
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
    // If a full device can't remove it, it is sent again, and the server counts it once.
    await dismissDelivery(id).catch(() => undefined);
    return { purchaseEntryId };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const t = currentTexts();
    const where = goodsInAt === null ? t.poDeliveryGoodsOut : t.poDeliveryGoodsIn;
    const refused = error.isWhole ? error.message : `${asSentence(error.message)} ${where}`;
    const members = { refused, ...error.counted };
    // If the refusal isn't stored, the next run sends the goods again though the user was told no. So try twice.
    await note(id, members).catch(() => note(id, members));
    return { refused };
  }
}

async function bringGoodsIn(delivery: Delivery): Promise<void> {
  const { id, orderId, goods } = delivery;
  const t = currentTexts();
  const order = await ask(delivery, t.poReceiveFailed, () => purchaseAPI.get(orderId));
  if (!haveGoodsCome(order, delivery)) {
    await ask(delivery, t.poReceiveFailed, () => purchaseAPI.receive(orderId, goods, id));
    return;
  }
  // Either the server has these goods and its reply was lost, or somebody else has received some. To find out, send the same
  // id without goods: a server that knows the id says yes, any other refuses a receipt without goods.
  const isForgotten = isTooLate(delivery.savedAt);
  await ask(delivery, '', () => purchaseAPI.receive(orderId, { items: [] }, id)).catch((error) => {
    if (!(error instanceof Refusal)) throw error;
    const counted = countedIn(order);
    throw isForgotten
      ? new Refusal(t.poDeliveryGoodsUnsure, true, counted)
      : new Refusal(t.poDeliveryOthersCame, false, counted);
  });
}

async function saveBill(delivery: Delivery, bill: PurchaseEntry, goodsInAt: number): Promise<string> {
  const t = currentTexts();
  if (isTooLate(goodsInAt)) throw new Refusal(t.poDeliveryBillUnsure, true);
  const { data } = await ask(delivery, t.peSaveFailed, () =>
    purchaseEntryAPI.createDelivered(bill, delivery.id),
  );
  refreshStock();
  return entityId(unwrapOne(data));
}

/** `failed`: the reason of a refusal if the server gives none. */
async function ask<Reply>(delivery: Delivery, failed: string, request: () => Promise<Reply>): Promise<Reply> {
  // Somebody else may have signed in since the last request.
  if (!isOwn(delivery) || !getIsOnlineCached()) throw new Error('Not now');
  try {
    return await request();
  } catch (error) {
    // A user may lack the right today, while an earlier try has brought the goods in.
    if (!isContentRefusal(error)) throw error;
    throw new Refusal(getServerMessage(error) || failed);
  }
}
