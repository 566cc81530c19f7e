import { fixedRandom, seedId } from '@sandbox/core/seeding';
import { sendDueOrders } from '@sandbox/orders/kitchen';
import type { KitchenOrderCard } from '@/domain/kitchen/types';
import type { MenuItem } from '@/domain/menu/types';
import { openRestaurant, type Restaurant, textOfPaper } from '@/testing/devices/restaurant';
import type { TicketDevice } from '@/testing/devices/ticketDevice';

const TABLE = seedId('tables', 1);
const [CASHIER, WAITER, COOK, BARKEEPER] = [5, 6, 7, 8];

let restaurant: Restaurant;
let till: TicketDevice;
let cook: TicketDevice;

beforeEach(async () => {
  restaurant = await openRestaurant();
  till = await restaurant.addDevice(CASHIER);
  cook = await restaurant.addDevice(COOK);
  await minutes(1);
});

const minutes = (count: number) => restaurant.clock.advance(count * 60_000);
const dishes = (...names: string[]) =>
  names.map((name) => restaurant.world.dishes.everything().find((dish) => dish.name === name)!);
const papers = () =>
  restaurant.papers.map((paper) => [
    paper.device === till ? 'till' : paper.device === cook ? 'cook' : 'bar',
    textOfPaper(paper).replace(/^.*?: /, ''),
    ...(paper.notice ? [paper.notice] : []),
  ]);

const states = () => restaurant.world.printJobs.everything().map(({ state }) => state);
const newestOrder = () => restaurant.world.orders.everything().at(-1)!;
const CANCELLED = 'CANCELLED - DO NOT PREPARE';
const AGAIN = 'PRINTED AGAIN';
const MAYBE_TWICE = 'MAY BE PRINTED TWICE - COOK ONCE';

/** "Print" on the card of the newest order. */
async function printCard(device = cook, station = 'kitchen'): Promise<void> {
  const order = newestOrder();
  const dispatchKey = `staff-kot:${order._id}:${station}:${order.version}`;
  const items = order.items.filter((line) => line.kitchenStation === station);
  void device.app.work().printKitchenCard({ ...order, dispatchKey, items } as KitchenOrderCard);
  await restaurant.clock.advance(10_000);
}

