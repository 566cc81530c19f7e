import { fixedRandom } from '@sandbox/core/seeding';
import { type Dish, openRestaurant, type Restaurant, type Ticket } from '@/testing/devices/restaurant';

const TICKETS = Number(process.env.TICKETS ?? 1_000);
const SEED = Number(process.env.SEED ?? 7);
const DISHES = ['Masala Chai', 'Paneer Tikka', 'Rasmalai', 'Water Bottle', 'Gulab Jamun'];

/** How often each dish of each order is on the papers. */
function portions(papers: readonly Ticket[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const { orderNumber, items } of papers) {
    for (const { name, quantity } of items) {
      const dish = `${orderNumber} ${name}`;
      counts.set(dish, (counts.get(dish) ?? 0) + quantity);
    }
  }
  return counts;
}

function compare({ world, papers }: Restaurant, orderIds: readonly string[]) {
  const printed = portions(papers);
  // Nobody cooks by a ticket that says so.
  const asNews = portions(papers.filter(({ notice }) => notice !== 'PRINTED AGAIN'));
  const hidden = portions(papers.filter(({ isHidden }) => isHidden));
  const ordered = new Map<string, number>();
  for (const { _id, orderNumber, items } of world.orders.everything()) {
    for (const { snapshotName, quantity } of orderIds.includes(_id) ? items : []) {
      const dish = `${orderNumber} ${snapshotName}`;
      ordered.set(dish, (ordered.get(dish) ?? 0) + quantity);
    }
  }
  const isMissing = ([dish, quantity]: [string, number]) => (asNews.get(dish) ?? 0) < quantity;
  const isDoubled = ([dish, quantity]: [string, number]) =>
    (printed.get(dish) ?? 0) - (hidden.get(dish) ?? 0) > quantity;
  return { missing: [...ordered].filter(isMissing), doubled: [...ordered].filter(isDoubled) };
}

/**
 * Three devices and a phone without a printer, while requests and answers get lost, apps are killed, devices are switched
 * off, and the printer is off too, jams, or prints and then reports a failure. `SEED` and `TICKETS` in the environment make
 * it another evening.
 */
test('a bad evening: every dish reaches the kitchen, and twice only if nobody could know of the first time', async () => {
  const random = fixedRandom(SEED);
  const chance = (share: number) => random() < share;
  const between = (least: number, most: number) => least + Math.floor(random() * (most - least + 1));
  const pick = <Item>(list: readonly Item[]): Item => list[between(0, list.length - 1)]!;

  const restaurant = await openRestaurant(random);
  const { clock, nature, devices } = restaurant;
  await restaurant.addDevice(4, { 'tavolex-printer-prefs-v1': {} });
  for (const person of [1, 5, 6]) await restaurant.addDevice(person);

  let isOff = false;
  nature.latencyMs = () => between(10, 300);
  nature.loses = (step) => (chance(step === 'reply to print KOT' ? 0.02 : 0.05) ? 'lost' : null);
  nature.printMs = () => between(300, 2_000);
  nature.printer = () => (isOff ? 'off' : chance(0.05) ? 'jams' : 'ok');

  const orderIds: string[] = [];
  for (let ticket = 0; ticket < TICKETS; ticket += 1) {
    const items: Dish[] = [{ name: pick(DISHES), quantity: between(1, 3) }];
    const isAddition = orderIds.length > 0 && chance(0.3);
    const orderId = isAddition ? pick(orderIds.slice(-3)) : (await restaurant.guestOrders(items))._id;
    if (isAddition) await restaurant.guestAdds(orderId, items);
    else orderIds.push(orderId);
    // Before they accept an order, staff may print it, now and then on two devices at once.
    while (chance(0.2)) {
      const device = pick(devices);
      if (device.isRunning) void device.app.printQrOrderKotOnAccept(orderId).catch(() => null);
      await clock.advance(between(0, 4_000));
    }
    await restaurant.accept(orderId);

    if (chance(0.05)) {
      const device = pick(devices);
      device.end();
      clock.after(between(2_000, 100_000), () => void device.start());
    }
    if (chance(0.05)) clock.after(between(10_000, 400_000), restaurant.switchOff(pick(devices)));
    if (!isOff && chance(0.02)) {
      isOff = true;
      clock.after(between(5_000, 60_000), () => {
        isOff = false;
      });
    }
    await clock.advance(between(500, 8_000));
  }
  nature.loses = () => null;
  nature.printer = () => 'ok';
  await clock.advance(10 * 60_000);

  expect(compare(restaurant, orderIds)).toEqual({ missing: [], doubled: [] });
  expect(restaurant.openJobs()).toEqual([]);
}, 300_000);
