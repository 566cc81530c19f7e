import { fixedRandom, mainRestaurantId } from '@sandbox/core/seeding';
import { type Bench, forgetHistory, openBench } from '@sandbox/testing/bench';
import { notifyManager } from '@tanstack/react-query';
import { Office } from '@/testing/devices/office';
import { Surroundings } from '@/testing/devices/surroundings';
import { StockWeek } from '@/testing/evenings/stockWeek';
import { testEvenings } from '@/testing/evenings/testEvenings';

notifyManager.setScheduler((notify) => notify());

let bench: Bench;

function start(opened: Bench): void {
  bench = opened;
  forgetHistory(bench.world);
  bench.world.options.accessSeconds = 1_000_000;
}

beforeAll(async () => start(await openBench()));

async function openOffice() {
  const around = new Surroundings(bench, fixedRandom(1));
  const office = new Office('A', around);
  office.keepSession('ours');
  await office.startAt();
  await around.calm();
  return { around, office, _id: bench.world.materials.all(mainRestaurantId)[0]!._id };
}

test('what is delivered while a device reads its first list is in the stock soon', async () => {
  const { around, office, _id } = await openOffice();
  office.setOnline(false);
  void office.app.writeOutcome(office.app.adjustStock(_id, { quantity: 7, type: 'add' }, 'key'));
  await around.calm();

  office.setOnline(true);
  await office.startAt();
  await (await around.until(office, 'GET /raw-materials')).go();
  await around.settle();
  const list = around.steps.find(({ name }) => name === 'reply to GET /raw-materials?limit=2000')!;
  for (;;) {
    await around.settle();
    const next = around.steps.find((step) => step !== list);
    if (!next) break;
    await next.go();
  }
  await list.go();
  await around.calm();
  await around.advance(1_000);
  await around.calm();
  const { currentStock } = bench.world.materials.get(mainRestaurantId, _id);
  expect(office.shownMaterial(_id)?.currentStock).toBe(currentStock);
  office.end();
});

test('a refused change shows the stock that others have left', async () => {
  const { around, office, _id } = await openOffice();
  await bench.as(1).post(`/raw-materials/${_id}/adjust-stock`, { type: 'reduce', quantity: 1_000 });
  const outcome = office.app.writeOutcome(
    office.app.adjustStock(_id, { quantity: 1, type: 'reduce' }, 'other key'),
  );
  await around.calm();
  expect([(await outcome).outcome, office.shownMaterial(_id)?.currentStock]).toEqual(['failed', 0]);
  office.end();
});

test('waste in kilograms doesn’t become grams when the unit is changed before it arrives', async () => {
  const { around, office, _id } = await openOffice();
  const { currentStock, unit } = bench.world.materials.get(mainRestaurantId, _id);
  office.setOnline(false);
  const waste = { quantity: 1, unit, type: 'reduce', reason: 'Expired' } as const;
  void office.app.writeOutcome(office.app.adjustStock(_id, waste, 'waste'));
  await around.calm();
  await bench.as(1).put(`/raw-materials/${_id}`, { unit: 'grams' });

  office.switchNetwork(true);
  await around.calm();
  expect(bench.world.materials.get(mainRestaurantId, _id).currentStock).toBe(currentStock);
  const [refused] = await office.app.listRefusedMutations();
  expect(refused?.reason).toMatch(`in grams now, not in ${unit}`);
  office.end();
});

test('what was counted is booked once, though its reply was lost before three days off', async () => {
  const { around, office, _id } = await openOffice();
  const { currentStock } = bench.world.materials.get(mainRestaurantId, _id);
  void office.app.writeOutcome(office.app.adjustStock(_id, { quantity: 1, type: 'add' }, 'last count'));
  await (await around.until(office, 'reply to POST')).go('lost');
  await around.settle();
  office.end();
  around.nowMs += 3 * 86_400_000;

  await office.startAt();
  office.switchNetwork(true);
  await around.calm();
  expect(await office.app.getPendingMutationCount()).toBe(0);
  expect(bench.world.materials.get(mainRestaurantId, _id).currentStock).toBe(currentStock + 1);
  office.end();
});

const title = 'weeks on two devices: both show the stock of the books, where each change is once';

testEvenings(20, title, 1_000, (opened) => {
  start(opened);
  const materials = bench.world.materials.everything().map((material) => ({ ...material }));
  return async (random) => {
    bench.world.movements.replaceAll([]);
    bench.world.materials.replaceAll(materials.map((material) => ({ ...material })));
    bench.world.repeats.clear();
    await new StockWeek(bench, random).run(20 + Math.floor(random() * 60));
  };
});
