import { type Sandbox, startSandbox } from '@sandbox/index';
import { parseJson } from '@/utils/parseJson';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import { androidScript } from '../../scripts/androidBuild';
import { Phone } from './phone';
import type { Run, RunningApp } from './runningApp';

/* What a withdrawn version, a full device or a fault has left in the store keeps nobody from selling. */

jest.setTimeout(10 * 60_000);

let sandbox: Sandbox;
let phone: Phone;

beforeAll(async () => {
  sandbox = await startSandbox();
  phone = new Phone(await androidScript(), sandbox);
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
async function keepMore(app: RunningApp, tableId: string): Promise<void> {
  store(app, 'useCartStore').restoreItems!([line('Held later')]);
  (app.part('holdCart') as Run)();
  store(app, 'useDineInStore').selectTable!(tableId, '1');
  store(app, 'useDineInStore').addItemToTable!(line('Typed later').menuItem, 1);
  await app.pass(2_000);
  const kept = [...phone.storage.values()].join();
  for (const name of ['Held later', 'Typed later']) expect(kept.includes(name) || name).toBe(true);
}

const otherType = (value: unknown) => (typeof value === 'number' ? 'seven' : 7);

const withOtherTypes = (record: UnknownRecord): UnknownRecord =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      name === 'state' && isRecord(value) ? withOtherTypes(value) : otherType(value),
    ]),
  );

const ODD = ['odd', 7, null, {}, { id: 'odd', kind: 'odd' }];

/** Also of the lines of a held order, and of whatever else lies in an entry. */
const withOddEntries = (value: unknown): unknown => {
  if (Array.isArray(value)) return [...ODD, ...value.map(withOddEntries)];
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, withOddEntries(member)]));
};

/** Null where there is nothing of the kind to damage. */
const DAMAGES: Record<string, (text: string, stored: unknown) => string | null> = {
  'half of it': (text) => text.slice(0, text.length / 2),
  'members of another type': (_, stored) => (isRecord(stored) ? JSON.stringify(withOtherTypes(stored)) : '7'),
  'odd entries before good ones'(text, stored) {
    const left = JSON.stringify(withOddEntries(stored));
    return left === text ? null : left;
  },
};

test('the app starts, sells and sends what waits, whichever entry of its store is damaged', async () => {
  const { world } = sandbox;
  const dish = world.dishes.everything()[0]!;
  const table = world.tables.everything()[0]!;
  let app = phone.start();
  app.open();
  await app.signIn('owner');
  await shown(app, ADD);
  const known = new Set(world.orders.everything());
  const made = () => world.orders.everything().filter((order) => !known.has(order));

  // A sale, a dish that is sold out and a table's order wait for the server, its ticket for a printer. One guest's dish is
  // held, the next one's in the cart.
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
  const stored = [...phone.storage];
  const storedAs = (start: string) => stored.find(([key]) => key.startsWith(start))![0];
  const [sale, mutations, tables] = [
    storedAs('@tavolex/offline_orders/'),
    storedAs('@tavolex/offline_mutations'),
    storedAs('tavolex-dine-in'),
  ];

  const failures: string[] = [];
  for (const [key, text] of stored) {
    for (const [damage, damaged] of Object.entries(DAMAGES)) {
      const left = damaged(text, parseJson(text));
      if (left === null) continue;
      phone.storage.clear();
      for (const [name, value] of stored) phone.storage.set(name, name === key ? left : value);
      for (const order of made()) world.orders.remove(order);
      world.repeats.clear();
      dish.isAvailable = true;
      app = phone.start();
      app.open();
      try {
        await sell(app);
        await app.until(() => {
          const atTable = made().filter((order) => order.table).length;
          // With the damaged entry its own content may be gone.
          expect(made().length - atTable).toBeGreaterThanOrEqual(key === sale ? 1 : 2);
          if (key !== tables) expect(atTable).toBe(1);
          if (key !== mutations) expect(dish.isAvailable).toBe(false);
        }, 30_000);
        await keepMore(app, table._id);
      } catch (error) {
        failures.push(`${key}, ${damage}: ${(error as Error).message}`);
      }
      phone.end();
    }
  }
  expect(failures).toEqual([]);
});
