import { readCartLines } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { fieldsLike } from '@/platform/deviceStorage';
import { storedList } from '@/platform/storedList';
import { currentAccountStamp, isSameRestaurant, type RestaurantStamp } from '@/server/session/accountStamp';
import { useAuthStore } from '@/server/session/authStore';
import { isRecord, listOf, membersOf, readText } from '@/utils/serverValues';
import { tableNumberOf } from '../cachedTables';
import { isAcceptanceWaiting } from './dineInAcceptances';
import { areGuestsThere, EMPTY_ROW, withoutForgottenLines, writesOf } from './dineInRows';
import { useDineInStore } from './dineInStore';
import type { DineInState, DineInWrite, TableOrderRow, TableTicket } from './dineInTypes';

/*
 * What the device keeps of the tables when the app ends: the writes that the server doesn't have yet, with the rows that
 * they belong to; lines that were only typed; tickets that still have to be printed; guests' additions that were accepted
 * here; and what staff typed about guests, which the server never learns. It belongs to the restaurant, not to the user:
 * whoever signs in there next delivers it.
 */

interface StoredTables {
  restaurant: RestaurantStamp;
  writes: readonly DineInWrite[];
  rows: Record<string, TableOrderRow>;
  /** Earlier versions stored neither these nor the members below. */
  tickets?: readonly TableTicket[];
  typedInfo?: DineInState['typedInfo'];
  typedAtMs?: DineInState['typedAtMs'];
  acceptedAdditions?: DineInState['acceptedAdditions'];
  savedAtMs?: number;
  otherWrites?: readonly unknown[];
}

const isWrite = (write: unknown): write is DineInWrite => {
  if (!isRecord(write)) return false;
  const { key, tableId, orderId, kind, body } = write;
  const isKnown =
    kind === 'pay' || kind === 'free' || (kind === 'lines' && isRecord(body) && Array.isArray(body.items));
  return isKnown && [key, tableId, orderId].every((id) => readText(id) !== '');
};

const readRow = (row: unknown): TableOrderRow | null =>
  isRecord(row)
    ? {
        ...(row as object),
        ...EMPTY_ROW,
        // Earlier versions didn't keep it. A note that counts as typed would go on to the table's next guests.
        orderNotes: row.orderId ? readText(row.customerNotes) : '',
        ...fieldsLike(row, EMPTY_ROW),
        items: readCartLines(row.items),
        sentItems: readCartLines(row.sentItems),
      }
    : null;

/**
 * Another version of the app may have stored writes of a kind that this one doesn't know. They aren't sent, but kept for
 * that version.
 */
function readTables(entry: StoredTables): StoredTables {
  const writes = [...listOf(entry.otherWrites), ...listOf(entry.writes)];
  const rows = Object.entries(membersOf(entry.rows)).flatMap(([tableId, stored]) => {
    const row = readRow(stored);
    return row ? [[tableId, row]] : [];
  });
  return {
    ...entry,
    writes: writes.filter(isWrite),
    otherWrites: writes.filter((write) => !isWrite(write)),
    rows: Object.fromEntries(rows),
    tickets: listOf<TableTicket>(entry.tickets)
      .filter(isRecord)
      .map((ticket) => ({ ...ticket, lines: readCartLines(ticket.lines) }))
      .filter(({ lines }) => lines.length > 0),
    typedInfo: membersOf(entry.typedInfo) as StoredTables['typedInfo'],
    typedAtMs: membersOf(entry.typedAtMs) as StoredTables['typedAtMs'],
    acceptedAdditions: membersOf(entry.acceptedAdditions) as StoredTables['acceptedAdditions'],
  };
}

const stored = storedList<StoredTables>({
  key: 'tavolex-dine-in-unsynced-v1',
  isEntry: (entry) => isRecord(entry) && isRecord(entry.restaurant),
  read: (entries) => listOf<StoredTables>(entries).map(readTables),
});

/** What still has to be stored on the device, also for restaurants whose staff have signed out since. */
let unsaved: readonly StoredTables[] = [];

/** What was typed and not sent. Each change makes new objects, so comparing these tells whether anything was typed since. */
const typedIn = ({ tableOrders, typedInfo }: DineInState): unknown[] => [
  typedInfo,
  ...Object.values(tableOrders).flatMap(({ items }) => items),
];

/** What was typed when the device last stored it. */
let storedTyping = typedIn(useDineInStore.getState());