describe('a till and a cook’s device at one printer', () => {
  it('bring each dish once, also what was sold without a network, and take it back once', async () => {
    await restaurant.addDevice(BARKEEPER);
    till.sell(dishes('Paneer Tikka', 'Masala Chai'));
    await minutes(1);
    till.sendFromTable(TABLE, dishes('Samosa'));
    await minutes(1);
    till.cutOff(true);
    till.sendFromTable(TABLE, dishes('Dal Makhani'));
    till.sell(dishes('Masala Dosa'));
    await minutes(5);
    till.cutOff(false);
    cook.cutOff(true);
    till.sendFromTable(seedId('tables', 2), dishes('Rasmalai'));
    await minutes(1);
    cook.cutOff(false);
    await minutes(2);
    const sold = ['Paneer Tikka, 1 Masala Chai', 'Samosa', 'Dal Makhani', 'Masala Dosa', 'Rasmalai'];
    expect(papers().sort()).toEqual(sold.map((name) => ['till', `1 ${name}`]).sort());
    expect(new Set(states())).toEqual(new Set(['CLOSED']));

    const order = restaurant.world.orders
      .everything()
      .findLast(({ items }) => items.at(-1)?.snapshotName === 'Rasmalai');
    await restaurant.cancel(order!._id);
    await minutes(2);
    expect(papers().slice(sold.length)).toEqual([['till', '1 Rasmalai', CANCELLED]]);
    // Nobody gave a name: the order's "Dine-in" is none.
    expect(restaurant.papers.filter(({ customerName }) => customerName)).toEqual([]);
  });

  it('bring a dish once when the cook’s app ends before it has closed the ticket, or its report is lost', async () => {
    restaurant.nature.loses = (step) => {
      if (!step.endsWith('/fail')) return null;
      restaurant.nature.loses = () => null;
      cook.end();
      return 'lost';
    };
    till.sell(dishes('Paneer Tikka'));
    await minutes(1);
    expect(states()).toEqual(['PENDING']);
    void cook.start();
    await minutes(5);
    expect([papers(), states()]).toEqual([[['till', '1 Paneer Tikka']], ['CLOSED']]);
  });

  it.each([
    ['for a moment', 2],
    ['for a minute', 60],
  ])(
    'bring what the till’s ticket could not when the printer was off %s, and take it back once',
    async (_, seconds) => {
      restaurant.nature.printer = () => 'off';
      till.sendFromTable(TABLE, dishes('Paneer Tikka'));
      await restaurant.clock.advance(seconds * 1_000);
      const order = newestOrder();
      till.cutOff(true);
      till.sendFromTable(seedId('tables', 2), dishes('Samosa'));
      await restaurant.clock.advance(1_000);
      restaurant.nature.printer = () => 'ok';
      till.cutOff(false);
      await minutes(2);
      expect(papers().sort()).toEqual([
        ['cook', '1 Paneer Tikka', MAYBE_TWICE],
        ['cook', '1 Samosa'],
      ]);
      await restaurant.cancel(order._id);
      await minutes(1);
      expect(papers().slice(2)).toEqual([['till', '1 Paneer Tikka', CANCELLED]]);
    },
  );

  it.each([0, 3_000])(
    'bring a dish once when two tills open a table at the same moment (%i ms)',
    async (ms) => {
      for (const { settings } of restaurant.world.restaurants.everything())
        settings.qrOrderMode = 'SINGLE_ORDER_PER_TABLE';
      restaurant.nature.printMs = () => ms;
      const phone = await restaurant.addDevice(WAITER);
      till.sendFromTable(TABLE, dishes('Samosa'));
      phone.sendFromTable(TABLE, dishes('Paneer Tikka'));
      await minutes(2);
      expect(
        papers()
          .map(([, dish]) => dish)
          .sort(),
      ).toEqual(['1 Paneer Tikka', '1 Samosa']);
      expect(newestOrder().items).toHaveLength(2);
    },
  );

  it('bring what a cashier has tried again late, and say so', async () => {
    restaurant.nature.printer = () => 'off';
    till.sell(dishes('Paneer Tikka'));
    await minutes(1);
    restaurant.nature.printer = () => 'ok';
    await minutes(1);
    till.app.device.set('dialogs.answer', 'Retry');
    await minutes(1);
    expect(papers()).toEqual([
      ['cook', '1 Paneer Tikka', MAYBE_TWICE],
      ['till', '1 Paneer Tikka', AGAIN],
    ]);
  });

  it('leave the printer to the till, which may be the only one that it serves', async () => {
    const asked: string[] = [];
    restaurant.nature.printer = (device) => {
      asked.push(device === till ? 'till' : 'cook');
      return 'ok';
    };
    till.sell(dishes('Paneer Tikka'));
    await minutes(1);
    expect([new Set(asked), papers(), states()]).toEqual([
      new Set(['till']),
      [['till', '1 Paneer Tikka']],
      ['CLOSED'],
    ]);
  });

  it('print again what the cook asks for, and say so if it is on paper', async () => {
    till.sell(dishes('Paneer Tikka'));
    await minutes(1);
    await printCard();
    restaurant.nature.printer = (device) => (device === till ? 'off' : 'ok');
    till.sendFromTable(TABLE, dishes('Samosa'));
    await restaurant.clock.advance(5_000);
    await printCard();
    await minutes(1);
    expect(papers()).toEqual([
      ['till', '1 Paneer Tikka'],
      ['cook', '1 Paneer Tikka', AGAIN],
      ['cook', '1 Samosa'],
    ]);
  });
});

it('what a cook prints again after a guest wanted fewer takes the place of the till’s ticket', async () => {
  const { _id } = await restaurant.guestOrders([{ name: 'Samosa', quantity: 3 }]);
  await restaurant.accept(_id);
  await minutes(1);
  await restaurant.guestWants(_id, { name: 'Samosa', quantity: 2 });
  await minutes(1);
  void cook.app.work().printKitchenCard(newestOrder() as KitchenOrderCard);
  await minutes(1);
  expect(papers()).toEqual([
    ['till', '3 Samosa'],
    ['till', '1 Samosa', CANCELLED],
    ['cook', '2 Samosa', 'REPLACES THE EARLIER TICKET'],
  ]);
});

