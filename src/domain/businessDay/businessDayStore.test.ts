import { type Bench, openBench } from '@sandbox/testing/bench';
import { Surroundings } from '@/testing/devices/surroundings';
import { WaiterTablet } from '@/testing/devices/waiterTablet';

const PATH = '/business-day/current';

let bench: Bench;
let around: Surroundings;
let tablet: WaiterTablet;

const day = () => tablet.app.day.getState();
const openOn = (businessDate: string) => ({
  status: 'open',
  data: { _id: `day of ${businessDate}`, businessDate },
  businessDayEnabled: true,
});
const closed = { status: 'closed', data: null, businessDayEnabled: true, minutesSinceClose: '12' };

/** The server answers the next questions with these. */
function answer(...replies: [status: number, body: object][]): void {
  for (const [status, body] of replies) bench.world.faults.add({ path: PATH, status, body });
}

async function ask(...replies: [status: number, body: object][]): Promise<void> {
  answer(...replies);
  void day().fetchCurrentDay();
  await around.calm();
}

beforeAll(async () => {
  bench = await openBench();
});

beforeEach(async () => {
  bench.world.faults.clear();
  around = new Surroundings(bench, () => 0.3);
  tablet = new WaiterTablet('A', around);
  await tablet.startWork();
  jest.spyOn(console, 'error').mockImplementation();
});

test('the open day is known again after a restart without a network, but not to another restaurant', async () => {
  await ask([200, openOn('2026-03-05')]);
  expect(day()).toMatchObject({ currentDayStatus: 'open', businessDate: '2026-03-05', error: null });
  tablet.end();
  await tablet.start();
  tablet.setOnline(false);
  await ask();
  const error = 'Offline — using cached business day';
  expect(day()).toMatchObject({ currentDayStatus: 'open', businessDate: '2026-03-05', error });

  await tablet.signIn('theirs');
  expect(day()).toMatchObject({ currentDayStatus: 'loading', businessDate: null });
  expect(await day().hydrateFromCache()).toBe(false);
  await ask();
  expect(day()).toMatchObject({ currentDayStatus: 'loading', businessDate: null });
});

test('a reply that comes after a newer one changes nothing', async () => {
  answer([200, openOn('2026-03-05')], [200, closed]);
  void day().fetchCurrentDay();
  void day().fetchCurrentDay({ ensure: false });
  await (await around.until(tablet, `GET ${PATH}?ensure=true`)).go();
  const [late] = around.steps.filter(({ name }) => name.startsWith('reply')).reverse();
  around.steps.splice(around.steps.indexOf(late!), 1);
  await around.calm();
  around.steps.push(late!);
  await around.calm();
  expect(day()).toMatchObject({ currentDayStatus: 'closed', businessDate: null, minutesSinceClose: null });
});

test.each<[string, [number, object], object, isAskedAgain: boolean]>([
  ['a server that is down', [503, {}], { error: 'Offline — using last known business day' }, true],
  ['a missing right', [403, {}], { error: 'Offline — using last known business day' }, true],
  ['an unknown route', [404, { message: 'No such route.' }], { error: 'No such route.' }, false],
  ['a day without a readable date', [200, openOn('5/3/2026')], { currentDayStatus: 'closed' }, false],
])('%s', async (_name, reply, expected, isAskedAgain) => {
  await ask([200, openOn('2026-03-05')], reply);
  await ask();
  expect(day()).toMatchObject({ businessDay: { businessDate: '2026-03-05' }, loading: false, ...expected });
  around.nowMs += 15_000;
  around.ring();
  await around.settle();
  expect(around.steps.filter(({ name }) => name.includes(PATH))).toHaveLength(isAskedAgain ? 1 : 0);
});
