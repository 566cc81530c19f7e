import { type Sandbox, startSandbox } from '@sandbox/index';
import type { Dish } from '@sandbox/menu/types';
import type { Order } from '@sandbox/orders/types';
import type { Table } from '@sandbox/tables/types';
import { parseJson } from '@/utils/parseJson';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import { androidScript } from '../../scripts/androidBuild';
import { Phone } from './phone';
import type { Run, RunningApp } from './runningApp';

/* What a withdrawn version, a full device or a fault has left in the store keeps nobody from selling. */

jest.setTimeout(10 * 60_000);

let script: string;
let sandbox: Sandbox;
let phone: Phone;
let dish: Dish;
let table: Table;
let isOurs: (order: Order) => boolean;
/** What the phone keeps when its app ends after an evening without the server. */
let stored: [key: string, text: string][];

beforeAll(async () => {
  script = await androidScript();
  sandbox = await startSandbox();
  phone = new Phone(script, sandbox);
  await playEvening();
});
afterAll(async () => {
  phone.end();
  await sandbox.close();
});

const ADD = /^Add (?!item)/;
const shown = (app: RunningApp, text: RegExp) =>
  app.until(() => {
    const found = app.screen.texts().find((one) => text.test(one));
    if (!found) throw new Error(`${text} isn't among: ${app.screen.texts().join(' | ')}`);
    return found;
  });

/** Sells a dish, with whatever lies in the cart already. */
async function sell(app: RunningApp): Promise<void> {
  await app.tap(await shown(app, ADD));
  await app.tap('Review order and bill');
  await app.tap('Cash');
  await app.tap(await shown(app, /^Collect ₹/));
}

const store = (app: RunningApp, name: string) =>
  (app.part(name) as { getState(): Record<string, Run> }).getState();

const line = (name: string) => ({ menuItem: { _id: 'later', name, price: 20 }, quantity: 1, notes: '' });

/** What staff do from now on is kept too: an order is held, another one typed at a table. */
async function keepMore(app: RunningApp): Promise<void> {
  store(app, 'useCartStore').restoreItems!([line('Held later')]);
  (app.part('holdCart') as Run)();
  store(app, 'useDineInStore').selectTable!(table._id, '1');
  store(app, 'useDineInStore').addItemToTable!(line('Typed later').menuItem, 1);
  await app.pass(2_000);
  const kept = [...phone.storage.values()].join();
  for (const name of ['Held later', 'Typed later']) expect(kept.includes(name) || name).toBe(true);
}

const otherType = (value: unknown) => (typeof value === 'number' ? 'seven' : 7);

/** Changes an entry part by part, the innermost ones first. */
const changeInside = (value: unknown, change: (part: unknown) => unknown): unknown => {
  if (Array.isArray(value)) return change(value.map((entry) => changeInside(entry, change)));
  if (!isRecord(value)) return change(value);
  const members = Object.entries(value).map(([name, member]) => [name, changeInside(member, change)]);
  return Object.fromEntries(members);
};

const withOtherTypes = (record: UnknownRecord): UnknownRecord =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      name === 'state' && isRecord(value) ? withOtherTypes(value) : otherType(value),
    ]),
  );

const ODD = ['odd', 7, null, {}, { id: 'odd', kind: 'odd' }];

/** Null where there is nothing of the kind to damage. */
const DAMAGES: Record<string, (text: string, stored: unknown) => string | null> = {
  'half of it': (text) => text.slice(0, text.length / 2),
  'members of another type': (_, stored) => (isRecord(stored) ? JSON.stringify(withOtherTypes(stored)) : '7'),
  'odd entries before good ones'(text, stored) {
    const left = changeInside(stored, (part) => (Array.isArray(part) ? [...ODD, ...part] : part));
    return JSON.stringify(left) === text ? null : JSON.stringify(left);
  },
  'texts and numbers of another type, deep inside': (_, stored) =>
    JSON.stringify(changeInside(stored, (part) => (Array.isArray(part) ? part : otherType(part)))),
};

/**
 * A sale, a dish that is sold out and a table's order wait for the server, its ticket for a printer. One guest's dish is held,
 * the next one's in the cart.
 */
