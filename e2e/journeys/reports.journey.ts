/*
 * Compares the report page and its downloaded files with sums worked out from the server's own
 * orders. Each journey first brings the books into a known state, moves the clocks of server and
 * devices together where the day matters, and then leaves and reopens the page. The expected
 * amounts usually start at the opening of the business day, not at midnight, which is why a day is
 * read while it is still open.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import type { BusinessDay } from '@sandbox/businessDay/types';
import { hourMs, isoTime, localDate, localMoment, minuteMs } from '@sandbox/core/time';
import { type App, addDish, eventually, journey, reviewOrder, type Stage } from '../harness';
import { payElsewhere } from '../harness/people';

const today = localDate(Date.now());
/**
 * With today as the first of the thirty days counted back, 29 days lie between the ends: 30 June
 * gives 1 June.
 */
const monthAgo = localDate(localMoment(today) - 29 * 24 * hourMs);

/** The clocks of the server and of the devices. */
async function setClocks({ sandbox }: Stage, apps: App[], now: number): Promise<void> {
  // The server and the browsers keep separate clocks. If just one were moved, the page would ask
  // for another day than the one the server is in.
  await sandbox.control('POST', 'clock', { now: isoTime(now) });
  for (const app of apps) await app.page.context().clock.setSystemTime(now);
}

/** What was paid between two moments, by the server's books. */
async function takings({ sandbox }: Stage, from: number, to = Number.POSITIVE_INFINITY): Promise<number> {
  // An order counts at the moment of its payment, or of its creation if no payment time is stored.
  // The start belongs to the period, the end doesn't.
  const paid = (await sandbox.orders()).filter((order) => {
    const at = Date.parse(order.payment?.at ?? order.createdAt);
    return order.paymentStatus === 'paid' && order.status !== 'cancelled' && from <= at && at < to;
  });
  // Adding fractions leaves traces such as 0.1 + 0.2 = 0.30000000000000004, which would never be
  // found on the screen. Rounding to two places gives 0.3.
  return Number(paid.reduce((sum, { totalAmount }) => sum + totalAmount, 0).toFixed(2));
}

/** The heading has the same text, so this looks for the button only. */
const openReports = (app: App) => app.page.getByRole('button', { name: 'Reports', exact: true }).click();

async function comeBack(app: App): Promise<void> {
  await app.tap('Billing');
  await openReports(app);
}

/**
 * Finds nothing once the day is closed, so callers read the day before they close it.
 */
const openDay = async ({ sandbox }: Stage): Promise<BusinessDay> => {
  const days = await sandbox.control<BusinessDay[]>('GET', 'data/businessDays');
  return days.find(({ status }) => status === 'open')!;
};

/**
 * Indian grouping: 123456.5 becomes 1,23,456.5.
 */
const inRupees = (amount: number) => amount.toLocaleString('en-IN');

const seeRevenue = (app: App, amount: number) =>
  app
    .find(`₹${inRupees(amount)}`)
    .first()
    .waitFor();

/** Checks that the screen and both files name this amount. */
async function seeEverywhere(app: App, amount: number): Promise<void> {
  // A sum of zero would also match an empty report and prove nothing.
  assert.ok(amount > 0);
  await app
    .find(`₹${inRupees(amount)}`)
    .first()
    .waitFor();
  // The PDF holds the amount as grouped text in a drawing command, the table as a bare number in a
  // cell. Reading the file as latin1 turns each byte into one character, so binary parts don't
  // disturb the search.
  for (const [format, written] of [
    ['PDF', `(${inRupees(amount)}) Tj`],
    ['Excel', `<v>${amount}</v>`],
  ] as const) {
    await app.tap('Download report');
    // The wait begins before the tap, or a quick download could be missed.
    const [download] = await Promise.all([app.page.waitForEvent('download'), app.tap(format)]);
    assert.ok(readFileSync(await download.path(), 'latin1').includes(written), `${format}: ${written}`);
    await app.see('Report ready');
    await app.page.getByRole('dialog').waitFor({ state: 'detached' });
  }
}

