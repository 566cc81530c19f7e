import { fixedRandom, mainRestaurantId } from '@sandbox/core/seeding';
import { type Bench, forgetHistory, openBench } from '@sandbox/testing/bench';
import { notifyManager, QueryClient, QueryObserver } from '@tanstack/react-query';
import { Device } from '@/testing/devices/device';
import type { Load } from '@/testing/devices/freshModules';
import { type Step, Surroundings } from '@/testing/devices/surroundings';
import { RandomRun } from '@/testing/evenings/randomRun';
import { testEvenings } from '@/testing/evenings/testEvenings';
import type { RawMaterial } from './types';

/*
 * Two devices change the stock, and so do orders and deliveries elsewhere. Requests and replies get lost, apps are ended,
 * the network is away for hours.
 */

const open = (load: Load) => ({
  ...load<typeof import('./changes')>('@/domain/inventory/changes'),
  ...load<typeof import('./materials')>('@/domain/inventory/materials'),
  ...load<typeof import('./writeKinds')>('@/domain/inventory/writeKinds'),
  ...load<typeof import('@/server/cache/waitingChanges')>('@/server/cache/waitingChanges'),
  ...load<typeof import('@/server/cache/queryClientSingleton')>('@/server/cache/queryClientSingleton'),
  ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
  ...load<typeof import('@/server/offline/refusedMutations')>('@/server/offline/refusedMutations'),
  ...load<typeof import('@/server/offline/writeOutcome')>('@/server/offline/writeOutcome'),
});

notifyManager.setScheduler((notify) => notify());

/** A tablet on which somebody looks at the ingredients. */
class StockRoom extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  protected override install(): void {
    this.app.showWaitingChanges();
  }
  private observer?: QueryObserver<unknown, Error, readonly RawMaterial[]>;

  async openHub(): Promise<void> {
    await this.start();
    const queries = { retry: false, gcTime: Number.POSITIVE_INFINITY, networkMode: 'always' } as const;
    const client = new QueryClient({ defaultOptions: { queries } });
    this.app.attachQueryClient(client);
    this.observer = new QueryObserver(client, this.app.materialsQuery(mainRestaurantId) as never);
    this.observer.subscribe(() => undefined);
  }

  override end(): void {
    this.observer?.destroy();
    super.end();
  }

  comeBack = () => void this.observer?.refetch();
  stockOf = (id: string) =>
    this.observer?.getCurrentResult().data?.find(({ _id }) => _id === id)?.currentStock;
}

let bench: Bench;
const stockInBooks = (id: string) => bench.world.materials.get(mainRestaurantId, id).currentStock;
const movementsFor = (reason: string) =>
  bench.world.movements.all(mainRestaurantId).filter((movement) => movement.reason === reason).length;

/** What somebody meant once. */
interface Intent {
  reason: string;
  outcome?: 'saved' | 'queued' | 'failed';
}

class Week extends RandomRun {
  private readonly badness = this.pick([0, 0.2, 0.6]);
  private readonly rooms = ['A', 'B'].map((name) => new StockRoom(name, this.around));
  private readonly materials = bench.world.materials
    .all(mainRestaurantId)
    .slice(0, 3)
    .map(({ _id }) => _id);
  private readonly intents: Intent[] = [];

