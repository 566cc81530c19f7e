import { fixedRandom, seedId } from '@sandbox/core/seeding';
import { cardFromEvent } from '@/domain/kitchen/orderEvent';
import type { KitchenNewOrderEvent, KitchenOrderCard } from '@/domain/kitchen/types';
import type { MenuItem } from '@/domain/menu/types';
import { openRestaurant, type Restaurant, textOfPaper } from '@/testing/devices/restaurant';
import type { TicketDevice } from '@/testing/devices/ticketDevice';

const [CASHIER, WAITER, COOK] = [5, 6, 7];
const NO_PRINTER = { 'tavolex-printer-prefs-v1': {} };

let restaurant: Restaurant;
let cook: TicketDevice;
let phone: TicketDevice;

beforeEach(async () => {
  restaurant = await openRestaurant();
  cook = await restaurant.addDevice(COOK);
  phone = await restaurant.addDevice(WAITER, NO_PRINTER);
  await seconds(60);
});

const seconds = (count: number) => restaurant.clock.advance(count * 1_000);
const dish = (name: string) => restaurant.world.dishes.everything().find((one) => one.name === name)!;
const send = (device: TicketDevice, table: number, name: string) =>
  device.sendFromTable(seedId('tables', table), [dish(name)]);
const papers = () =>
  restaurant.papers.map((paper) => {
    const place = paper.device === cook ? 'cook' : 'till';
    return [place, textOfPaper(paper).replace(/^.*?: /, ''), paper.notice].filter(Boolean).join(' ');
  });
const asked = (path: string) => restaurant.world.log.list({ path }).length;
const oneOrderPerTable = () => {
  for (const { settings } of restaurant.world.restaurants.everything())
    settings.qrOrderMode = 'SINGLE_ORDER_PER_TABLE';
};
/** The cook taps "Print" on the card of the newest order. `version`: of the last ticket that came for it. */
async function printCard(version = 1): Promise<void> {
  const order = restaurant.world.orders.everything().at(-1)!;
  const dispatchKey = `staff-kot:${order._id}:kitchen:${version}`;
  const card = { ...order, dispatchKey } as unknown as KitchenOrderCard;
  void cook.app.board().printKitchenCard(card);
  await seconds(16);
}
function losesAnswerOnce(request: string): void {
  const { nature } = restaurant;
  nature.loses = (step) => {
    const isMeant = step.startsWith(`reply to ${request}`);
    if (isMeant) nature.loses = () => null;
    return isMeant ? 'hangs' : null;
  };
}
/** Requests and events take half of it, answers the other half. */
const answersAfter = (ms: number) => {
  restaurant.nature.latencyMs = () => ms / 2;
};

it('a waiter’s tickets come out side by side, also where every answer takes 3 s', async () => {
  answersAfter(3_000);
  send(phone, 1, 'Paneer Tikka');
  send(phone, 2, 'Samosa');
  await seconds(8);
  expect(papers()).toEqual(['cook 1 Paneer Tikka', 'cook 1 Samosa']);
  await seconds(60);
  expect([papers().length, restaurant.openJobs()]).toEqual([2, []]);
});

it('a ticket is reported once, though the polls find it listed until the server has answered', async () => {
  restaurant.nature.latencyMs = (step) => (step.endsWith('/success') ? 3_500 : 40);
  send(phone, 1, 'Paneer Tikka');
  await seconds(1);
  void cook.app.processPendingPrintJobs();
  await seconds(30);
  expect([asked('/print-jobs/*/success'), restaurant.openJobs()]).toEqual([1, []]);
});

it.each(['/claim-key', '/pending', '/orders/'])(
  'a lost request to %s costs a ticket eight seconds',
  async (path) => {
    const { nature } = restaurant;
    send(phone, 1, 'Paneer Tikka');
    nature.loses = (step) => {
      const isMeant = step.includes(path) && (path !== '/orders/' || step.startsWith('GET'));
      if (isMeant) nature.loses = () => null;
      return isMeant ? 'hangs' : null;
    };
    await seconds(8);
    expect(papers()).toEqual([]);
    await seconds(2);
    expect(papers()).toEqual(['cook 1 Paneer Tikka']);
  },
);

const TIKKA = 'cook 1 Paneer Tikka';
const NOT_TIKKA = 'cook 1 Paneer Tikka CANCELLED - DO NOT PREPARE';

