import { openRestaurant, type Restaurant, textOfPaper } from '@/testing/devices/restaurant';
import type { TicketDevice } from '@/testing/devices/ticketDevice';

const OWNER = 1;
const CHAI = [{ name: 'Masala Chai', quantity: 2 }];

let restaurant: Restaurant;
let device: TicketDevice;
let orderId: string;

const papers = () => restaurant.papers.map(textOfPaper);
const seconds = (count: number) => restaurant.clock.advance(count * 1_000);

/** The notification as the push message made it. */
function notificationOf(id: string) {
  const job = restaurant.world.printJobs.everything().find((one) => one.orderId === id);
  return { orderId: id, printJobId: job?._id ?? '', tableName: '2', kotPayload: '' };
}

/** The ticket doesn't come by itself: staff print it from the notification. */
beforeEach(async () => {
  restaurant = await openRestaurant();
  device = await restaurant.addDevice(OWNER, { 'tavolex-pos-settings-v2': { autoPrintKot: false } });
  await seconds(30);
  const order = await restaurant.guestOrders(CHAI);
  orderId = order._id;
  await restaurant.accept(orderId);
  await seconds(5);
  expect(papers()).toEqual([]);
});

test('"Print now" prints the waiting ticket once, and settles it', async () => {
  void device.app.handleQrNotificationAction({ ...notificationOf(orderId), action: 'print_now' });
  await seconds(60);
  expect(papers()).toEqual([expect.stringContaining('2 Masala Chai')]);
  expect(restaurant.openJobs()).toEqual([]);
});

test('a printer that jams first leads to one paper, not to one for each road', async () => {
  let tries = 0;
  restaurant.nature.printer = () => {
    tries += 1;
    return tries > 5 ? 'ok' : 'jams';
  };
  void device.app.handleQrNotificationAction({ ...notificationOf(orderId), action: 'print_now' });
  await seconds(180);
  expect(papers()).toHaveLength(1);
});

test('a settled ticket comes again when staff ask for it', async () => {
  const action = { ...notificationOf(orderId), action: 'print_now' } as const;
  for (let paper = 1; paper <= 2; paper += 1) {
    void device.app.handleQrNotificationAction(action);
    await seconds(30);
    expect(papers()).toHaveLength(paper);
  }
});

test.each([
  ['that waits', {}],
  ['that the server has settled', { printJobId: 'gone' }],
])('staff are told when a ticket %s doesn’t come out, each time', async (_, changes) => {
  restaurant.nature.printer = () => 'jams';
  const action = { ...notificationOf(orderId), ...changes, action: 'print_now' } as const;
  for (let tap = 1; tap <= 2; tap += 1) {
    void device.app.handleQrNotificationAction(action);
    await seconds(45);
    expect(device.dialogs().map(([title]) => title)).toEqual(Array(tap).fill('KOT not printed'));
  }
});

test('the tap that opened the closed app leads to its order', async () => {
  const { PrinterBridge, installQrNotificationActionHandlers, setScreenOpener, usePosUiStore } = device.app;
  const opened: string[] = [];
  setScreenOpener((name) => opened.push(name) > 0);
  const tap = { ...notificationOf(orderId), action: 'view_order' } as const;
  jest.spyOn(PrinterBridge, 'consumePendingQrNotificationAction').mockResolvedValueOnce(tap);
  const stop = installQrNotificationActionHandlers();
  await seconds(1);
  expect(opened).toEqual(['Orders']);
  expect(usePosUiStore.getState().pendingQrOrdersNav).toEqual({ orderId, tableName: '2' });
  stop();
});

test('an order that has to wait for a form is forgotten after a while', async () => {
  const { setScreenOpener, usePosUiStore } = device.app;
  const asked = () => usePosUiStore.getState().pendingQrOrdersNav;
  setScreenOpener(() => false);
  const tap = () =>
    device.app.handleQrNotificationAction({ ...notificationOf(orderId), action: 'view_order' });
  await tap();
  await seconds(600);
  await tap();
  await seconds(600);
  expect(asked()).toMatchObject({ orderId });
  await seconds(600);
  expect(asked()).toBeNull();
});