async function playEvening(): Promise<void> {
  const { world } = sandbox;
  [dish] = world.dishes.everything() as [Dish];
  [table] = world.tables.everything() as [Table];
  const app = phone.start();
  app.open();
  await app.signIn('owner');
  await shown(app, ADD);
  const known = new Set(world.orders.everything());
  isOurs = (order) => !known.has(order);
  world.setOffline(true);
  const { updateMenuItem } = app.part('menuAPI') as Record<string, Run>;
  (updateMenuItem!(dish._id, { isAvailable: false }, 'sold out') as Promise<unknown>).catch(() => undefined);
  await sell(app);
  store(app, 'useDineInStore').selectTable!(table._id, '1');
  store(app, 'useDineInStore').addItemToTable!({ _id: dish._id, name: dish.name, price: dish.price }, 2);
  void (app.part('sendLines') as Run)(table._id, () => new Promise(() => undefined), '1');
  await app.pass(20_000);
  await app.tap(await shown(app, ADD));
  (app.part('holdCart') as Run)();
  await app.tap(await shown(app, ADD));
  await app.pass(5_000);
  phone.end();
  world.setOffline(false);
  stored = [...phone.storage];
}

const ofOurs = () => sandbox.world.orders.everything().filter(isOurs);

/** Starts the app as it was left, on a phone that keeps these texts. */
function startWith(on: Phone, texts: typeof stored): RunningApp {
  on.storage.clear();
  for (const [key, text] of texts) on.storage.set(key, text);
  for (const order of ofOurs()) sandbox.world.orders.remove(order);
  sandbox.world.repeats.clear();
  dish.isAvailable = true;
  const app = on.start();
  app.open();
  return app;
}

test('the app starts, sells and sends what waits, whichever entry of its store is damaged', async () => {
  const storedAs = (start: string) => stored.find(([key]) => key.startsWith(start))![0];
  const [sale, mutations, tables] = [
    storedAs('@tavolex/offline_orders/'),
    storedAs('@tavolex/offline_mutations'),
    storedAs('tavolex-dine-in'),
  ];
  const failures: string[] = [];
  // Of the records that are kept one by one, one of each kind is enough.
  const kinds = new Map(stored.map((entry) => [entry[0].replace(/[\da-f]{24}$/, 'id'), entry]));
  for (const [key, text] of kinds.values()) {
    for (const [damage, damaged] of Object.entries(DAMAGES)) {
      const left = damaged(text, parseJson(text));
      if (left === null) continue;
      const app = startWith(
        phone,
        stored.map(([name, value]) => [name, name === key ? left : value]),
      );
      try {
        await sell(app);
        await app.until(() => {
          const atTable = ofOurs().filter((order) => order.table).length;
          // With the damaged entry its own content may be gone.
          expect(ofOurs().length - atTable).toBeGreaterThanOrEqual(key === sale ? 1 : 2);
          if (key !== tables) expect(atTable).toBe(1);
          if (key !== mutations) expect(dish.isAvailable).toBe(false);
        }, 30_000);
        await keepMore(app);
      } catch (error) {
        failures.push(`${key}, ${damage}: ${(error as Error).message}`);
      }
      phone.end();
    }
  }
  expect(failures).toEqual([]);
});

test('an update that knows the server by another address sends what waits, and keeps what is held', async () => {
  const url = sandbox.url.replace('127.0.0.1', 'localhost');
  const updated = new Phone(script, { ...sandbox, url });
  for (const [key, text] of phone.secureStore) updated.secureStore.set(key, text);
  const app = startWith(updated, stored);
  // Nobody sends a session's keys to an address that they aren't from.
  await app.signIn('owner');
  await shown(app, ADD);
  await app.until(() => {
    const atTable = ofOurs().filter((order) => order.table);
    expect([ofOurs().length, atTable.length]).toEqual([2, 1]);
    expect(dish.isAvailable).toBe(false);
  }, 30_000);
  expect(store(app, 'useHoldOrderStore').getActiveHolds!()).toHaveLength(1);
  expect(store(app, 'useCartStore').getItemCount!()).toBe(1);
  updated.end();
});
