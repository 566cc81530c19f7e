import { seedId } from '@sandbox/core/seeding';
import type { PrintJob } from '@sandbox/printJobs/types';
import { printedDueTime } from '@/domain/printing/printItems';
import { openRestaurant, type Restaurant, textOfPaper } from '@/testing/devices/restaurant';
import type { TicketDevice } from '@/testing/devices/ticketDevice';

const CHAI = [{ name: 'Masala Chai', quantity: 2 }];
const TIKKA = [{ name: 'Paneer Tikka', quantity: 1 }];
const RASMALAI = [{ name: 'Rasmalai', quantity: 1 }];
const SAMOSA = [{ name: 'Samosa', quantity: 1 }];

const POS_SETTINGS = 'tavolex-pos-settings-v2';
const BY_HAND = { [POS_SETTINGS]: { autoPrintKot: false } };

const OWNER = 1;
const CASHIER = 5;
const WAITER = 6;
const COOK = 7;

let restaurant: Restaurant;

beforeEach(async () => {
  restaurant = await openRestaurant();
});

async function open(...people: number[]): Promise<TicketDevice[]> {
  const devices: TicketDevice[] = [];
  for (const person of people) devices.push(await restaurant.addDevice(person));
  await restaurant.clock.advance(30_000);
  return devices;
}

/** A guest orders and staff accept. Resolves with the order's id. */
async function newTicket(items = CHAI): Promise<string> {
  const { _id } = await restaurant.guestOrders(items);
  await restaurant.accept(_id);
  return _id;
}

async function addition(orderId: string, items: typeof CHAI): Promise<void> {
  await restaurant.guestAdds(orderId, items);
  await restaurant.accept(orderId);
}

/** Lets a device's work run while the clock moves on. */
async function during<Result>(work: Promise<Result>, ms = 5_000): Promise<Result> {
  await restaurant.clock.advance(ms);
  return work;
}

/** Whether staff may accept the order, for its ticket is out. */
const isOutBefore = async (device: TicketDevice | undefined, orderId: string) =>
  (await device!.app.printQrOrderKotOnAccept(orderId)) !== null;

const minutes = (count: number) => restaurant.clock.advance(count * 60_000);
const papers = () => restaurant.papers.map(textOfPaper);
const samosa = () => restaurant.world.dishes.everything().filter(({ name }) => name === 'Samosa');
const AGAIN = 'PRINTED AGAIN';
const notices = () => restaurant.papers.map(({ notice }) => notice);
const asked = (path: string) => restaurant.world.log.list({ path }).length;