journey('screen, PDF and table file tell what the books hold, also after midnight', async (stage) => {
  const { sandbox } = stage;
  const evening = localMoment(today, '23:40');
  await sandbox.control('POST', 'reset', { now: evening });
  const app = await stage.openApp({ as: 'owner', nowMs: evening });
  await openReports(app);
  const day = await openDay(stage);
  const openedAt = Date.parse(day.openedAt);
  await seeEverywhere(app, await takings(stage, openedAt));

  // The last table pays at twenty past midnight, while the business day is still open.
  await setClocks(stage, [app], evening + 40 * minuteMs);
  const waiting = (await sandbox.orders()).find(({ status }) => status === 'served')!;
  await payElsewhere(sandbox, waiting._id);
  await comeBack(app);
  await app.see(/^Register still open for/);
  // The payment at 00:20 belongs to the day opened the evening before, so the sum has no end at
  // midnight.
  const total = await takings(stage, openedAt);
  await seeEverywhere(app, total);
  const closedAt = isoTime(evening + hourMs);
  await sandbox.control('PATCH', `data/businessDays/${day._id}`, { status: 'closed', closedAt });
  await setClocks(stage, [app], evening + 2 * hourMs);
  // It is now 01:40 and the day was closed at 00:40. The new day starts empty, and the late
  // payment must still be found under the closed one.
  await comeBack(app);
  await app.see('No paid sales yet today');
  await app.tap('Pick day');
  await seeEverywhere(app, total);

  await app.tap('Date range');
  await app.type('From', monthAgo);
  await app.type('To', today);
  // The range ends with yesterday's date, yet the payment after midnight is expected in it: a
  // range goes by business days, not by the calendar.
  await seeEverywhere(app, await takings(stage, localMoment(monthAgo)));
  // No month has a 32nd, so 2027-03-01 becomes the impossible 2027-03-32.
  await app.type('To', today.replace(/\d\d$/, '32'));
  await app.tap('Download report');
  await app.see(/^Write each date as/);
});

const reportRequests = ({ sandbox }: Stage) => sandbox.requests({ method: 'GET', path: '/reports/*' });

journey('a report is asked for only while somebody sees it', async (stage) => {
  const app = await stage.openApp({ as: 'cashier', printers: { billing: 9100 } });
  await openReports(app);
  // Today, the day before and the week are asked for once each.
  const looks = 3;
  await eventually(async () => assert.equal((await reportRequests(stage)).length, looks));
  await app.tap('Billing');
  await addDish(app, 'Malai Kulfi');
  await reviewOrder(app);
  await app.tap('Collect ₹78.75');
  // The count below is read after the bill has come out, so a request caused by the sale would
  // have had time to show up.
  await eventually(async () => assert.equal((await stage.sandbox.receipts(9100)).length, 1), 20_000);
  assert.equal((await reportRequests(stage)).length, looks);

  await openReports(app);
  await seeRevenue(app, await takings(stage, Date.parse((await openDay(stage)).openedAt)));
  // Coming back asks for the same three again, which makes six.
  await eventually(async () => assert.equal((await reportRequests(stage)).length, 2 * looks));
});

journey('without a network a known report stays, and another one comes with it', async (stage) => {
  const app = await stage.openApp({ as: 'owner' });
  await openReports(app);
  const total = await takings(stage, Date.parse((await openDay(stage)).openedAt));
  await seeRevenue(app, total);
  await app.offline(true);
  await comeBack(app);
  await app.see('Could not load reports.');
  await seeRevenue(app, total);
  await app.tap('Date range');
  await app.see('Could not load reports.');
  // The range was never loaded. The page must say so instead of showing a revenue it doesn't know.
  await app.seeNo('NET REVENUE (PAID)');
  await app.offline(false);
  await app.see(/collected in this period$/);
});

journey('a tablet that stays on tells each morning which day it is', async (stage) => {
  const { sandbox } = stage;
  const monday = '2027-03-01';
  await sandbox.control('POST', 'reset', { now: localMoment(monday, '21:00') });
  const app = await stage.openApp({ as: 'owner', size: 'tablet', nowMs: localMoment(monday, '21:00') });
  await openReports(app);
  await app.see(/^1 Mar · /);
  const mondaysDay = await openDay(stage);
  const mondaysTotal = await takings(stage, Date.parse(mondaysDay.openedAt));
  const closedAt = isoTime(localMoment(monday, '23:00'));
  await sandbox.control('PATCH', `data/businessDays/${mondaysDay._id}`, { status: 'closed', closedAt });

  // Nobody has opened Tuesday yet: the day before it is Monday, not Sunday.
  await setClocks(stage, [app], localMoment('2027-03-02', '08:00'));
  const waiting = (await sandbox.orders()).find(({ status }) => status === 'served')!;
  await payElsewhere(sandbox, waiting._id);
  await comeBack(app);
  await app.see(/^2 Mar · /);
  // If Monday took 1200 and this table pays 300, the change is (0.25 - 1) * 100, so -75.
  const change = Math.round((waiting.totalAmount / mondaysTotal - 1) * 100);
  await app.see(`${change}%`);

  const openedAt = isoTime(localMoment('2027-03-03', '09:00'));
  // This copy was read before Monday was closed, so its status is still open. Without Monday's id
  // it becomes a day of its own.
  const wednesday = { ...mondaysDay, _id: undefined, businessDate: '2027-03-03', openedAt };
  await sandbox.control('POST', 'data/businessDays', wednesday);
  await setClocks(stage, [app], localMoment('2027-03-03', '10:00'));
  await comeBack(app);
  await app.see(/^3 Mar · /);
  await app.see('No paid sales yet today');
  await app.tap('Pick day');
  await app.see('3 Mar · Open (today)');
  await app.see('1 Mar · Closed');
  await app.tap('Date range');
  // Seven days with both ends: four in February and three in March.
  await app.see('25 Feb – 3 Mar');
});