function isTypingStored(): boolean {
  const typed = typedIn(useDineInStore.getState());
  return typed.length === storedTyping.length && typed.every((one, index) => one === storedTyping[index]);
}

let owner: RestaurantStamp | null = null;
/** Reads the owner's entry into the store, once. */
let opening: Promise<void> | null = null;
let isOpen = false;

/**
 * Makes the store that of the signed-in restaurant: another restaurant's tables leave it at once. When the promise resolves,
 * what the device keeps for this restaurant is in it.
 */
export function openDineIn(): Promise<void> {
  const account = currentAccountStamp();
  if (account?.restaurantId && !isSameRestaurant(owner, account)) {
    if (owner) useDineInStore.getState().reset();
    owner = { restaurantId: account.restaurantId, apiBase: account.apiBase };
    opening = null;
    isOpen = false;
  }
  if (owner) opening ??= layIn(owner);
  return opening ?? Promise.resolve();
}

/** What is typed is stored after a pause of this length, not dish by dish. */
const PAUSE_MS = 500;
let pause: ReturnType<typeof setTimeout> | undefined;

/**
 * To be called once. From then on, when another restaurant signs in, the tables are exchanged before a screen can show the
 * former ones.
 */
export function followSignedInRestaurant(): void {
  // A device that fails to read its store is asked again with the next tap.
  const follow = () => void openDineIn().catch(() => undefined);
  useAuthStore.subscribe(({ user }, before) => {
    if (user !== before.user) follow();
  });
  useDineInStore.subscribe(({ tableOrders }, before) => {
    if (tableOrders === before.tableOrders) return;
    clearTimeout(pause);
    pause = setTimeout(() => void saveWhatIsLeft().catch(() => undefined), PAUSE_MS);
  });
  follow();
}

/** Notes whose tables these are. The result tells later whether they still are: somebody else may have signed in. */
export function noteRestaurant(): () => boolean {
  const restaurant = owner;
  return () => owner === restaurant;
}

/**
 * To be awaited before every change of the tables but typing: until then this device doesn't know what was sent and closed
 * at them. False when another restaurant has signed in meanwhile. If the device fails to read what it keeps, staff can work
 * all the same, and the next save tries again.
 */
export async function whenTablesAreRead(): Promise<boolean> {
  const opened = openDineIn();
  const isStillHere = noteRestaurant();
  await opened.catch(() => undefined);
  return isStillHere();
}

/** The restaurant whose tables the store holds; null until what the device keeps for it has been read. */
export const openRestaurant = (): RestaurantStamp | null => (isOpen ? owner : null);

async function layIn(restaurant: RestaurantStamp): Promise<void> {
  try {
    const entries = [...unsaved, ...(await stored.load())];
    const entry = entries.find((one) => isSameRestaurant(one.restaurant, restaurant));
    const acceptedAdditions = await withWaitingAcceptance(entry?.acceptedAdditions);
    if (owner !== restaurant) return;
    if (entry) useDineInStore.setState((state) => withStored(state, { ...entry, acceptedAdditions }));
    isOpen = true;
  } catch (error) {
    if (owner === restaurant) opening = null;
    throw error;
  }
}

/**
 * The additions whose acceptance still waits. What became of the others the server's order tells: if the app ended while it
 * sent one, the server may never have got it.
 */
async function withWaitingAcceptance(
  accepted: DineInState['acceptedAdditions'] = {},
): Promise<DineInState['acceptedAdditions']> {
  const entries = Object.entries(accepted);
  const areWaiting = await Promise.all(entries.map(([orderId]) => isAcceptanceWaiting(orderId)));
  return Object.fromEntries(entries.filter((_entry, place) => areWaiting[place]));
}

/**
 * Lines that were typed before the stored entry was read are added to the stored ones of their table. The typed names of
 * guests who have left are dropped, even if their orders ended elsewhere while the app was closed.
 */