describe('a guest’s ticket, told to three devices by push message, two events and the list of jobs', () => {
  beforeEach(() => open(OWNER, CASHIER, WAITER));

  it('comes out once', async () => {
    await newTicket();
    await minutes(5);
    expect(papers()).toEqual(['1063: 2 Masala Chai']);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('comes out once also when the app that printed it dies before it can report', async () => {
    const { nature, openJobs } = restaurant;
    nature.loses = (step) => {
      if (!step.endsWith('/success')) return null;
      nature.loses = () => null;
      restaurant.papers[0]?.device.end();
      return 'lost';
    };
    await newTicket();
    await restaurant.clock.advance(10_000);
    expect(openJobs()).toHaveLength(1);
    // The server repeats its push message. That wakes the app, which knows what it has printed.
    await minutes(10);
    expect(papers()).toHaveLength(1);
    expect(openJobs()).toEqual([]);
  });

  it('comes out though the app that had it dies before the printer begins', async () => {
    const { nature } = restaurant;
    nature.printer = (device) => {
      nature.printer = () => 'ok';
      device.end();
      return 'jams';
    };
    await newTicket();
    await minutes(4);
    expect(papers()).toHaveLength(1);
  });
});

describe('a ticket that may be on paper says so', () => {
  const MAYBE_TWICE = 'MAY BE PRINTED TWICE - COOK ONCE';
  const whenPrinted = (act: (device: TicketDevice) => void) => {
    restaurant.nature.loses = (step) => {
      if (step !== 'reply to print KOT') return null;
      restaurant.nature.loses = () => null;
      act(restaurant.papers[0]!.device as TicketDevice);
      return null;
    };
  };

  it('after the app has ended over it, though the printer was off when it was tried again', async () => {
    const [device] = await open(OWNER);
    whenPrinted(() => device!.end());
    await newTicket();
    await minutes(1);
    restaurant.nature.printer = () => 'off';
    void device!.start();
    await minutes(3);
    restaurant.nature.printer = () => 'ok';
    await minutes(1);
    expect(notices()).toEqual([undefined, MAYBE_TWICE]);
  });

  it.each([
    ['this device has started anew', [OWNER], (device: TicketDevice) => device.end()],
    ['another device prints it', [OWNER, CASHIER], (device: TicketDevice) => restaurant.switchOff(device)],
  ])('after it has broken off and %s', async (_then, people, stop) => {
    await open(...people);
    const { nature } = restaurant;
    nature.loses = (step) => {
      if (step !== 'reply to print KOT') return null;
      nature.printer = () => 'off';
      return 'lost';
    };
    await newTicket();
    await minutes(1);
    const device = restaurant.papers[0]!.device as TicketDevice;
    stop(device);
    void device.start();
    nature.loses = () => null;
    nature.printer = () => 'ok';
    await minutes(1);
    expect(notices()).toEqual([undefined, MAYBE_TWICE]);
  });

  it('when another device had it and is gone', async () => {
    await open(OWNER, CASHIER);
    whenPrinted((device) => restaurant.switchOff(device));
    await newTicket();
    await minutes(5);
    expect(notices()).toEqual([undefined, MAYBE_TWICE]);
  });

  it('when staff ask for it while another device has it', async () => {
    await open(OWNER);
    restaurant.nature.printMs = () => 10_000;
    await newTicket();
    const cashier = await restaurant.addDevice(CASHIER);
    const [job] = restaurant.openJobs() as [PrintJob];
    const request = { ...job, printJobId: job._id, lines: job.ownItems, force: true };
    void cashier.app.handleServerKotPrintRequest(request);
    await minutes(1);
    expect(notices()).toEqual([undefined, MAYBE_TWICE]);
  });

  it('but not after some minutes in which no device could print, or the server didn’t answer', async () => {
    await open(OWNER, CASHIER, WAITER);
    const { nature, clock } = restaurant;
    const order = async (count: number) => {
      for (let ticket = 0; ticket < count; ticket += 1) {
        await newTicket();
        await clock.advance(20_000);
      }
    };
    nature.printer = () => 'jams';
    await order(10);
    await minutes(3);
    nature.printer = () => 'ok';
    await minutes(5);
    nature.loses = (step) => (step.endsWith('/claim-key') ? 'lost' : null);
    await order(5);
    nature.loses = () => null;
    await minutes(5);
    expect(notices()).toEqual(Array(15).fill(undefined));
  });
});

describe('a printer that is off', () => {
  it('is tried three times, staff are told once, and the ticket comes by itself', async () => {
    const [device] = await open(OWNER);
    const { nature, clock } = restaurant;
    let tries = 0;
    nature.printMs = () => {
      tries += 1;
      return 100;
    };
    nature.printer = () => 'jams';
    await newTicket();
    await clock.advance(2_000);
    expect(tries).toBe(3);
    await clock.advance(30_000);
    expect(tries).toBeGreaterThan(3);
    expect(device?.dialogs()).toEqual([
      [
        'QR KOT not printed',
        'New order KOT has not printed for 1063.\n\n' +
          'Bluetooth print failed. Printer may be disconnected, off, or out of range.\n\n' +
          'Check Bluetooth printer connection, then use Table Orders > KOT to print manually.',
      ],
    ]);
    nature.printer = () => 'ok';
    await minutes(1);
    expect(papers()).toHaveLength(1);
  });

  it('prints within a second of its return, and ten waiting tickets once each', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { nature, clock } = restaurant;
    nature.printer = () => 'off';
    for (let ticket = 0; ticket < 10; ticket += 1) {
      await newTicket();
      await clock.advance(3_000);
    }
    await minutes(5);
    expect(papers()).toEqual([]);

    nature.printer = () => 'ok';
    nature.printMs = () => 300;
    device?.app.events.emit('bt_printer_reconnected');
    await clock.advance(1_000);
    expect(papers()).not.toEqual([]);
    await minutes(2);
    expect(papers()).toHaveLength(10);
    expect(new Set(papers()).size).toBe(10);
  });

  it('may be so slow that a claim would run out before the ticket’s turn comes', async () => {
    await open(OWNER, CASHIER);
    restaurant.nature.printMs = () => 25_000;
    for (let ticket = 0; ticket < 20; ticket += 1) await newTicket();
    await minutes(20);
    expect(papers()).toHaveLength(20);
    expect(new Set(papers()).size).toBe(20);
  });
});

it('a printer without paper doesn’t keep the tickets from the others', async () => {
  const [first] = await open(OWNER, CASHIER);
  const { nature, clock } = restaurant;
  nature.printer = (device) => (device === first ? 'jams' : 'ok');
  await newTicket();
  await minutes(1);
  await newTicket(TIKKA);
  await clock.advance(2_000);
  expect(papers()).toEqual(['1063: 2 Masala Chai', '1064: 1 Paneer Tikka']);
});

it('a request that hangs holds up no other ticket', async () => {
  await open(OWNER);
  const { nature, clock } = restaurant;
  nature.loses = (step) => {
    const isFirstClaim = step.endsWith('/claim-key');
    if (isFirstClaim) nature.loses = () => null;
    return isFirstClaim ? 'hangs' : null;
  };
  await newTicket();
  await newTicket(TIKKA);
  await clock.advance(3_000);
  expect(papers()).toEqual(['1064: 1 Paneer Tikka']);
  await minutes(1);
  expect(papers()).toHaveLength(2);
});

describe('tickets that waited while all apps were closed', () => {
  it('come newest first, two with each poll', async () => {
    for (const dishes of [CHAI, TIKKA, RASMALAI]) {
      await newTicket(dishes);
      await minutes(1);
    }
    await restaurant.addDevice(OWNER);
    await minutes(1);
    expect(papers()).toEqual(['1065: 1 Rasmalai', '1064: 1 Paneer Tikka', '1063: 2 Masala Chai']);
  });

  it('tell when their dishes were ordered', async () => {
    const order = await newTicket();
    await minutes(25);
    await addition(order, TIKKA);
    await minutes(10);
    const nowMs = restaurant.world.now();
    await restaurant.addDevice(OWNER);
    await minutes(1);
    const ages = restaurant.papers.map(({ orderedAt = 0 }) => Math.round((nowMs - orderedAt) / 60_000));
    expect(ages.sort()).toEqual([10, 35]);
  });

  it.each([
    ['on one paper when the newer ticket holds it all', 'unprinted', ['1063: 1 Paneer Tikka, 1 Rasmalai']],
    ['else the older one first', 'own', ['1063: 1 Paneer Tikka', '1063: 1 Rasmalai']],
  ] as const)('bring what was added to an order %s', async (_name, addOnJobItems, expected) => {
    restaurant.world.options.addOnJobItems = addOnJobItems;
    const [device] = await open(OWNER);
    const order = await newTicket();
    await minutes(1);
    restaurant.devices.pop();
    device?.end();
    await addition(order, TIKKA);
    await restaurant.clock.advance(1_000);
    await addition(order, RASMALAI);
    await restaurant.addDevice(OWNER);
    await minutes(2);
    expect(papers().slice(1)).toEqual(expected);
    expect(restaurant.openJobs()).toEqual([]);
    const reasons = restaurant.world.printJobs.everything().map(({ failureReason }) => failureReason);
    expect(reasons.includes('SUPERSEDED_BY_NEWER_ADD')).toBe(expected.length === 1);
  });
});

describe('a device that another restaurant takes over prints nothing of', () => {
  let device: TicketDevice;

  beforeEach(async () => {
    device = (await open(OWNER))[0]!;
  });
  const takeOver = () => during(device.signIn('theirs'));

  it('what waited to be tried again', async () => {
    const { _id } = await restaurant.guestOrders(CHAI);
    restaurant.nature.printer = () => 'jams';
    expect(await during(isOutBefore(device, _id))).toBe(false);
    await takeOver();
    restaurant.nature.printer = () => 'ok';
    await minutes(2);
    expect(papers()).toEqual([]);
  });

  it('what stood in line at the printer', async () => {
    restaurant.nature.printMs = () => 10_000;
    for (let ticket = 0; ticket < 5; ticket += 1) await newTicket();
    await restaurant.clock.advance(1_000);
    await takeOver();
    await minutes(2);
    expect(papers()).toHaveLength(1);
  });

  it('a push message that comes late', async () => {
    const { world } = restaurant;
    const { send } = world.push;
    const late: (() => void)[] = [];
    world.push.send = (...message) => void late.push(() => send(...message));
    world.events.toRestaurant = () => undefined;
    device.app.stopPrintQueueManager();
    await newTicket();
    await takeOver();
    for (const deliver of late) deliver();
    await minutes(2);
    expect(papers()).toEqual([]);
  });
});

describe('which device prints', () => {
  it('additions and cancellations always, a first ticket only where it prints by itself', async () => {
    await restaurant.addDevice(OWNER, BY_HAND);
    const order = await newTicket();
    await minutes(2);
    expect(papers()).toEqual([]);
    await addition(order, TIKKA);
    await minutes(2);
    await restaurant.cancel(order);
    await minutes(2);
    expect(papers()).toEqual(Array(2).fill('1063: 1 Paneer Tikka'));
    expect(restaurant.papers[1]?.notice).toBe('CANCELLED - DO NOT PREPARE');
  });

  it('none with KOT printing off, and then it asks for no jobs', async () => {
    await restaurant.addDevice(OWNER, { [POS_SETTINGS]: { kotEnabled: false } });
    await newTicket();
    await minutes(2);
    expect(papers()).toEqual([]);
    expect(asked('/print-jobs/*')).toBe(0);
  });

  it('a cook’s prints what staff send to his station, and no guest’s ticket', async () => {
    await open(COOK);
    await newTicket();
    await restaurant.staffOrder([...TIKKA, ...CHAI]);
    await minutes(2);
    expect(papers()).toEqual(['1064: 1 Paneer Tikka']);

    // The cook has it on paper from his own printer, so there it is taken back.
    const order = restaurant.world.orders.everything().find(({ orderNumber }) => orderNumber === '1064');
    await restaurant.cancel(order!._id);
    await minutes(2);
    expect([papers()[1], notices()[1]]).toEqual(['1064: 1 Paneer Tikka', 'CANCELLED - DO NOT PREPARE']);
  });

  it('one that is closed when a push message wakes it', async () => {
    const [device] = await open(OWNER);
    device?.end();
    await newTicket();
    await minutes(1);
    expect(papers()).toHaveLength(1);
    void device?.start();
    await minutes(1);
    expect(papers()).toHaveLength(1);
  });
});

it('a message that names only the job brings the right dishes', async () => {
  const { world } = restaurant;
  const [device] = await open(OWNER);
  const order = await newTicket();
  await minutes(1);
  device?.end();
  const { send } = world.push;
  world.push.send = (id, { printJobId = '' }) => send(id, { type: 'QR_ORDER', printJobId });
  await addition(order, TIKKA);
  await minutes(1);
  expect(papers().slice(1)).toEqual(['1063: 1 Paneer Tikka']);
  expect(restaurant.papers[1]).toMatchObject({ tableName: 'T2', customerName: 'Ravi', extensionNo: 1 });
});

it('tells the kitchen not to prepare what was cancelled', async () => {
  await open(OWNER, CASHIER);
  const order = await newTicket();
  await minutes(1);
  await restaurant.cancel(order);
  await minutes(1);
  expect(papers()).toEqual(['1063: 2 Masala Chai', '1063: 2 Masala Chai']);
  expect(restaurant.papers.map(({ notice, extensionNo }) => [notice, extensionNo])).toEqual([
    [undefined, undefined],
    ['CANCELLED - DO NOT PREPARE', undefined],
  ]);
});

it('warns the kitchen on every ticket of what the guest wrote for the whole order', async () => {
  const { world } = restaurant;
  await open(OWNER, CASHIER);
  const { _id } = await restaurant.guestOrders(CHAI);
  world.orders.patch(world.orders.everything().find((order) => order._id === _id)!, {
    customerNotes: 'Peanut allergy',
  });
  await restaurant.accept(_id);
  await addition(_id, TIKKA);
  await minutes(1);
  expect(restaurant.papers.map(({ customerNotes }) => customerNotes)).toEqual(
    Array(2).fill('Peanut allergy'),
  );
});

describe('a ticket in hand doesn’t wait for what the server can’t tell', () => {
  const NOT_LOADED = 'GUEST NOTE NOT LOADED - CHECK THE ORDER';
  it.each([
    ['the guest’s note, lost on the way', 'GET /orders/', 'lost', [NOT_LOADED]],
    ['the guest’s note, when orders can’t be read', 'GET /orders/', 'broken', [NOT_LOADED]],
    ['the list of jobs', 'GET /print-jobs/', 'broken', ['']],
  ] as const)('%s', async (_what, path, fate, notes) => {
    await open(OWNER, CASHIER);
    restaurant.nature.loses = (step) => (step.startsWith(path) ? fate : null);
    await newTicket();
    await restaurant.clock.advance(3_000);
    expect(restaurant.papers.map(({ customerNotes = '' }) => customerNotes)).toEqual(notes);
    restaurant.nature.loses = () => null;
    await minutes(10);
    expect(papers()).toEqual(['1063: 2 Masala Chai']);
    expect(restaurant.openJobs()).toEqual([]);
  });
});

it.each([
  ['', 0],
  [', also once the clock was set back', 3_600_000],
])('staff are told of a ticket that the server gives to nobody%s', async (_when, setBackMs) => {
  const [device] = (await open(OWNER)) as [TicketDevice];
  restaurant.nature.loses = (step) => (step.endsWith('/claim-key') ? 'broken' : null);
  await newTicket();
  await restaurant.clock.advance(20_000);
  expect(device.dialogs()).toEqual([]);
  device.end();
  const records = 'tavolex-local-print-state-v1';
  const [record] = JSON.parse(device.storage.get(records)!);
  device.storage.set(records, JSON.stringify([{ ...record, updatedAt: record.updatedAt + setBackMs }]));
  void device.start();
  await minutes(5);
  expect(device.dialogs()).toEqual([
    ['QR KOT not printed', expect.stringContaining('The server does not answer')],
  ]);
  restaurant.nature.loses = () => null;
  await minutes(1);
  expect(papers()).toHaveLength(1);
});

it('a device that was halted in the middle of a ticket leaves it to whoever has printed it since', async () => {
  await open(OWNER, CASHIER);
  const { nature } = restaurant;
  let isHalted = false;
  nature.printer = () => (isHalted ? 'ok' : 'jams');
  nature.printMs = () => {
    if (isHalted) return 800;
    isHalted = true;
    return 240_000;
  };
  await newTicket();
  await minutes(10);
  expect(papers()).toEqual(['1063: 2 Masala Chai']);
  expect(restaurant.openJobs()).toEqual([]);
});

it('a ticket comes by itself after an hour in which neither printer nor network were there', async () => {
  const [device] = await open(OWNER, CASHIER);
  const { nature } = restaurant;
  nature.printer = () => 'off';
  await newTicket();
  await minutes(30);
  nature.loses = () => 'lost';
  await minutes(30);
  expect(device?.dialogs()).toHaveLength(1);
  nature.printer = () => 'ok';
  nature.loses = () => null;
  await minutes(1);
  expect(papers()).toEqual(['1063: 2 Masala Chai']);
});

describe('staff', () => {
  it('print an order before they accept it, and it comes out once', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    const print = () => during(isOutBefore(device, _id));
    expect([await print(), await print()]).toEqual([true, true]);
    await restaurant.accept(_id);
    await minutes(5);
    expect(papers()).toHaveLength(1);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('accept late what they have printed, and no other device prints it again', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    const print = () => during(isOutBefore(device, _id));
    expect(await print()).toBe(true);
    await minutes(4);
    expect(await print()).toBe(true);
    restaurant.nature.loses = (step) => (step.endsWith('/success') ? 'lost' : null);
    await restaurant.accept(_id);
    await minutes(1);
    expect(papers()).toHaveLength(1);
  });

  it('who were told that it failed ask again: rejected meanwhile, it isn’t cooked', async () => {
    const [device] = await open(OWNER);
    const { nature } = restaurant;
    const { _id } = await restaurant.guestOrders(CHAI);
    nature.printer = () => 'jams';
    expect(await during(isOutBefore(device, _id))).toBe(false);
    await restaurant.cancel(_id);
    nature.printer = () => 'ok';
    await minutes(3);
    expect(papers()).toEqual([]);
    // The screen has told them already.
    expect(device?.dialogs()).toEqual([]);
  });

  it.each([
    ['', ''],
    [', though the server doesn’t answer its claim', '/claim-key'],
    [', though the app ends before it can report that', '/success'],
  ])(
    'print by hand what the printer had refused, and it doesn’t come by itself too%s',
    async (_when, lost) => {
      const [device] = await open(OWNER);
      const { nature } = restaurant;
      nature.printer = () => 'off';
      const order = await newTicket();
      await restaurant.clock.advance(14_000);
      nature.printer = () => 'ok';
      nature.loses = (step) => (lost && step.endsWith(lost) ? 'lost' : null);
      const reprint = device!.app.printQrOrderKotById(order, { mode: 'new' });
      expect(await during(reprint)).toBe(true);
      nature.loses = () => null;
      if (lost === '/success') void device!.start();
      await minutes(3);
      expect(papers()).toHaveLength(1);
      expect(restaurant.openJobs()).toEqual([]);
    },
  );

  it.each(['its order', 'the ticket itself'])(
    'are told when %s can’t be printed by hand, and it comes by itself later',
    async (what) => {
      const [device] = await open(OWNER);
      restaurant.nature.printer = () => 'off';
      const orderId = await newTicket();
      await restaurant.clock.advance(13_000);
      const [{ dispatchKey }] = restaurant.openJobs() as [PrintJob];
      const { printQrOrderKotById, runQrKotPrint } = device!.app;
      const byHand =
        what === 'its order'
          ? printQrOrderKotById(orderId, { mode: 'new' })
          : runQrKotPrint({ dispatchKey, orderId, lines: CHAI, force: true });
      expect(await during(byHand)).toBe(false);
      restaurant.nature.printer = () => 'ok';
      await minutes(3);
      expect(papers()).toHaveLength(1);
    },
  );

  it('print by hand while the ticket itself is tried: nobody hears of a failure, and no other device prints it', async () => {
    const devices = await open(OWNER, CASHIER);
    const { nature, clock } = restaurant;
    nature.printer = () => 'off';
    const order = await newTicket();
    await clock.advance(400);
    nature.printer = () => 'ok';
    nature.printMs = () => 25_000;
    void devices[0]!.app.printQrOrderKotById(order, { mode: 'new' });
    await minutes(5);
    expect(papers()).toHaveLength(1);
    expect(devices.flatMap((device) => device.dialogs())).toEqual([]);
  });

  it('print by hand what stands in a long line at the printer, and it comes once', async () => {
    const [device] = await open(OWNER);
    restaurant.nature.printMs = () => 5_000;
    const orders: string[] = [];
    for (let ticket = 0; ticket < 12; ticket += 1) orders.push(await newTicket());
    await restaurant.clock.advance(1_000);
    void device!.app.printQrOrderKotById(orders.at(-1)!, { mode: 'new' });
    await minutes(5);
    expect(papers()).toHaveLength(12);
    expect(new Set(papers()).size).toBe(12);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('get a paper each time they ask for one, without what nobody has accepted yet', async () => {
    const [device] = await open(OWNER);
    const order = await newTicket();
    await minutes(1);
    await restaurant.guestAdds(order, TIKKA);
    const print = (mode: 'new' | 'delta') => during(device!.app.printQrOrderKotById(order, { mode }));
    expect([await print('new'), await print('new')]).toEqual([true, true]);
    expect(papers()).toEqual(Array(3).fill('1063: 2 Masala Chai'));
  });

  it('get a printed addition again by the button of its notification, on whichever device', async () => {
    const devices = await open(OWNER, CASHIER);
    const order = await newTicket();
    await addition(order, TIKKA);
    await minutes(1);
    const [job] = restaurant.world.printJobs.everything().slice(-1);
    const lines = job!.ownItems;
    const request = { ...job, kotType: 'ADD', printJobId: job!._id, lines, force: true };
    for (const { app } of devices) {
      expect(await during(app.handleServerKotPrintRequest(request))).toBe('printed');
    }
    expect(papers().slice(1)).toEqual(Array(3).fill('1063: 1 Paneer Tikka'));
  });

  it('get what waits by the button of a kitchen’s card, and the same again when they tap it again', async () => {
    const cook = await restaurant.addDevice(COOK, {
      'tavolex-printer-prefs-v1': {
        kitchenPrinter: { id: 'k', address: 'tcp://k' },
        kitchenAutoPrint: false,
      },
    });
    await restaurant.staffOrder(TIKKA);
    await minutes(1);
    expect(papers()).toEqual([]);
    const [{ dispatchKey, orderId, orderNumber }] = restaurant.openJobs() as [PrintJob];
    const card = { dispatchKey, orderId, orderNumber, lines: TIKKA, force: true };
    for (const _tap of [1, 2]) expect(await during(cook.app.runQrKotPrint(card))).toBe(true);
    expect(papers()).toEqual(Array(2).fill('1063: 1 Paneer Tikka'));
    expect(notices()).toEqual([undefined, AGAIN]);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('get one paper by the button of a card, at whatever moment of the ticket’s own tries', async () => {
    const [cook] = await open(COOK);
    const { nature, clock } = restaurant;
    const moments = [11, 12, 13, 14, 15, 16, 17];
    for (const second of moments) {
      nature.printer = () => 'off';
      await restaurant.staffOrder(TIKKA);
      await clock.advance(second * 1_000 + 300);
      nature.printer = () => 'ok';
      const [{ dispatchKey, orderId, orderNumber }] = restaurant.openJobs() as [PrintJob];
      const card = { dispatchKey, orderId, orderNumber, lines: TIKKA, force: true };
      expect(await during(cook!.app.runQrKotPrint(card))).toBe(true);
      await minutes(1);
    }
    expect(papers()).toHaveLength(moments.length);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('are told when a reprint fails, and it doesn’t come out later beside the next one', async () => {
    const [device] = await open(OWNER);
    const order = await newTicket();
    await minutes(1);
    restaurant.nature.printer = () => 'jams';
    const reprint = device!.app.printQrOrderKotById(order, { mode: 'new' });
    expect(await during(reprint)).toBe(false);
    restaurant.nature.printer = () => 'ok';
    await minutes(3);
    expect(papers()).toHaveLength(1);
  });
});

describe('before an order is accepted, staff print', () => {
  const ahead = (device: TicketDevice | undefined, id: string) => during(isOutBefore(device, id), 15_000);
  const byHand = (device: TicketDevice | undefined, id: string, mode: 'new' | 'delta' = 'new') =>
    during(device!.app.printQrOrderKotById(id, { mode }));
  const cancelled = () => restaurant.papers.filter(({ notice }) => notice).map(textOfPaper);

  it('its first ticket, but none for an addition: that comes by itself, on whichever device', async () => {
    const [first, second] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    expect(await ahead(first, _id)).toBe(true);
    await restaurant.accept(_id);
    await restaurant.guestAdds(_id, TIKKA);
    for (const device of [first, second]) expect(await ahead(device, _id)).toBe(true);
    expect(papers()).toEqual(['1063: 2 Masala Chai']);
    await restaurant.accept(_id);
    await minutes(5);
    expect(papers()).toEqual(['1063: 2 Masala Chai', '1063: 1 Paneer Tikka']);
  });

  it('one ticket when two devices accept at once, and both go on', async () => {
    const devices = await open(OWNER, CASHIER);
    restaurant.nature.printMs = () => 3_000;
    const { _id } = await restaurant.guestOrders(CHAI);
    const accepting = devices.map(async (device) => {
      const isReady = await isOutBefore(device, _id);
      if (isReady) void restaurant.accept(_id);
      return isReady;
    });
    expect(await during(Promise.all(accepting), 15_000)).toEqual([true, true]);
    await minutes(5);
    expect(papers()).toEqual(['1063: 2 Masala Chai']);
  });

  it.each([
    ['', () => undefined],
    [', though the app was ended meanwhile', (device: TicketDevice) => device.end()],
  ])('what is rejected then: the kitchen is told not to prepare it%s', async (_when, end) => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    expect(await ahead(device, _id)).toBe(true);
    end(device!);
    await restaurant.cancel(_id);
    if (!device?.isRunning) void device?.start();
    await minutes(5);
    expect([papers().length, cancelled()]).toEqual([2, ['1063: 2 Masala Chai']]);
    expect(restaurant.papers[1]).toMatchObject({ notice: 'CANCELLED - DO NOT PREPARE', tableName: 'T2' });
  });

  it('by hand what counts as its ticket, however late and by whom it is accepted', async () => {
    const [, waiter] = [await open(OWNER, CASHIER), await restaurant.addDevice(WAITER, BY_HAND)];
    const { _id } = await restaurant.guestOrders(CHAI);
    expect([await byHand(waiter, _id), await byHand(waiter, _id)]).toEqual([true, true]);
    await minutes(6);
    await restaurant.accept(_id);
    await minutes(6);
    expect(papers()).toEqual(Array(2).fill('1063: 2 Masala Chai'));
    await restaurant.guestAdds(_id, TIKKA);
    expect(await byHand(waiter, _id, 'delta')).toBe(true);
    await minutes(6);
    await restaurant.accept(_id);
    await minutes(6);
    expect(papers().slice(2)).toEqual(['1063: 1 Paneer Tikka']);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('an addition by hand that is refused: only that isn’t prepared', async () => {
    const [device] = await open(OWNER, CASHIER);
    const order = await newTicket();
    await restaurant.guestAdds(order, TIKKA);
    expect(await byHand(device, order, 'delta')).toBe(true);
    await restaurant.reject(order);
    await minutes(3);
    expect([papers().length, cancelled()]).toEqual([3, ['1063: 1 Paneer Tikka']]);
  });

  const shownOrder = (id: string) => {
    const order = restaurant.world.orders.everything().find(({ _id }) => _id === id);
    return JSON.parse(JSON.stringify(order));
  };

  it('its first ticket as soon as a slow line has given it to them', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    restaurant.nature.latencyMs = () => 1_500;
    void device!.app.printQrOrderKotOnAccept(_id, shownOrder(_id));
    await restaurant.clock.advance(4_500);
    expect([papers(), notices()]).toEqual([['1063: 2 Masala Chai'], [undefined]]);
  });

  it('its first ticket by hand, without a warning though the line is slow', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    restaurant.nature.latencyMs = () => 900;
    await during(device!.app.printQrOrderKotById(_id, { mode: 'new' }), 15_000);
    expect([papers(), notices()]).toEqual([['1063: 2 Masala Chai'], [undefined]]);
  });

  it.each([true, false])(
    'an order by hand without a network: a warning only where tickets print by themselves (%s)',
    async (isAutomatic) => {
      const [device] = await open(OWNER);
      device!.app.usePosSettingsStore.getState().setGuestTicketsOff(!isAutomatic);
      const { _id } = await restaurant.guestOrders(CHAI);
      device!.setOnline(false);
      await during(device!.app.printQrOrderKotById(_id, { mode: 'new', shown: shownOrder(_id) }));
      expect(notices()).toEqual([isAutomatic ? 'MAY BE PRINTED TWICE - COOK ONCE' : undefined]);
    },
  );

  it.each([
    ['an order', 'without a network', 500],
    ['an order', 'though the server doesn’t answer', 10_000],
    ['an addition', 'without a network', 500],
  ])('%s %s, and this device doesn’t print it a second time', async (what, when, withinMs) => {
    const [device] = await open(OWNER);
    const { _id } = await restaurant.guestOrders(CHAI);
    const isAddition = what === 'an addition';
    if (isAddition) {
      await restaurant.accept(_id);
      await minutes(1);
      await restaurant.guestAdds(_id, TIKKA);
    }
    const shown = shownOrder(_id);
    const { printAdditionUnheard, printQrOrderKotOnAccept } = device!.app;
    if (when === 'without a network') device!.setOnline(false);
    else restaurant.nature.loses = (step) => (step.includes(' /') ? 'hangs' : null);
    void (isAddition ? printAdditionUnheard(shown) : printQrOrderKotOnAccept(_id, shown));
    await restaurant.clock.advance(withinMs + restaurant.nature.printMs());
    expect([papers().at(-1), notices().at(-1)]).toEqual([
      isAddition ? '1063: 1 Paneer Tikka' : '1063: 2 Masala Chai',
      'MAY BE PRINTED TWICE - COOK ONCE',
    ]);
    const count = papers().length;
    restaurant.nature.loses = () => null;
    await restaurant.accept(_id);
    device!.setOnline(true);
    await minutes(5);
    expect([papers().length, restaurant.openJobs()]).toEqual([count, []]);
  });

  it('nothing while the printer is off, and hear of it soon, though the line is lost meanwhile', async () => {
    const [device] = await open(OWNER);
    const { _id } = await restaurant.guestOrders(CHAI);
    restaurant.nature.printer = () => 'off';
    let answer: unknown;
    void device!.app.printQrOrderKotOnAccept(_id, shownOrder(_id)).then((order) => {
      answer = order;
    });
    await restaurant.clock.advance(300);
    restaurant.nature.loses = (step) => (step.includes(' /') ? 'hangs' : null);
    await restaurant.clock.advance(8_000);
    expect(answer).toBeNull();
  });

  it('an order without a network, while another device prints it with what the guest has added since', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    device!.setOnline(false);
    await during(device!.app.printQrOrderKotOnAccept(_id, shownOrder(_id)));
    await restaurant.guestAdds(_id, TIKKA);
    restaurant.nature.printMs = () => 20_000;
    await restaurant.accept(_id);
    await restaurant.clock.advance(3_000);
    device!.setOnline(true);
    await minutes(5);
    expect(papers()).toEqual(['1063: 2 Masala Chai', '1063: 2 Masala Chai, 1 Paneer Tikka']);
    expect(notices()).toEqual(['MAY BE PRINTED TWICE - COOK ONCE', undefined]);
  });

  it('an addition without a network, and what the guest adds until the line is back comes alone', async () => {
    const [device] = await open(OWNER);
    const orderId = await newTicket();
    await minutes(1);
    await restaurant.guestAdds(orderId, TIKKA);
    device!.setOnline(false);
    await during(device!.app.printAdditionUnheard(shownOrder(orderId)));
    await restaurant.guestAdds(orderId, RASMALAI);
    await restaurant.accept(orderId);
    device!.setOnline(true);
    await minutes(5);
    expect(papers().slice(1)).toEqual(['1063: 1 Paneer Tikka', '1063: 1 Rasmalai']);
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('its ticket, and on a slow line an addition doesn’t wait until the server has counted it', async () => {
    const [device] = await open(OWNER);
    restaurant.nature.latencyMs = () => 1_500;
    const { _id } = await restaurant.guestOrders(CHAI);
    expect(await ahead(device, _id)).toBe(true);
    await restaurant.accept(_id);
    await restaurant.clock.advance(4_000);
    await addition(_id, TIKKA);
    await restaurant.clock.advance(10_000);
    expect(papers()).toEqual(['1063: 2 Masala Chai', '1063: 1 Paneer Tikka']);
    await minutes(2);
    expect([papers().length, restaurant.openJobs()]).toEqual([2, []]);
    expect(asked('/print-jobs/*/success')).toBe(2);
  });

  it('its ticket, and a server that is away then isn’t asked for it all the time', async () => {
    const [device] = await open(OWNER);
    const { nature, clock } = restaurant;
    nature.latencyMs = (step) => (step === 'event' ? 100 : 1_500);
    const { _id } = await restaurant.guestOrders(CHAI);
    expect(await ahead(device, _id)).toBe(true);
    await restaurant.accept(_id);
    await clock.advance(1_000);
    let claims = 0;
    nature.latencyMs = (step) => (step === 'event' ? 100_000 : 500);
    nature.loses = (step) => {
      if (step.endsWith('/claim-key')) claims += 1;
      return /^(GET|POST) /.test(step) ? 'lost' : null;
    };
    await clock.advance(90_000);
    expect(claims).toBeLessThan(7);
    nature.loses = () => null;
    await minutes(3);
    expect([papers(), restaurant.openJobs()]).toEqual([['1063: 2 Masala Chai'], []]);
  });

  it('and what the guest has added until the acceptance comes out too, once', async () => {
    const [device] = await open(OWNER, CASHIER);
    const { _id } = await restaurant.guestOrders(CHAI);
    await restaurant.guestAdds(_id, RASMALAI);
    expect(await ahead(device, _id)).toBe(true);
    await restaurant.guestAdds(_id, TIKKA);
    await restaurant.accept(_id);
    await minutes(5);
    expect(papers()).toEqual(['1063: 2 Masala Chai, 1 Rasmalai', '1063: 1 Paneer Tikka']);
    expect(restaurant.openJobs()).toEqual([]);
  });
});

it('a ticket whose dishes are all on paper says so, whichever device has printed them and how', async () => {
  const [owner, cashier] = await open(OWNER, CASHIER);
  const byHand = (device = owner, mode: 'new' | 'delta' = 'new') =>
    during(device!.app.printQrOrderKotById(orderId, { mode }));
  const orderId = await newTicket();
  await minutes(1);
  for (const device of [owner, cashier]) expect(await byHand(device)).toBe(true);
  expect(notices()).toEqual([undefined, AGAIN, AGAIN]);

  // One more of the same dish is news, on its own ticket and on the whole one that is printed in its place.
  restaurant.nature.printer = () => 'off';
  await addition(orderId, [{ name: 'Masala Chai', quantity: 1 }]);
  await minutes(1);
  restaurant.nature.printer = () => 'ok';
  await byHand(cashier);
  await minutes(5);
  await byHand(owner, 'delta');
  await restaurant.cancel(orderId);
  await minutes(5);
  expect(papers().slice(3)).toEqual([
    '1063: 2 Masala Chai, 1 Masala Chai',
    '1063: 1 Masala Chai',
    '1063: 2 Masala Chai, 1 Masala Chai',
  ]);
  expect(notices().slice(3)).toEqual(['REPLACES THE EARLIER TICKET', AGAIN, 'CANCELLED - DO NOT PREPARE']);
  expect(new Set(restaurant.papers.map(({ tokenNumber }) => tokenNumber)).size).toBe(1);
});

it('so does one that staff ask for while it is just coming out of the printer', async () => {
  const [device] = await open(OWNER);
  const { nature, clock } = restaurant;
  nature.printer = () => 'off';
  const orderId = await newTicket();
  await clock.advance(700);
  nature.printer = () => 'ok';
  nature.printMs = () => 3_000;
  expect(await during(device!.app.printQrOrderKotById(orderId, { mode: 'new' }), 20_000)).toBe(true);
  expect(notices()).toEqual([undefined, AGAIN]);
});

it('so does one that another device has printed by hand while its own printer was off', async () => {
  const [owner, waiter] = await open(OWNER, WAITER);
  const isOff = (device: unknown) => device === owner;
  restaurant.nature.printer = (device) => (isOff(device) ? 'off' : 'ok');
  waiter!.app.usePosSettingsStore.setState({ autoPrintKot: false });
  const orderId = await newTicket();
  await minutes(1);
  const order = restaurant.world.orders.everything().find(({ _id }) => _id === orderId)!;
  const { printDineInKotAsync } = waiter!.app;
  const byHand = { lines: order.items, orderKey: orderId, orderLabel: '', kotTrigger: 'manual' } as const;
  await during(printDineInKotAsync(byHand));
  restaurant.nature.printer = () => 'ok';
  await minutes(1);
  expect(restaurant.papers.map(({ device, notice }) => [device, notice])).toEqual([
    [waiter, undefined],
    [owner, AGAIN],
  ]);
});

it.each([true, false])(
  'on a slow line one that another device may have printed says so, but only where tickets print by themselves (%s)',
  async (isAutomatic) => {
    const [owner] = await open(OWNER);
    const orderId = await newTicket();
    await minutes(1);
    const [cashier] = await open(CASHIER);
    cashier!.app.usePosSettingsStore.getState().setGuestTicketsOff(!isAutomatic);
    restaurant.nature.latencyMs = () => 900;
    await during(cashier!.app.printQrOrderKotById(orderId, { mode: 'new' }), 15_000);
    expect(restaurant.papers.map(({ device, notice }) => [device, notice])).toEqual([
      [owner, undefined],
      [cashier, isAutomatic ? 'MAY BE PRINTED TWICE - COOK ONCE' : undefined],
    ]);
  },
);

it('an order’s first ticket is news, though more of the same dish has come out before it', async () => {
  const order = await newTicket();
  await minutes(1);
  await addition(order, CHAI);
  await open(OWNER);
  expect(restaurant.papers.map(({ extensionNo }) => extensionNo)).toEqual([1, undefined]);
  expect(notices()).toEqual([undefined, undefined]);
});

it.each(['fast', 'restaurant', 'minimal'])(
  'in the mode "%s" the first paper has no mark, also where answers take 3 s',
  async (mode) => {
    const [till] = await open(CASHIER);
    till!.app.usePosSettingsStore.getState().applyPreset(mode);
    restaurant.nature.latencyMs = () => 1_500;
    const orderId = await newTicket();
    await minutes(1);
    const order = restaurant.world.orders.everything().find(({ _id }) => _id === orderId)!;
    await during(till!.app.printOnlineOrderKot(order), 30_000);
    expect(notices()).toEqual(mode === 'minimal' ? [undefined] : [undefined, AGAIN]);
  },
);

it('a ticket printed without a network says that another device may print it too', async () => {
  const [owner, cashier] = await open(OWNER, CASHIER);
  const { _id } = await restaurant.guestOrders(CHAI, { via: 'store' });
  const order = restaurant.world.orders.everything().find((one) => one._id === _id)!;
  owner!.setOnline(false);
  await during(owner!.app.printOnlineOrderKot({ ...order, status: 'confirmed', sendToKitchen: true }));
  await restaurant.accept(_id);
  await minutes(2);
  expect(restaurant.papers.map(({ device }) => device === cashier)).toEqual([false, true]);
  expect(notices()).toEqual(['MAY BE PRINTED TWICE - COOK ONCE', undefined]);
});

it('a guest’s order that is cancelled while its ticket waits for a lost answer isn’t cooked', async () => {
  await open(OWNER);
  const { _id } = await restaurant.guestOrders(CHAI);
  const { nature } = restaurant;
  nature.loses = (step) => {
    const isMeant = step.startsWith('reply to GET /orders/');
    if (isMeant) nature.loses = () => null;
    return isMeant ? 'hangs' : null;
  };
  await restaurant.accept(_id);
  await restaurant.clock.advance(3_000);
  await restaurant.cancel(_id);
  await minutes(1);
  expect([papers().length, notices()[0]]).toEqual([1, 'CANCELLED - DO NOT PREPARE']);
});

async function openInTwoKitchens(): Promise<[TicketDevice, TicketDevice]> {
  const tills: TicketDevice[] = [];
  for (const [person, address] of [
    [OWNER, 'tcp://one'],
    [CASHIER, 'tcp://other'],
  ] as const) {
    const kitchenPrinter = { id: address, address, name: address };
    tills.push(await restaurant.addDevice(person, { 'tavolex-printer-prefs-v1': { kitchenPrinter } }));
  }
  return tills as [TicketDevice, TicketDevice];
}

it('dishes are taken back in the kitchen that has their ticket', async () => {
  const [one, other] = await openInTwoKitchens();
  const cancelled = async (till: TicketDevice, table: number, meanwhile = () => {}) => {
    till.sendFromTable(seedId('tables', table), samosa());
    await minutes(0.5);
    meanwhile();
    await restaurant.cancel(restaurant.world.orders.everything().at(-1)!._id);
    await minutes(0.5);
    return restaurant.papers.splice(0).map(({ device }) => device);
  };
  expect([await cancelled(one, 1), await cancelled(other, 2)]).toEqual([
    [one, one],
    [other, other],
  ]);
  // Its till is off: it is better told elsewhere than nowhere.
  expect(await cancelled(one, 3, () => void restaurant.switchOff(one))).toEqual([one, other]);
});

it('so is a dish of an order that the other kitchen has begun', async () => {
  const [one, other] = await openInTwoKitchens();
  let switchOn = restaurant.switchOff(other);
  const orderId = await newTicket(SAMOSA);
  await minutes(0.5);
  switchOn();
  switchOn = restaurant.switchOff(one);
  await addition(orderId, TIKKA);
  await minutes(0.5);
  switchOn();
  await minutes(0.5);
  await restaurant.guestWants(orderId, { ...TIKKA[0]!, quantity: 0 });
  await minutes(0.5);
  expect(restaurant.papers.map(({ device }) => device)).toEqual([one, other, other]);
});

it('a guest and a waiter order the same dish in the same moment: neither ticket seems to be the other once more', async () => {
  const [till] = (await open(CASHIER)) as [TicketDevice];
  for (const { settings } of restaurant.world.restaurants.everything())
    settings.qrOrderMode = 'SINGLE_ORDER_PER_TABLE';
  const tableId = seedId('tables', 1);
  till.sendFromTable(tableId, restaurant.world.dishes.everything().slice(0, 1));
  await minutes(0.5);
  const { _id } = restaurant.world.orders.everything().at(-1)!;
  await restaurant.guestAdds(_id, [{ name: 'Samosa', quantity: 1 }]);
  await restaurant.accept(_id);
  await restaurant.clock.advance(200);
  till.sendFromTable(tableId, samosa());
  await minutes(0.5);
  expect(notices()).toEqual([undefined, undefined, undefined]);
});

it('the dishes that are new, where none are: the whole order comes, and says that it is printed again', async () => {
  const [till] = (await open(CASHIER)) as [TicketDevice];
  for (const { settings } of restaurant.world.restaurants.everything())
    settings.qrOrderMode = 'SINGLE_ORDER_PER_TABLE';
  const { _id } = await restaurant.guestOrders(SAMOSA, { tableNumber: '1' });
  await restaurant.accept(_id);
  await minutes(0.5);
  till.sendFromTable(seedId('tables', 1), samosa());
  await minutes(0.5);
  await during(till.app.printQrOrderKotById(_id, { mode: 'delta' }));
  expect(papers().at(-1)).toBe('1063: 1 Samosa, 1 Samosa');
  expect(notices()).toEqual([undefined, undefined, AGAIN]);
});

describe('a table that is freed on a dead line', () => {
  /** The till prints at once that nothing is to be prepared. */
  async function freeOnDeadLine(till: TicketDevice): Promise<void> {
    await minutes(0.5);
    const order = restaurant.world.orders.everything().at(-1)!;
    const row = restaurant.world.tables.everything().find(({ _id }) => _id === order.table?._id)!;
    restaurant.nature.loses = (step) => (step.includes(' /') ? 'hangs' : null);
    till.app.device.set('dialogs.answer', 'Free table');
    const table = { row: { ...row, currentOrder: order }, orders: [order] };
    void till.app.work().freeTableWithoutBill(table, () => {});
    await restaurant.clock.advance(12_000);
    expect(notices()).toEqual([undefined, 'CANCELLED - DO NOT PREPARE']);
    restaurant.nature.loses = () => null;
  }

  afterEach(() => {
    expect(restaurant.world.orders.everything().at(-1)?.status).toBe('cancelled');
    expect(restaurant.openJobs()).toEqual([]);
  });

  it('is taken back soon, and not once more when the line is back', async () => {
    const [till] = await openInTwoKitchens();
    till.sendFromTable(seedId('tables', 1), samosa());
    await freeOnDeadLine(till);
    // The other till hears of it first.
    till.liveLine.connected = false;
    restaurant.world.push.send = () => undefined;
    till.cutOff(false);
    await minutes(2);
    expect(papers()).toHaveLength(2);
  });

  it('is taken back once more only by the cook’s device that has printed its dishes', async () => {
    const [till, cook] = await open(CASHIER, COOK);
    const phone = await restaurant.addDevice(WAITER, { 'tavolex-printer-prefs-v1': {} });
    phone.sendFromTable(seedId('tables', 1), samosa());
    await freeOnDeadLine(till!);
    till!.cutOff(false);
    await minutes(2);
    expect(restaurant.papers.map(({ device }) => device)).toEqual([cook, till, cook]);
  });
});

it('a cancelled order’s ticket never asks the kitchen to cook', async () => {
  const [owner] = await open(OWNER);
  const orderId = await newTicket();
  await minutes(1);
  await restaurant.cancel(orderId);
  await minutes(1);
  const order = restaurant.world.orders.everything().find(({ _id }) => _id === orderId)!;
  await during(owner!.app.printOnlineOrderKot(order));
  const cancelled = 'CANCELLED - DO NOT PREPARE';
  expect(notices()).toEqual([undefined, cancelled, cancelled]);
});

it('what was cooked from the board while the printer was off isn’t printed when it is on again', async () => {
  await open(OWNER, COOK);
  const { nature, openJobs, ready } = restaurant;
  nature.printer = () => 'off';
  const ofGuest = await newTicket(TIKKA);
  await restaurant.staffOrder(TIKKA);
  await minutes(5);
  await ready(ofGuest);
  await addition(ofGuest, RASMALAI);
  // This tap counts for dishes that came the moment before, too: nobody has cooked them yet.
  await restaurant.staffOrder(SAMOSA);
  for (const { orderId } of openJobs()) if (orderId !== ofGuest) await ready(orderId);
  await minutes(2);
  nature.printer = () => 'ok';
  await minutes(2);
  expect(papers().sort()).toEqual(['1063: 1 Rasmalai', '1065: 1 Samosa']);
  expect(openJobs()).toEqual([]);
});

it('an addition that came just before its order was marked ready is printed, for the cook may not have seen it', async () => {
  await open(OWNER, COOK);
  restaurant.nature.printer = () => 'off';
  const orderId = await newTicket(TIKKA);
  await minutes(5);
  await addition(orderId, RASMALAI);
  await restaurant.ready(orderId);
  await minutes(3);
  await restaurant.serve(orderId);
  restaurant.nature.printer = () => 'ok';
  await minutes(2);
  expect(papers()).toEqual(['1063: 1 Rasmalai']);
  expect(notices()).toEqual(['MAY BE COOKED - CHECK THE ORDER']);
  expect(restaurant.openJobs()).toEqual([]);
});

it('a ticket says for when it is, what the guest holds, and all that is to be known', async () => {
  await open(OWNER, CASHIER);
  const { _id } = await restaurant.guestOrders(CHAI, { via: 'counter', customerNotes: 'Peanut allergy' });
  const scheduledAt = new Date(restaurant.clock.nowMs + 26 * 3_600_000).toISOString();
  const later = await restaurant.guestOrders(TIKKA, { via: 'store', orderType: 'pre-order', scheduledAt });
  for (const id of [_id, later._id]) await restaurant.accept(id);
  await minutes(1);
  const [now, ahead] = restaurant.papers;
  const token = restaurant.world.orders.everything().find((order) => order._id === _id)?.tokenNumber;
  expect(token).toMatch(/^A\d+$/);
  expect(now).toMatchObject({ tokenNumber: token, customerNotes: 'Peanut allergy' });
  expect(ahead).toMatchObject({ tableName: 'Pre-order', dueAt: printedDueTime(scheduledAt) });
});

it('asks for jobs once a minute while nothing happens', async () => {
  await open(OWNER);
  await minutes(5);
  const before = asked('/print-jobs/pending');
  await minutes(10);
  expect(asked('/print-jobs/pending') - before).toBe(10);
});
