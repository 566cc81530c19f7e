import { openBench } from '@sandbox/testing/bench';
import { Surroundings } from '@/testing/surroundings';
import { Tablet } from '@/testing/tablet';

let around: Surroundings;
let tablet: Tablet;

beforeEach(async () => {
  around = new Surroundings(await openBench(), () => 0.3);
  tablet = new Tablet('A', around);
  await tablet.startWork();
});

const change = (value: boolean) =>
  tablet.app.updateRestaurantTableQrSettings({ autoAcceptTableQrOrders: value }).catch(() => 'refused');
const settings = () => tablet.app.tableQrSettingsFromUser();

test('a setting changes at once, and a refusal takes back nothing but that', async () => {
  const before = settings().autoAcceptTableQrOrders;
  const refused = change(!before);
  expect(settings().autoAcceptTableQrOrders).toBe(!before);
  const mode = tablet.app.updateRestaurantTableQrSettings({ qrOrderMode: 'SHARED_SEATING' });
  await (await around.until(tablet, 'PUT /restaurant')).go('broken');
  await around.calm();
  await mode;
  expect(await refused).toBe('refused');
  expect(settings()).toEqual({ autoAcceptTableQrOrders: before, qrOrderMode: 'SHARED_SEATING' });
});

test('without a network it is not changed later, nor for who signs in meanwhile', async () => {
  const before = settings().autoAcceptTableQrOrders;
  tablet.setOnline(false);
  const refused = change(!before);
  await around.calm();
  expect([await refused, settings().autoAcceptTableQrOrders]).toEqual(['refused', before]);
  expect(await tablet.app.getPendingMutationCount()).toBe(0);

  tablet.setOnline(true);
  void change(!before);
  await around.settle();
  await tablet.signIn('theirs');
  const theirs = settings();
  await around.calm();
  expect(settings()).toEqual(theirs);
});