function withStored(state: DineInState, entry: StoredTables): Partial<DineInState> {
  const { writes, rows, tickets = [], typedInfo, acceptedAdditions, savedAtMs = 0 } = entry;
  const nowMs = Date.now();
  const isSameDay = areGuestsThere(savedAtMs, nowMs);
  const tableOrders = { ...state.tableOrders };
  const typedAtMs: Record<string, number> = {};
  for (const [tableId, kept] of Object.entries(rows)) {
    typedAtMs[tableId] = Number(entry.typedAtMs?.[tableId]) || savedAtMs || nowMs;
    const row = withoutForgottenLines(kept, typedAtMs[tableId], nowMs);
    const known = tableOrders[tableId] ?? EMPTY_ROW;
    const isWaiting = writesOf(state, known.orderId).length > 0;
    tableOrders[tableId] = { ...(isWaiting ? known : row), items: [...row.items, ...known.items] };
  }
  return {
    tableOrders,
    writes: [...writes, ...state.writes],
    tickets: [...tickets, ...state.tickets],
    typedInfo: { ...(isSameDay && typedInfo), ...state.typedInfo },
    typedAtMs: { ...typedAtMs, ...state.typedAtMs },
    acceptedAdditions: { ...acceptedAdditions, ...state.acceptedAdditions },
  };
}

let storedWrites: readonly DineInWrite[] = [];

/** Whether the write will be there after a restart. */
export const isStored = ({ key }: DineInWrite): boolean => storedWrites.some((write) => write.key === key);

/**
 * Resolves when the device has stored what waits for the server at this moment. When it fails to, the next call stores it
 * too.
 */
export async function saveDineIn(): Promise<void> {
  // What is stored has to be read first, or empty tables would replace it. A loop, for another restaurant may sign in during
  // the wait.
  while (!isOpen) {
    await openDineIn();
    if (!owner) return;
  }
  const restaurant = owner!;
  const state = useDineInStore.getState();
  unsaved = [...without([restaurant], unsaved), { restaurant, ...unsynced(state) }];
  let saved = unsaved;
  await stored.update((entries) => {
    saved = unsaved;
    const others = without(
      saved.map(({ restaurant }) => restaurant),
      entries,
    );
    const waiting = saved.flatMap((entry) => {
      const known = entries.find(({ restaurant }) => isSameRestaurant(restaurant, entry.restaurant));
      const otherWrites = known?.otherWrites ?? [];
      const { writes, rows, tickets = [], typedInfo = {}, acceptedAdditions = {} } = entry;
      const parts = [writes, rows, tickets, typedInfo, acceptedAdditions, otherWrites];
      return parts.some((part) => Object.keys(part).length > 0) ? [{ ...entry, otherWrites }] : [];
    });
    return waiting.length > 0 || others.length < entries.length ? [...others, ...waiting] : entries;
  });
  unsaved = unsaved.filter((entry) => !saved.includes(entry));
  storedTyping = typedIn(state);
  storedWrites = state.writes;
}

/** Stores what the device has failed to store before, and what was typed. */
export const saveWhatIsLeft = async (): Promise<void> => {
  if (unsaved.length > 0 || !isOpen || !isTypingStored()) await saveDineIn();
};

/** Whether all that waits for the server will be there after a restart. */
export async function areTablesStored(): Promise<boolean> {
  await saveWhatIsLeft().catch(() => undefined);
  return useDineInStore.getState().writes.every(isStored);
}

const without = (restaurants: readonly RestaurantStamp[], entries: readonly StoredTables[]) =>
  entries.filter((entry) => !restaurants.some((one) => isSameRestaurant(one, entry.restaurant)));

function unsynced(state: DineInState): Omit<StoredTables, 'restaurant'> {
  const { tableOrders, typedInfo, typedAtMs, acceptedAdditions } = state;
  const writes = state.writes.map((write) => ({ ...write, tableNumber: tableNumberOf(write) || undefined }));
  const rows = Object.entries(tableOrders)
    .filter(([, { orderId, items }]) => items.length > 0 || writesOf(state, orderId).length > 0)
    .map(([tableId, row]) => [tableId, withSmallLines(row)]);
  const tickets = state.tickets.map((ticket) => ({ ...ticket, lines: ticket.lines.map(withSmallItem) }));
  const typed = { typedInfo, typedAtMs, acceptedAdditions };
  return { writes, rows: Object.fromEntries(rows), tickets, ...typed, savedAtMs: Date.now() };
}

const withSmallLines = (row: TableOrderRow): TableOrderRow => ({
  ...row,
  items: row.items.map(withSmallItem),
  sentItems: row.sentItems.map(withSmallItem),
});

/** A menu item can carry its picture, megabytes of text. */
function withSmallItem(line: CartLine): CartLine {
  const { _id, id, name, nameRoman, nameHi, price } = line.menuItem;
  return { ...line, menuItem: { _id, id, name, nameRoman, nameHi, price } };
}
