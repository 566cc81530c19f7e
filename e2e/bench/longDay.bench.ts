/*
 * Checks whether the app gets dearer in the course of a large restaurant's day. It fills the
 * sandbox with orders, tables and dishes, then measures the same part of the day twice, with
 * hundreds of sales from another sign-in in between. The evening is judged by the morning's
 * figures wherever a measure has no goal of its own. Traffic is counted at two devices, script
 * only at the slowed till. Between these come checks that no unpaid order, table or dish is
 * missing, at last after a restart without network.
 */
import { mainRestaurantId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import type { Page } from 'playwright-core';
import type { App } from '../harness/app';
import { addDish, addToTable, inSheet, reviewOrder, sendToKitchen } from '../harness/cashier';
import { signInElsewhere } from '../harness/people';
import type { Sandbox } from '../harness/sandbox';
import { type Bench, findCache, type Measure, slowDown, watch } from './measure';

const ORDERS = 2_000;
const TABLES = 300;
const DISHES = 5_000;
const SAMPLE_DISHES = 73;

const HOUR_MS = 3_600_000;
const IDLE_MS = 120_000;
/** Within this time the app has read the lists again, to confirm what events have told. */
const CONFIRMED_MS = 65_000;

const EVENTS = 25;
const SALES = 8;
const DISHES_AT_TABLE = 4;
/** The most that one event may cost. Every device hears of all events all day, and some pay for a mobile line. */
const MOST_KB = 20;
const IDLE_HOUR_KB = 6_000;
/** A few milliseconds or one request more can be chance. */
const NO_DEARER = 1.5;
/** More sales than a list holds. */
const SALES_ELSEWHERE = 250;

const ordersOf = (sandbox: Sandbox) =>
  sandbox.control<Order[]>('GET', `data/orders?restaurantId=${mainRestaurantId}`);

/** Leaves the sample's unpaid orders, among twelve hours of paid ones. */
async function fillDay(sandbox: Sandbox): Promise<void> {
  await sandbox.control('POST', 'reset', { extraDishes: DISHES - SAMPLE_DISHES, openOrders: 200 });
  const orders = await ordersOf(sandbox);
  const open = orders.filter(({ status }) => status === 'confirmed');
  const paid = orders.filter(({ status }) => status === 'completed');
  // With 200 open orders every tenth place gets one: place 30 takes open[3], place 31 a paid
  // order. Rounding down leaves room for all open ones, and places beyond the last of them fall
  // back to paid orders.
  const every = Math.floor(ORDERS / open.length);
  const day = Array.from({ length: ORDERS }, (_, place) => {
    const order = (place % every === 0 && open[place / every]) || paid[place % paid.length]!;
    // Place 0 is now and each further place 21.6 seconds earlier, so the last lies just under
    // twelve hours back.
    const createdAt = new Date(Date.now() - (place * 12 * HOUR_MS) / ORDERS).toISOString();
    // The paid orders are used repeatedly, so each place needs its own id. Eight fixed characters
    // and sixteen of the place make 24; place 30 ends in "1e".
    const _id = `5a07ffff${place.toString(16).padStart(16, '0')}`;
    return { ...order, _id, createdAt, updatedAt: createdAt };
  });
  await sandbox.control('PUT', 'data/orders', day);
  const { length } = await sandbox.control<unknown[]>('GET', `data/tables?restaurantId=${mainRestaurantId}`);
  // Adds only what is lacking: with 20 tables there, L20 to L299.
  for (let place = length; place < TABLES; place += 1) {
    await sandbox.control('POST', 'data/tables', { tableNumber: `L${place}`, name: `Table L${place}` });
  }
}

type Cached = 'orders' | 'tables' | 'menu';

/** The ids of all records that the app has under a subject. */
async function idsOf(page: Page, subject: Cached): Promise<Set<string>> {
  // The function runs in the page and can't see this file's variables, so the subject is passed to
  // it.
  const ids = await page.evaluate((name) => {
    type Row = { _id: string };
    type Data = Row[] | { allOrders?: Row[]; pages?: { items: Row[] }[] } | undefined;
    const { appCache } = globalThis as unknown as {
      appCache: { getQueriesData(filter: object): [unknown, Data][] };
    };
    // Finds every cached query whose key begins with the subject. Their data comes in three forms:
    // a plain list, an object with allOrders, or pages of items; anything else counts as empty.
    return appCache.getQueriesData({ queryKey: [name] }).flatMap(([, data]) => {
      const rows = Array.isArray(data)
        ? data
        : (data?.allOrders ?? data?.pages?.flatMap(({ items }) => items) ?? []);
      return rows.map(({ _id }) => _id);
    });
  }, subject);
  // A record in several lists counts once, so the size can be compared with the number expected.
  return new Set(ids);
}

async function missingUnpaid(page: Page, sandbox: Sandbox): Promise<number> {
  const isUnpaid = ({ paymentStatus, status }: Order) => paymentStatus !== 'paid' && status !== 'cancelled';
  const unpaid = (await ordersOf(sandbox)).filter(isUnpaid);
  const known = await idsOf(page, 'orders');
  return unpaid.filter(({ _id }) => !known.has(_id)).length;
}

/** Counts what the app asks of the server, and the bytes that come, those of events included. */
async function countTraffic({ page }: App) {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Network.enable');
  const asked = new Set<string>();
  let bytes = 0;
  devTools.on('Network.requestWillBeSent', ({ requestId, request }) => {
    // Remembers the id, because the later messages about data carry no address.
    if (request.url.includes('/api/')) asked.add(requestId);
  });
  devTools.on('Network.dataReceived', ({ requestId, dataLength }) => {
    // This is the length after unpacking, so compressed answers count in full.
    if (asked.has(requestId)) bytes += dataLength;
  });
  devTools.on('Network.webSocketFrameReceived', ({ response }) => {
    bytes += response.payloadData.length;
  });
  // The function given back ends the count and can be called only once.
  return async () => {
    await devTools.detach();
    return { requests: asked.size, kilobytes: bytes / 1000 };
  };
}

/** What a piece of the day costs at each device. */
async function trafficOf(
  apps: Readonly<Record<string, App>>,
  what: string,
  { share, act, goal = MOST_KB }: { share: number; act(): Promise<unknown>; goal?: number },
): Promise<Measure[]> {
  // Counting has begun at all devices before the act starts, so no early request is missed.
  const counts = await Promise.all(
    Object.entries(apps).map(async ([device, app]) => ({ device, end: await countTraffic(app) })),
  );
  await act();
  const measures = await Promise.all(
    counts.map(async ({ device, end }) => {
      const { requests, kilobytes } = await end();
      // Scales the total to one unit: 50 requests during 25 events are 2 for each event. Requests
      // get no goal here.
      return [
        { what: `${what}, ${device}: requests`, values: [requests * share], unit: '' },
        { what: `${what}, ${device}: bytes`, values: [kilobytes * share], goal, unit: 'kB' },
      ];
    }),
  );
  return measures.flat();
}

/** Looks for the button only: a tab that was open before keeps its title in the page. */
const openTab = ({ page }: App, name: 'Billing' | 'Orders') =>
  page.getByRole('button', { name, exact: true }).click();

async function sell(app: App): Promise<void> {
  await addDish(app, 'Malai Kulfi');
  await reviewOrder(app);
  await app.page.getByText(/^Collect ₹/).click();
  // The sale is over only when the till is back at the dishes, ready for the next one.
  await app.see('Search items or SKU…');
  await app.page.waitForTimeout(1_000);
}

/** A large restaurant's day, shortened to eight minutes: what comes late in it has to cost what it did at first. */
export const bench: Bench = async ({ sandbox, openApp }) => {
  // Comes before the apps open, so that they start with the full day.
  await fillDay(sandbox);
  const till = await openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100, kitchen: 9101 } });
  const other = await openApp({ as: 'owner', size: 'phone' });
  const devices = { till, 'other device': other };
  const send = await signInElsewhere(sandbox, 'subadmin');
  await Promise.all([findCache(till.page), findCache(other.page)]);
  await slowDown(till.page);
  // Wait until the older pages have been read in the background.
  await till.page.waitForTimeout(45_000);
  const measures: Measure[] = [
    { what: 'start: unpaid orders missing', values: [await missingUnpaid(till.page, sandbox)], goal: 0 },
    { what: 'tables missing', values: [TABLES - (await idsOf(till.page, 'tables')).size], goal: 0 },
    { what: 'dishes missing', values: [DISHES - (await idsOf(till.page, 'menu')).size], goal: 0 },
  ].map((measure) => ({ ...measure, unit: '' }));

  measures.push(
    ...(await trafficOf(devices, 'an idle hour', {
      share: HOUR_MS / IDLE_MS,
      goal: IDLE_HOUR_KB,
      act: () => till.page.waitForTimeout(IDLE_MS),
    })),
  );

  // One supply for both parts of the day, used up from the front. Since the traffic is divided by
  // 25 events, it has to hold at least 50 orders.
  const waiting = (await ordersOf(sandbox)).filter(
    ({ status, orderType }) => status === 'confirmed' && orderType === 'dine-in',
  );
  const partOfDay = async (): Promise<Measure[]> => {
    const costs: number[] = [];
    const change = async () => {
      // Takes the orders out, so that the evening changes others than the morning did.
      for (const { _id } of waiting.splice(0, EVENTS)) {
        const costOf = await watch(till);
        await send('PUT', `/orders/${_id}/status`, { status: 'preparing' });
        await till.page.waitForTimeout(1_200);
        const { events, each } = await costOf();
        costs.push(events * each);
      }
    };
    await openTab(till, 'Orders');
    await till.page.waitForTimeout(3_000);
    const ofEvents = await trafficOf(devices, 'an event at a table', { share: 1 / EVENTS, act: change });
    await openTab(till, 'Billing');
    const sellAndWait = async () => {
      // Starts together with the sales, not after them, so the count covers at least 65 seconds
      // and takes in the lists that are read again.
      const confirmed = till.page.waitForTimeout(CONFIRMED_MS);
      for (let sale = 0; sale < SALES; sale += 1) await sell(till);
      await confirmed;
    };
    const ofSales = await trafficOf(devices, 'a sale', { share: 1 / SALES, act: sellAndWait });
    // The evening is matched with the morning by place, so the order and number of these measures
    // must be the same in both calls.
    return [...ofEvents, { what: 'script for an event', values: costs }, ...ofSales];
  };

  const morning = await partOfDay();
  measures.push(...morning.map((measure) => ({ ...measure, what: `morning: ${measure.what}` })));
  const { _id: menuItem } = (
    await sandbox.control<{ _id: string }[]>('GET', `data/dishes?restaurantId=${mainRestaurantId}`)
  )[0]!;
  await openTab(till, 'Orders');
  // Leaves the first 25 of the remaining orders as they are, for the evening.
  for (const { _id } of waiting.slice(EVENTS))
    await send('PUT', `/orders/${_id}/status`, { status: 'ready' });
  for (let sale = 0; sale < SALES_ELSEWHERE; sale += 1) {
    await send('POST', '/orders', {
      orderType: 'counter',
      items: [{ menuItem, quantity: 1 }],
      paymentStatus: 'paid',
      paymentMethod: 'cash',
      skipStockDeduction: true,
    });
  }
  await openTab(till, 'Billing');
  // Lets the readings that follow these sales pass, so that they don't count as the evening's.
  await till.page.waitForTimeout(CONFIRMED_MS);
  const evening = await partOfDay();
  measures.push(
    ...evening.map((measure, place) => ({
      ...measure,
      what: `evening: ${measure.what}`,
      goal: measure.goal ?? NO_DEARER * Math.max(...morning[place]!.values),
    })),
  );
  // Gives table T1 a first order, since the dishes measured below are added to a table already in
  // use.
  await till.tap('Outlet, Counter');
  await till.tap('Dine-In');
  await inSheet(till, 'T1').click();
  await till.tap('Confirm — T1 · 2 seats · Main Hall');
  await addDish(till, 'Malai Kulfi');
  await sendToKitchen(till);
  await till.page.waitForTimeout(3_000);
  const serve = async () => {
    for (let dish = 0; dish < DISHES_AT_TABLE; dish += 1) {
      await addToTable(till, 'T1');
      await addDish(till, 'Malai Kulfi');
      await sendToKitchen(till);
      await till.page.waitForTimeout(3_000);
    }
  };
  // All tables are read once a minute while staff work there: the dishes come between two of these readings.
  await till.tap('Refresh tables');
  // Keeps the answer to this refresh out of the count that starts next.
  await till.page.waitForTimeout(3_000);
  const atTable = { share: 1 / DISHES_AT_TABLE, act: serve };
  measures.push(...(await trafficOf(devices, 'a dish added at a table', atTable)));
  const unpaid = await missingUnpaid(till.page, sandbox);
  measures.push({ what: 'evening: unpaid orders missing', values: [unpaid], goal: 0, unit: '' });

  // Cut off before the restart, so the dishes can only come from what the device itself has kept.
  await till.offline(true);
  await till.restart();
  await till.see('Search items or SKU…');
  await till.page.waitForTimeout(10_000);
  // What was found before the restart belonged to the earlier page, so the cache has to be looked
  // up again.
  await findCache(till.page);
  const dishes = DISHES - (await idsOf(till.page, 'menu')).size;
  measures.push({ what: 'restart without network: dishes missing', values: [dishes], goal: 0, unit: '' });
  await Promise.all([till.close(), other.close()]);
  return measures;
};