/** The claim takes 2 s to the server, and is answered after 4 s. What else is asked is known at once. */
it.each([
  [1, []],
  [3, [NOT_TIKKA]],
  [10, [TIKKA, NOT_TIKKA]],
])('an order that is cancelled %i s after it came isn’t cooked', async (after, expected) => {
  restaurant.nature.latencyMs = (step) => (step.endsWith('/claim-key') ? 2_000 : 10);
  send(phone, 1, 'Paneer Tikka');
  await seconds(after);
  await restaurant.cancel(restaurant.world.orders.everything().at(-1)!._id);
  await seconds(60);
  expect(papers()).toEqual(expected);
  expect(restaurant.openJobs().filter(({ dispatchKey }) => dispatchKey.startsWith('staff'))).toEqual([]);
});

it('nor is one that is cancelled while its ticket waits for the lost answer to its claim', async () => {
  losesAnswerOnce('POST /print-jobs/claim-key');
  send(phone, 1, 'Paneer Tikka');
  await seconds(4);
  await restaurant.cancel(restaurant.world.orders.everything().at(-1)!._id);
  await seconds(60);
  expect(papers()).toEqual([NOT_TIKKA]);
});

it('a cook who wants a paper has it soon, though the server doesn’t answer', async () => {
  send(phone, 1, 'Paneer Tikka');
  await seconds(20);
  restaurant.nature.loses = (step) => (/^(GET|POST) /.test(step) ? 'hangs' : null);
  await printCard();
  expect(papers()).toEqual([TIKKA, 'cook 1 Paneer Tikka PRINTED AGAIN']);
});

it.each([
  ['the order’s own token', null, '0C0FFE'],
  ['the note that he reads there, though the server doesn’t answer', 'hangs', expect.any(String)],
] as const)(
  'the ticket of a card that an event has just brought has %s',
  async (_what, loses, tokenNumber) => {
    const note = 'Nut allergy';
    send(phone, 1, 'Paneer Tikka');
    await seconds(20);
    const order = restaurant.world.orders.everything().at(-1)!;
    restaurant.world.orders.patch(order, { customerNotes: note, clientOrderId: 'till-0c0ffe' });
    const { _id: orderId, orderType, items } = order;
    const dispatchKey = `staff-kot:${orderId}:kitchen:1`;
    restaurant.nature.loses = (step) => (/^(GET|POST) /.test(step) ? loses : null);
    const event = { orderId, orderType, items, dispatchKey, customerNotes: note } as KitchenNewOrderEvent;
    void cook.app.board().printKitchenCard(cardFromEvent(event, {}));
    await seconds(40);
    expect(restaurant.papers.at(-1)).toMatchObject({ customerNotes: note, tokenNumber });
  },
);

it.each([
  ['who prints each ticket himself', false, 20],
  ['who can’t wait for it', true, 2],
])('a cook %s has the first one without a warning on a slow line', async (_who, kitchenAutoPrint, after) => {
  cook.app.printerPrefs.setState({ kitchenAutoPrint });
  answersAfter(3_000);
  send(phone, 1, 'Paneer Tikka');
  await seconds(after);
  await printCard();
  expect(papers()).toEqual([TIKKA]);
});

it('one more of a dish comes out, too, though the first one’s ticket has waited for a lost answer', async () => {
  oneOrderPerTable();
  send(phone, 1, 'Paneer Tikka');
  await seconds(30);
  losesAnswerOnce('POST /print-jobs/claim-key');
  send(phone, 1, 'Samosa');
  await seconds(4);
  send(phone, 1, 'Samosa');
  await seconds(120);
  expect(papers()).toEqual([TIKKA, 'cook 1 Samosa', 'cook 1 Samosa']);
});

it('a dish that is taken back and ordered again at once comes out once more', async () => {
  oneOrderPerTable();
  send(phone, 1, 'Paneer Tikka');
  send(phone, 1, 'Samosa');
  await seconds(30);
  await restaurant.guestWants(restaurant.world.orders.everything().at(-1)!._id, {
    name: 'Samosa',
    quantity: 0,
  });
  send(phone, 1, 'Samosa');
  await seconds(60);
  expect(papers()).toEqual([
    'cook 1 Paneer Tikka, 1 Samosa',
    'cook 1 Samosa CANCELLED - DO NOT PREPARE',
    'cook 1 Samosa',
  ]);
});

it('what a cook prints again after a guest wanted fewer says once that it replaces his earlier ticket', async () => {
  phone.sendFromTable(seedId('tables', 1), [dish('Samosa'), dish('Samosa')]);
  await seconds(30);
  const { _id } = restaurant.world.orders.everything().at(-1)!;
  await restaurant.guestWants(_id, { name: 'Samosa', quantity: 1 });
  await seconds(30);
  await printCard();
  expect(papers()).toEqual([
    'cook 2 Samosa',
    'cook 1 Samosa CANCELLED - DO NOT PREPARE',
    'cook 1 Samosa REPLACES THE EARLIER TICKET',
  ]);
});

