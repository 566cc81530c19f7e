/*
 * Measures how four devices keep up with orders that change elsewhere. A second sign-in changes
 * orders on the server while guests order, and each device's cached list is compared with the
 * server's as sorted text. The first device, the only slow one, also tells how much script the
 * events cost. The bursts come in three forms: counted for script, timed until all lists are
 * right, and made during an outage that the devices have to catch up with.
 */
import type { Page } from 'playwright-core';
import type { App } from '../harness/app';
import { signInElsewhere } from '../harness/people';
import type { Sandbox } from '../harness/sandbox';
import { type Bench, findCache, type Measure, slowDown, watch } from './measure';

const CHANGES = 80;
const NEW_ORDERS = 10;
const TEN_MINUTES_MS = 600_000;

interface Row {
  _id: string;
  status: string;
  totalAmount: number;
}
type Category = { data: Row[] };
type Tab = { allOrders: Row[] };

/**
 * Sorts the given array itself, so callers pass one that they have just made.
 */
const sorted = (lines: string[]): string => lines.sort().join('\n');
const summary = (rows: readonly Row[]): string =>
  sorted(rows.map(({ _id, status, totalAmount }) => `${_id} ${status} ${totalAmount}`));

/** This is asked again and again, so the answer is one text: that costs the slow device least. */
const ordersOf = async (page: Page): Promise<string> => {
  const lines = await page.evaluate(() => {
    const { appCache } = globalThis as unknown as {
      appCache: { getQueryData(key: unknown): Tab | undefined };
    };
    // The key has to be exactly the one the app uses for its list of 24 hours. Without such an
    // entry the answer is an empty text, which looks like a list without orders.
    const orders = appCache.getQueryData(['orders', 'tab', 24])?.allOrders ?? [];
    // Has to be the same format as in summary, since the two texts are compared as they are.
    return orders.map(({ _id, status, totalAmount }) => `${_id} ${status} ${totalAmount}`).join('\n');
  });
  return sorted(lines.split('\n'));
};

/** Somebody at another device, who sees and changes the server's orders. */
async function manageElsewhere(sandbox: Sandbox) {
  const send = await signInElsewhere(sandbox, 'subadmin');
  return {
    async orders(): Promise<Row[]> {
      const { categories } = await send<{ categories: Record<string, Category> }>(
        'GET',
        '/orders/list/tab?hoursAgo=24&scope=all&view=kitchen&limit=200',
      );
      const rows = Object.values(categories).flatMap(({ data }) => data);
      // An order that stands in several categories is counted once.
      return [...new Map(rows.map((row) => [row._id, row])).values()];
    },
    setStatus: (id: string, status: string) => send('PUT', `/orders/${id}/status`, { status }),
  };
}
type Elsewhere = Awaited<ReturnType<typeof manageElsewhere>>;

/** Guests order while the kitchen is at work. */
async function burst(sandbox: Sandbox, elsewhere: Elsewhere): Promise<void> {
  const open = (await elsewhere.orders()).filter(
    ({ status }) => status === 'confirmed' || status === 'preparing',
  );
  // Moves up to 80 orders one step on: confirmed to preparing, preparing to ready. All requests go
  // out together with the guests' orders.
  const changes = open
    .slice(0, CHANGES)
    .map(({ _id, status }) => elsewhere.setStatus(_id, status === 'confirmed' ? 'preparing' : 'ready'));
  const guests = Array.from({ length: NEW_ORDERS }, (_, number) =>
    sandbox.control('POST', 'guest/order', {
      via: 'store',
      customerName: `Guest ${number}`,
      items: [{ name: 'Masala Dosa', quantity: 1 }],
    }),
  );
  await Promise.all([...changes, ...guests]);
}

/** Milliseconds until each device shows what the server has. The server takes its time to tell, too. */
async function timeUntilRight(apps: readonly App[], elsewhere: Elsewhere): Promise<number[]> {
  const begin = performance.now();
  // Asked once and shared by all devices. Nothing may change the orders while this runs, or the
  // lists would be compared with old books.
  const books = elsewhere.orders().then(summary);
  return Promise.all(
    apps.map(async ({ page }) => {
      for (;;) {
        // Taken before the list is read, so the reading that finds it right isn't counted.
        const passedMs = performance.now() - begin;
        const shown = await ordersOf(page);
        if (shown === (await books)) return passedMs;
        // Gives up after 20 seconds. Infinity sorts last and misses any goal, but lets the other
        // devices finish.
        if (passedMs > 20_000) return Number.POSITIVE_INFINITY;
        await page.waitForTimeout(100);
      }
    }),
  );
}

/** Milliseconds of script for each order that a guest makes while somebody looks at the list. */
async function orderIntoOpenList(app: App, sandbox: Sandbox): Promise<number[]> {
  await app.tap('Orders');
  await app.page.waitForTimeout(3000);
  const costs: number[] = [];
  for (let round = 0; round < NEW_ORDERS; round += 1) {
    const costOf = await watch(app);
    await sandbox.control('POST', 'guest/order', {
      via: 'store',
      customerName: `Visitor ${round}`,
      items: [{ name: 'Masala Dosa', quantity: 1 }],
    });
    await app.page.waitForTimeout(1500);
    const { events, each } = await costOf();
    // Three events of 4 ms each, for example, make 12 ms for this order.
    costs.push(events * each);
  }
  await app.tap('Billing');
  return costs;
}

export const bench: Bench = async ({ sandbox, openApp }) => {
  await sandbox.control('POST', 'reset', { openOrders: 200 });
  const apps = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet' }),
    openApp({ as: 'owner', size: 'phone' }),
    openApp({ as: 'waiter', size: 'phone' }),
    openApp({ as: 'admin', size: 'tablet' }),
  ]);
  const elsewhere = await manageElsewhere(sandbox);
  await Promise.all(apps.map(({ page }) => findCache(page)));
  // Only one device is slowed down: four would need more processors than the computer has.
  await slowDown(apps[0]!.page);
  // Only waits here until all devices have the server's list; the times aren't used.
  await timeUntilRight(apps, elsewhere);
  await apps[0]!.page.waitForTimeout(5000);

  const intoList = await orderIntoOpenList(apps[0]!, sandbox);

  const costOf = await watch(apps[0]!);
  await burst(sandbox, elsewhere);
  await apps[0]!.page.waitForTimeout(5000);
  const { events, each } = await costOf();

  // A burst of its own, because the repeated questions of timeUntilRight run script in the page
  // and would add to the cost counted before.
  await burst(sandbox, elsewhere);
  const afterBurst = await timeUntilRight(apps, elsewhere);

  await Promise.all(apps.map((app) => app.offline(true)));
  await burst(sandbox, elsewhere);
  // The ten minutes pass in the sandbox while the bench itself waits only five seconds.
  await sandbox.passTime(TEN_MINUTES_MS);
  await apps[0]!.page.waitForTimeout(5000);
  await Promise.all(apps.map((app) => app.offline(false)));
  const afterOutage = await timeUntilRight(apps, elsewhere);
  await Promise.all(apps.map((app) => app.close()));

  const measures: Measure[] = [
    { what: 'script for a new order with the Orders tab open', values: intoList },
    { what: 'events of a burst', values: [events], unit: '' },
    { what: 'burst to the server’s books on each device', values: afterBurst, goal: 1000 },
    { what: 'script for one event of the burst', values: [each], goal: 10 },
    { what: 'the same books after ten minutes without network', values: afterOutage, goal: 1000 },
  ];
  return measures;
};