  async run(steps: number): Promise<void> {
    for (const room of this.rooms) {
      room.keepSession('ours');
      await room.openHub();
    }
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
    }
    await this.finish();
  }

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const room = this.pick(this.rooms);
    const chance = this.random();
    if (chance < 0.55 && steps.length > 0) {
      const step = this.pick(steps);
      return step.go(this.fateOf(step));
    }
    if (chance < 0.65) return this.around.advance(this.pick([50, 1_000, 20_000, 3 * 3_600_000]));
    if (chance < 0.72) return this.setOnline(room, !room.isOnline);
    if (chance < 0.75) return room.openHub();
    if (chance < 0.8) return room.comeBack();
    if (chance < 0.88) return this.changeElsewhere();
    this.adjust(room);
  }

  private fateOf({ name }: Step) {
    if (this.random() >= this.badness) return 'well';
    return name.startsWith('reply') || this.random() < 0.5 ? 'lost' : 'broken';
  }

  private setOnline(room: StockRoom, isOnline: boolean): void {
    room.setOnline(isOnline);
    if (isOnline) void room.app.flushQueuedMutations().catch(() => undefined);
  }

  private request() {
    return { quantity: this.pick([0.15, 2, 30]), type: this.pick(['add', 'reduce', 'reduce'] as const) };
  }

  private adjust({ app }: StockRoom): void {
    const intent: Intent = { reason: `Count ${this.intents.length + 1}` };
    this.intents.push(intent);
    const body = { ...this.request(), reason: intent.reason };
    void app
      .writeOutcome(app.adjustStock(this.pick(this.materials), body, `key of ${intent.reason}`))
      .then(({ outcome }) => {
        intent.outcome = outcome;
      });
  }

  private async changeElsewhere(): Promise<void> {
    await bench.as(1).post(`/raw-materials/${this.pick(this.materials)}/adjust-stock`, this.request());
  }

  private async finish(): Promise<void> {
    // From now on everything goes well.
    this.around.onStep = (step) => void step.go();
    for (const room of this.rooms) this.setOnline(room, true);
    await this.around.calm();
    await this.around.advance(10 * 60_000);
    // A day later there is enough of everything. What was refused for want of stock is none of that.
    for (const id of this.materials) {
      await bench.as(1).post(`/raw-materials/${id}/adjust-stock`, { type: 'add', quantity: 1_000 });
    }
    await this.around.advance(24 * 3_600_000);
    for (const { app } of this.rooms) await app.requeueDeadLetterMutations({ isOwnTurn: true });
    for (const room of this.rooms) this.setOnline(room, true);
    for (const room of this.rooms) room.comeBack();
    await this.around.advance(10_000);
    for (const id of this.materials) {
      expect(this.rooms.map((room) => room.stockOf(id))).toEqual([stockInBooks(id), stockInBooks(id)]);
    }
    const refused = (await Promise.all(this.rooms.map(({ app }) => app.listRefusedMutations()))).flat();
    for (const { reason, outcome } of this.intents) {
      const isRefused = refused.some(({ dedupeKey }) => dedupeKey.endsWith(` ${reason}`));
      const expected =
        outcome === 'saved' || (outcome === 'queued' && !isRefused) ? [1] : outcome ? [0] : [0, 1];
      if (!expected.includes(movementsFor(reason))) throw new Error(`${reason}: ${outcome}, ${isRefused}`);
    }
    for (const room of this.rooms) room.end();
  }
}

function start(opened: Bench): void {
  bench = opened;
  forgetHistory(bench.world);
  bench.world.options.accessSeconds = 1_000_000;
}

beforeAll(async () => start(await openBench()));

async function openStockRoom() {
  const around = new Surroundings(bench, fixedRandom(1));
  const room = new StockRoom('A', around);
  room.keepSession('ours');
  await room.openHub();
  await around.calm();
  return { around, room, _id: bench.world.materials.all(mainRestaurantId)[0]!._id };
}

test('what is delivered while a device reads its first list is in the stock soon', async () => {
  const { around, room, _id } = await openStockRoom();
  room.setOnline(false);
  void room.app.writeOutcome(room.app.adjustStock(_id, { quantity: 7, type: 'add' }, 'key'));
  await around.calm();

  room.setOnline(true);
  await room.openHub();
  await (await around.until(room, 'GET /raw-materials')).go();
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
  expect(room.stockOf(_id)).toBe(stockInBooks(_id));
  room.end();
});

test('a refused change shows the stock that others have left', async () => {
  const { around, room, _id } = await openStockRoom();
  await bench.as(1).post(`/raw-materials/${_id}/adjust-stock`, { type: 'reduce', quantity: 1_000 });
  const outcome = room.app.writeOutcome(
    room.app.adjustStock(_id, { quantity: 1, type: 'reduce' }, 'other key'),
  );
  await around.calm();
  expect([(await outcome).outcome, room.stockOf(_id)]).toEqual(['failed', 0]);
  room.end();
});

const title = 'weeks on two devices: both show the stock of the books, where each change is once';

testEvenings(20, title, 1_000, (opened) => {
  start(opened);
  const materials = bench.world.materials.everything().map((material) => ({ ...material }));
  return async (random) => {
    bench.world.movements.replaceAll([]);
    bench.world.materials.replaceAll(materials.map((material) => ({ ...material })));
    bench.world.repeats.clear();
    await new Week(bench, random).run(20 + Math.floor(random() * 60));
  };
});