it('one more of a dish is news, too, when a cook asks for each ticket and has had the first one twice', async () => {
  oneOrderPerTable();
  cook.app.printerPrefs.setState({ kitchenAutoPrint: false });
  send(phone, 1, 'Samosa');
  await seconds(5);
  await printCard();
  await printCard();
  send(phone, 1, 'Samosa');
  await seconds(5);
  await printCard(2);
  expect(papers()).toEqual(['cook 1 Samosa', 'cook 1 Samosa PRINTED AGAIN', 'cook 1 Samosa']);
});

describe('a till at the same printer', () => {
  let till: TicketDevice;
  beforeEach(async () => {
    till = await restaurant.addDevice(CASHIER);
    await seconds(30);
  });

  it.each([80, 3_000, 8_000])(
    'prints what it sends, and the cook’s device doesn’t even wake the printer (%i ms)',
    async (ms) => {
      answersAfter(ms);
      const users = new Set<TicketDevice>();
      restaurant.nature.printer = (device) => {
        users.add(device as TicketDevice);
        return 'ok';
      };
      send(till, 1, 'Paneer Tikka');
      till.sell([dish('Samosa')]);
      await seconds(300);
      expect(papers().sort()).toEqual(['till 1 Paneer Tikka', 'till 1 Samosa']);
      expect([...users]).toEqual([till]);
      expect(restaurant.openJobs()).toEqual([]);
    },
  );

  it('is known by its seller: his next counter sales are left to it, but not what he sends without a printer', async () => {
    till.sell([dish('Samosa')]);
    await seconds(60);
    const claims = asked('/print-jobs/claim-key');
    till.sell([dish('Samosa')]);
    await seconds(10);
    expect(asked('/print-jobs/claim-key')).toBe(claims);
    till.app.printerPrefs.setState({ kitchenPrinter: null });
    send(till, 1, 'Paneer Tikka');
    await seconds(2);
    expect(papers()).toEqual(['till 1 Samosa', 'till 1 Samosa', 'cook 1 Paneer Tikka']);
  });

  it.each([
    ['its note of that', 'POST /print-jobs/printed', 2],
    ['what the cook’s device asks of the order', 'GET /orders/', 9],
    ['what it asks of that note', 'GET /print-jobs/printed', 3],
  ])('has its ticket alone, though %s is lost again and again', async (_what, request, times) => {
    let left = times;
    restaurant.nature.loses = (step) => (step.startsWith(request) && left-- > 0 ? 'hangs' : null);
    till.sell([dish('Samosa')]);
    await seconds(300);
    expect([papers(), restaurant.openJobs()]).toEqual([['till 1 Samosa'], []]);
  });

  it.each([0, 200])(
    'has its ticket alone, though the server fails for 90 s, from %i ms after the sale on',
    async (ms) => {
      const { nature, clock } = restaurant;
      till.sell([dish('Samosa')]);
      clock.after(ms, () => {
        // It gets the order all the same: only its answer is lost.
        nature.loses = (step) =>
          /^(GET|PUT|POST (?!\/orders)|reply to [A-Z]+ \/)/.test(step) ? 'lost' : null;
      });
      await seconds(90);
      nature.loses = () => null;
      await seconds(300);
      expect([papers(), restaurant.openJobs()]).toEqual([['till 1 Samosa'], []]);
    },
  );

  it('has sold much, and what no event has told of doesn’t wait until all that is looked through', async () => {
    answersAfter(3_000);
    for (let sales = 0; sales < 8; sales += 1) till.sell([dish('Samosa')]);
    await seconds(35);
    restaurant.nature.latencyMs = (step) => (step === 'event' ? 600_000 : 1_500);
    send(phone, 1, 'Paneer Tikka');
    await seconds(25);
    expect(papers()).toContain(TIKKA);
  });

  it('brings one more of a dish that the cook’s device has printed, alone', async () => {
    oneOrderPerTable();
    send(phone, 1, 'Samosa');
    await seconds(60);
    send(till, 1, 'Samosa');
    await seconds(120);
    expect([papers(), restaurant.openJobs()]).toEqual([['cook 1 Samosa', 'till 1 Samosa'], []]);
  });

  it('has printed one more of a dish: the cook’s paper says so', async () => {
    oneOrderPerTable();
    cook.app.printerPrefs.setState({ kitchenAutoPrint: false });
    for (const _time of [1, 2]) {
      send(till, 1, 'Samosa');
      await seconds(30);
    }
    await printCard(2);
    expect(papers()).toEqual(['till 1 Samosa', 'till 1 Samosa', 'cook 1 Samosa PRINTED AGAIN']);
  });

  it('doesn’t take back once more what the cook’s device has taken back: it may be ordered again by then', async () => {
    oneOrderPerTable();
    send(phone, 1, 'Paneer Tikka');
    send(phone, 1, 'Samosa');
    await seconds(30);
    const orderId = restaurant.world.orders.everything().at(-1)!._id;
    await restaurant.guestWants(orderId, { name: 'Samosa', quantity: 0 });
    await seconds(4);
    send(phone, 1, 'Samosa');
    await seconds(60);
    expect(papers().slice(1)).toEqual(['cook 1 Samosa CANCELLED - DO NOT PREPARE', 'cook 1 Samosa']);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('can’t print one more of a dish that was on two papers: it comes, though the server keeps no warnings', async () => {
    oneOrderPerTable();
    const { world, nature } = restaurant;
    const keep = world.printedTickets.insert.bind(world.printedTickets);
    world.printedTickets.insert = ({ isMarked, ...ticket }) => keep(ticket);
    nature.loses = (step) => (step.startsWith('POST /print-jobs/printed') ? 'lost' : null);
    send(till, 1, 'Samosa');
    await seconds(60);
    nature.loses = () => null;
    await seconds(60);
    nature.printer = (device) => (device === till ? 'off' : 'ok');
    send(till, 1, 'Samosa');
    await seconds(60);
    const marked = 'cook 1 Samosa MAY BE PRINTED TWICE - COOK ONCE';
    expect(papers()).toEqual(['till 1 Samosa', marked, marked]);
  });

  it.each([10, 60])(
    'may have printed what the cook asks for %i s later: his paper says so when the server can’t tell in time',
    async (after) => {
      answersAfter(2_000);
      send(till, 1, 'Samosa');
      await seconds(after);
      await printCard();
      expect(papers()).toEqual(['till 1 Samosa', 'cook 1 Samosa MAY BE PRINTED TWICE - COOK ONCE']);
    },
  );

  it('takes its dishes back alone when their order is cancelled', async () => {
    send(till, 1, 'Samosa');
    await seconds(10);
    await restaurant.cancel(restaurant.world.orders.everything().at(-1)!._id);
    await seconds(60);
    expect(papers()).toEqual(['till 1 Samosa', 'till 1 Samosa CANCELLED - DO NOT PREPARE']);
  });
});

it('an evening on a bad line: each dish comes, none twice without a warning, and most within 15 s', async () => {
  const random = fixedRandom(Number(process.env.SEED ?? 7));
  const chance = (share: number) => random() < share;
  const between = (least: number, most: number) => least + Math.floor(random() * (most - least + 1));
  const till = await restaurant.addDevice(CASHIER);
  till.app.device.set('dialogs.answer', 'Skip');
  const { nature, clock } = restaurant;
  // Answers take 2 to 5 s, some 12, and one request in fifteen is lost.
  nature.latencyMs = () => (chance(0.05) ? 6_000 : between(1_000, 2_500));
  nature.loses = (step) => (!step.includes('print KOT') && chance(1 / 30) ? 'hangs' : null);

  const sentAtMs = new Map<string, number>();
  const names = Array.from({ length: 100 }, (_, number) => `Dish ${number}`);
  for (const name of names) {
    const sold = { _id: `custom-${name}`, name, price: 10 } as MenuItem;
    if (chance(0.4)) till.sell([sold]);
    else {
      phone.sendFromTable(seedId('tables', between(1, 6)), [sold]);
      sentAtMs.set(name, clock.nowMs);
    }
    await clock.advance(between(500, 15_000));
  }
  nature.loses = () => null;
  await seconds(600);

  const papersOf = (name: string) =>
    restaurant.papers.filter(({ items }) => items.some((item) => item.name === name));
  expect(names.filter((name) => papersOf(name).length === 0)).toEqual([]);
  expect(names.filter((name) => papersOf(name).filter(({ notice }) => !notice).length > 1)).toEqual([]);
  expect(restaurant.openJobs()).toEqual([]);
  const waits = [...sentAtMs].map(([name, atMs]) => papersOf(name)[0]!.atMs - atMs).sort((a, b) => a - b);
  expect(waits[Math.floor(waits.length / 2)]).toBeLessThan(15_000);
}, 60_000);