describe('the cook’s device prints by itself', () => {
  const address = (text: string) => ({ kitchenPrinter: { id: text, address: text, name: 'Printer' } });

  it('at another printer, whose first ticket isn’t marked as printed again', async () => {
    const bar = await restaurant.addDevice(BARKEEPER, { 'tavolex-printer-prefs-v1': address('tcp://bar') });
    till.sell(dishes('Paneer Tikka', 'Masala Chai'));
    await minutes(1);
    bar.app.printerPrefs.setState({ kitchenAutoPrint: false });
    till.sell(dishes('Masala Chai'));
    await minutes(1);
    await printCard(bar, 'bar');
    expect(papers()).toEqual([
      ['till', '1 Paneer Tikka, 1 Masala Chai'],
      ['bar', '1 Masala Chai'],
      ['till', '1 Masala Chai'],
      ['bar', '1 Masala Chai'],
    ]);
  });

  it('at another printer, also when a second cook has left the ticket to the till', async () => {
    const other = await restaurant.addDevice(COOK, { 'tavolex-printer-prefs-v1': address('tcp://other') });
    till.sell(dishes('Paneer Tikka'));
    await minutes(1);
    expect(papers()).toEqual([
      ['till', '1 Paneer Tikka'],
      ['bar', '1 Paneer Tikka'],
    ]);
    expect(restaurant.papers[1]?.device).toBe(other);
  });

  it('what the till doesn’t print', async () => {
    till.sell(dishes('Paneer Tikka'), { printKot: false });
    till.app.printerPrefs.setState({ kitchenPrinter: null });
    till.sendFromTable(TABLE, dishes('Samosa'));
    await minutes(1);
    expect(papers()).toEqual([
      ['cook', '1 Paneer Tikka'],
      ['cook', '1 Samosa'],
    ]);
  });

  it('at a printer that is built in, as the till’s is', async () => {
    for (const { app } of [till, cook]) app.printerPrefs.setState(address('00:11:22:33:44:55'));
    till.sell(dishes('Paneer Tikka'));
    await minutes(1);
    expect(papers().sort()).toEqual([
      ['cook', '1 Paneer Tikka'],
      ['till', '1 Paneer Tikka'],
    ]);
  });

  it('though a cashier has switched KOT off on it', async () => {
    cook.app.usePosSettingsStore.setState({ kotEnabled: false });
    till.sell(dishes('Paneer Tikka'), { printKot: false });
    await minutes(1);
    await printCard();
    expect(papers()).toEqual([
      ['cook', '1 Paneer Tikka'],
      ['cook', '1 Paneer Tikka', AGAIN],
    ]);
  });
});

describe('a pre-order’s ticket comes again when it’s time to cook, and says so', () => {
  const DUE = 'PRE-ORDER DUE NOW - COOK ONCE';
  // The server makes tickets for cooks whose tablets it has heard of lately.
  const cookIsThere = () => cook.cutOff(false);

  beforeEach(() => restaurant.world.onTick(() => sendDueOrders(restaurant.world)));

  it.each([
    ['', 0],
    [', also one that was taken without a line', 1],
    [', also if the line is back only after that', 47],
  ])('once%s', async (_when, minutesAlone) => {
    till.cutOff(minutesAlone > 0);
    const cart = till.app.work().useCartStore.getState();
    cart.setOrderType('pre-order');
    cart.setScheduledAt(new Date(restaurant.clock.nowMs + 60 * 60_000).toISOString());
    cart.setPreOrderSetupComplete(true);
    till.sell(dishes('Paneer Tikka', 'Masala Chai'));
    restaurant.clock.after(minutesAlone * 60_000, () => till.cutOff(false));
    await minutes(44);
    expect(papers()).toEqual([['till', '1 Paneer Tikka, 1 Masala Chai']]);
    cookIsThere();
    await minutes(5);
    await printCard();
    expect(papers().slice(1)).toEqual([
      ['cook', '1 Paneer Tikka', DUE],
      ['cook', '1 Paneer Tikka', AGAIN],
    ]);
  });

  it('from the board, if a guest has made it', async () => {
    const scheduledAt = new Date(restaurant.clock.nowMs + 60 * 60_000).toISOString();
    const items = [{ name: 'Paneer Tikka', quantity: 1 }];
    const order = { via: 'store', orderType: 'pre-order', scheduledAt };
    const { _id } = await restaurant.guestOrders(items, order);
    await restaurant.accept(_id);
    await minutes(50);
    for (const _tap of [1, 2]) {
      void cook.app.work().printKitchenCard(newestOrder() as KitchenOrderCard);
      await restaurant.clock.advance(10_000);
    }
    expect(papers()).toEqual([
      ['till', '1 Paneer Tikka'],
      ['cook', '1 Paneer Tikka', DUE],
      ['cook', '1 Paneer Tikka', AGAIN],
    ]);
  });
});

