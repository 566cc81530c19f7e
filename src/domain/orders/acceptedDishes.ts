import { isAcceptanceWaiting } from '@/domain/tables/dineIn/dineInAcceptances';
import { acceptAdditions, refuseAdditions } from '@/domain/tables/dineIn/dineInRows';
import { saveDineIn, whenTablesAreRead } from '@/domain/tables/dineIn/dineInStorage';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { countedDishes } from '@/domain/tables/guestAdditions';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { events } from '@/platform/events';
import { storedList } from '@/platform/storedList';
import { OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { type AccountStamp, currentAccountStamp, isSameRestaurant } from '@/server/session/accountStamp';
import { entityId } from '@/utils/ids';
import { msSince } from '@/utils/msSince';
import { isRecord, textOf } from '@/utils/serverValues';
import { orderAPI } from './api';
import { readOrder } from './replies';
import { tableIdFromOrderRow } from './rules/channels';
import { statusOf } from './rules/fields';
import type { PosOrder, PosOrderItem } from './types';

/*
 * Guests add dishes to their order, and staff accept them. If another till has taken the payment a moment before, the server
 * has refused the added dishes with it: the acceptance succeeds all the same, but nobody cooks or bills them. Staff have to
 * hear of that.
 */

const addedLines = ({ items = [] }: PosOrder): PosOrderItem[] =>
  items.filter((line) => line.awaitingGuestQrAddonAccept && textOf(line._id) !== '');

/** What of the accepted dishes the order doesn't hold now; '' for nothing. */
export function lostDishes(accepted: PosOrder, now: PosOrder): string {
  const held = new Set(now.items?.map(({ _id }) => textOf(_id)));
  return countedDishes(addedLines(accepted).filter(({ _id }) => !held.has(textOf(_id))));
}

export function describeLostDishes(order: PosOrder, dishes: string): string {
  const { table, orderNumber } = order;
  const number = isRecord(table) ? textOf(table.tableNumber) : '';
  const t = currentTexts();
  const place = number ? formatMsg(t.tablePaymentPlace, { table: number }) : `#${textOf(orderNumber)}:`;
  return `${place} ${formatMsg(t.tableAdditionLost, { dishes })}`;
}

/**
 * The order as it is after its acceptance. All acceptances of an order are sent under one key: for a second addition the
 * server may repeat its answer to the first, though the order was paid meanwhile and the addition refused. Then the order is
 * read anew.
 */
export async function confirmAcceptance(order: PosOrder, reply: PosOrder): Promise<PosOrder> {
  const isOld = !!order.updatedAt && !!reply.updatedAt && reply.updatedAt < order.updatedAt;
  return (isOld && (await fetchNow(order))) || reply;
}

const fetchNow = (order: PosOrder): Promise<PosOrder | null> =>
  orderAPI.getOrder(entityId(order), { __goesAtOnce: true }).then(
    ({ data }) => readOrder(data),
    () => null,
  );

/** After an acceptance that the server has taken. */
export async function tellLostDishes(order: PosOrder, reply: PosOrder | null): Promise<void> {
  const dishes = reply && lostDishes(order, await confirmAcceptance(order, reply));
  if (dishes) tell(order, dishes);
}

const tell = (order: PosOrder, dishes: string) =>
  void dialogs.alert(currentTexts().tableAlertAcceptFailTitle, describeLostDishes(order, dishes));

/**
 * Staff have accepted what the guest adds to the order: it is on its table's bill, whenever the server hears of that. The device
 * keeps it only together with an acceptance that waits.
 */
export const billAdditions = (order: PosOrder): Promise<void> => changeBill(order, acceptAdditions);

/** The server has refused that: they are on the bill no longer. */
export async function unbillAdditions(order: PosOrder): Promise<void> {
  const before = useDineInStore.getState();
  await changeBill(order, refuseAdditions);
  // Of many orders that are refused together, most add nothing to a bill.
  if (useDineInStore.getState() !== before) await saveDineIn().catch(() => undefined);
}

async function changeBill(order: PosOrder, change: typeof acceptAdditions): Promise<void> {
  const tableId = tableIdFromOrderRow(order);
  if (!tableId || !(await whenTablesAreRead())) return;
  useDineInStore.setState((state) => change(state, tableId, order, Date.now()));
}

// ------------------------------------------------------------------- acceptances whose reply doesn't bring the order, or not yet

/** What is known of the order: its number and table, and the lines that were accepted. */
type Kept = Pick<PosOrder, '_id' | 'orderNumber' | 'table' | 'items'> & {
  account: AccountStamp | null;
  keptAtMs: number;
};

const LONGEST_MS = 48 * 3_600_000;

const stored = storedList<Kept>({ key: 'tavolex-accepted-additions-v1', ignoresBrokenText: true });

/**
 * For an acceptance whose reply doesn't bring the order, because it waits for the network or was sent together with others:
 * keeps what was accepted, until `followAcceptances` can compare it with the order. The table's bill has it since
 * `billAdditions`.
 */
export async function keepAcceptance(order: PosOrder): Promise<void> {
  const items = addedLines(order).map(({ _id, snapshotName, menuItem, quantity, price }) => ({
    _id,
    snapshotName: snapshotName || (isRecord(menuItem) ? menuItem.name : undefined),
    quantity,
    price,
    awaitingGuestQrAddonAccept: true,
  }));
  if (items.length === 0) return;
  await saveDineIn().catch(() => undefined);
  const { orderNumber, table } = order;
  const _id = entityId(order);
  const kept = { _id, orderNumber, table, items, account: currentAccountStamp(), keptAtMs: Date.now() };
  await stored.update((list) => [...list.filter((one) => one._id !== _id), kept]).catch(() => undefined);
}

async function forget(kept: Kept): Promise<boolean> {
  let isKnown = false;
  await stored.update((list) => {
    isKnown = list.includes(kept);
    return isKnown ? list.filter((one) => one !== kept) : list;
  });
  return isKnown;
}

/** Looks what has become of accepted dishes, and tells staff of those that are lost. */
export async function followAcceptances(): Promise<void> {
  const present = currentAccountStamp();
  const all = await stored.load().catch((): Kept[] => []);
  const kept = all.filter(({ account }) => isSameRestaurant(account, present));
  for (const one of kept) {
    const isWaiting = await isAcceptanceWaiting(entityId(one));
    const order = await fetchNow(one);
    const isSettled = order && !order.items?.some((line) => line.awaitingGuestQrAddonAccept);
    if (order && !isSettled && !isWaiting) await unbillAdditions(order);
    if (!isSettled && msSince(one.keptAtMs) < LONGEST_MS) continue;
    if (!(await forget(one)) || !order) continue;
    const dishes = lostDishes(one, order);
    // For a cancelled order the server refuses the acceptance, and staff hear of it then.
    if (dishes && statusOf(order) !== 'cancelled') tell(one, dishes);
  }
}

export const installAcceptances = () =>
  events.on(OFFLINE_MUTATION_QUEUE_CHANGED, () => void followAcceptances().catch(() => undefined));