it('guests’ tickets come out in the kitchen where one of two tills has only a printer for bills', async () => {
  const other = await restaurant.addDevice(6, {
    'tavolex-printer-prefs-v1': { billingPrinter: { id: 'b', address: 'tcp://bills', name: 'Bills' } },
  });
  const order = async () => {
    const { _id } = await restaurant.guestOrders([{ name: 'Masala Chai', quantity: 1 }]);
    await restaurant.accept(_id);
  };
  // Most of them wait for their turn longer than the other till does.
  restaurant.nature.printMs = () => 3_000;
  for (let count = 0; count < 8; count += 1) await order();
  await minutes(1);
  expect(restaurant.papers.map(({ device }) => device === till)).toEqual(Array(8).fill(true));

  // Alone it prints them all the same.
  restaurant.switchOff(till);
  await order();
  await restaurant.clock.advance(6_000);
  expect(restaurant.papers.at(-1)?.device).toBe(other);
});

it('a bad evening at one printer: each dish comes, and none comes twice without a warning', async () => {
  const random = fixedRandom(Number(process.env.SEED ?? 7));
  const chance = (share: number) => random() < share;
  const between = (least: number, most: number) => least + Math.floor(random() * (most - least + 1));
  const { nature, clock } = restaurant;
  let isOff = false;
  nature.latencyMs = () => between(10, 300);
  nature.loses = (step) => (!step.includes('print KOT') && chance(0.05) ? 'lost' : null);
  nature.printMs = () => between(300, 2_000);
  nature.printer = () => (isOff ? 'off' : chance(0.02) ? 'jams' : 'ok');
  till.app.device.set('dialogs.answer', 'Skip');
  const backAfter = (longestMs: number, comeBack: () => void) =>
    clock.after(between(2_000, longestMs), comeBack);

  const names = Array.from({ length: 150 }, (_, number) => `Dish ${number}`);
  for (const name of names) {
    const dish = { _id: `custom-${name}`, name, price: 10 } as MenuItem;
    if (chance(0.5)) till.sell([dish]);
    else till.sendFromTable(seedId('tables', between(1, 6)), [dish]);
    if (chance(0.05)) {
      till.cutOff(true);
      backAfter(100_000, () => till.cutOff(false));
    }
    if (chance(0.05)) {
      cook.end();
      backAfter(100_000, () => void cook.start());
    }
    if (!isOff && chance(0.03)) {
      isOff = true;
      backAfter(60_000, () => {
        isOff = false;
      });
    }
    await clock.advance(between(500, 15_000));
  }
  nature.loses = () => null;
  nature.printer = () => 'ok';
  await minutes(10);

  const papersOf = (dish: string) =>
    restaurant.papers.filter(({ items }) => items.some(({ name }) => name === dish));
  expect(names.filter((name) => papersOf(name).length === 0)).toEqual([]);
  expect(names.filter((name) => papersOf(name).filter(({ notice }) => !notice).length > 1)).toEqual([]);
  expect(restaurant.openJobs()).toEqual([]);
}, 60_000);
