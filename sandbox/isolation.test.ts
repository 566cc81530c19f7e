import type { RouteDefinition } from './core/route';
import { mainRestaurantId } from './core/seeding';
import type { StoredRecord } from './core/store';
import type { World } from './core/world';
import { routes } from './routes';
import { type Bench, forgetHistory, openBench } from './testing/bench';
import { sampleOf } from './testing/samples';

// Hashing is slow on purpose, and hundreds of new passwords would wait for it.
jest.mock('./accounts/passwords', () => ({
  hashPassword: async (password: string) => `hash of ${password}`,
  isPassword: async (hash: string | undefined, password: string) => hash === `hash of ${password}`,
}));

/**
 * Restaurant 1 has a twin here: the same records under other ids and other names. Whatever a person of restaurant 1 does,
 * nothing may show the twin, depend on it or change it.
 */
const twinId = (id: string) => `5b${id.slice(2)}`;
const twinRestaurantId = twinId(mainRestaurantId);
const secret = 'Twin of ';

/** Free texts. Others, such as a status, have to keep their meaning. */
const freeTexts = /^(name|name_en|customerName|title|message|text|reviewText|address|notes)$/;

function addTwin(world: World): void {
  const twinOf = (record: StoredRecord): StoredRecord =>
    JSON.parse(JSON.stringify(record).replace(/\b[0-9a-f]{24}\b/g, twinId), (key, value) =>
      typeof value === 'string' && freeTexts.test(key) ? secret + value : value,
    );
  for (const collection of Object.values(world.collections())) {
    for (const record of collection.all(mainRestaurantId)) collection.insert(twinOf(record));
  }
}

const recordsOf = (world: World, restaurantId: string): string =>
  JSON.stringify(Object.values(world.collections()).map((collection) => collection.all(restaurantId)));

/** One id of each kind: the name of a route's parameter doesn't tell which kind it means. */
const idsOf = (world: World, restaurantId: string): string[] =>
  Object.values(world.collections()).flatMap((collection) => collection.all(restaurantId)[0]?._id ?? []);

const fillPath = (path: string, id: string) => path.replace(':action', 'accept').replace(/:\w+/g, id);

/** Here an unknown id is no error: clients delete what may be gone already, and ask who has a phone number. */
const takesUnknown = [
  'DELETE /hold-orders/:id',
  'DELETE /ingredient-mappings/:id',
  'GET /crm/customer-by-phone/:phone',
];

const withSession = routes.filter(({ right }) => right !== 'public');
const titled = (some: RouteDefinition[]) =>
  some.map((route) => [`${route.method} ${route.path}`, route] as const);

describe('two restaurants', () => {
  let bench: Bench;
  const told: string[] = [];

  beforeEach(async () => {
    jest.spyOn(Date, 'now').mockReturnValue(Date.parse('2026-03-05T09:00:00Z'));
    bench = await openBench();
    forgetHistory(bench.world);
    told.length = 0;
    const tell = (to: string) => told.push(to);
    bench.world.events = { ...bench.world.events, toRestaurant: tell, toUser: tell };
    bench.world.push = { send: tell };
  });
  afterEach(() => {
    jest.restoreAllMocks();
  });

  test.each(titled(withSession.filter(({ method }) => method === 'GET')))(
    '%s answers the same, whatever the other one has',
    async (_title, { path }) => {
      const ids = path.includes(':') ? idsOf(bench.world, mainRestaurantId) : [''];
      const owner = bench.as(1);
      const answers = async () => {
        const texts = [];
        for (const id of ids) texts.push((await owner.get(fillPath(path, id))).text);
        return texts;
      };
      const alone = await answers();
      addTwin(bench.world);
      expect(await answers()).toEqual(alone);
    },
  );

  test.each(titled(withSession))(
    '%s neither shows nor changes anything of the other',
    async (title, route) => {
      const { method, path, body } = route;
      const { world } = bench;
      addTwin(world);
      const before = recordsOf(world, twinRestaurantId);
      const owner = bench.as(1);
      const ownIds = path.includes(':') ? idsOf(world, mainRestaurantId) : [''];

      for (const foreignId of idsOf(world, twinRestaurantId)) {
        if (path.includes(':')) {
          const sent = body && (sampleOf(body, 'Some text') as object);
          const { status, text } = await owner.send(method, fillPath(path, foreignId), sent);
          expect(text).not.toContain(secret);
          if (!takesUnknown.includes(title)) expect([status, text]).toEqual([404, expect.anything()]);
        }
        if (!body) continue;
        for (const ownId of ownIds) {
          const { text } = await owner.send(
            method,
            fillPath(path, ownId),
            sampleOf(body, foreignId) as object,
          );
          expect(text).not.toContain(secret);
        }
      }

      expect(recordsOf(world, twinRestaurantId)).toBe(before);
      expect(told.filter((to) => to.startsWith('5b'))).toEqual([]);
    },
  );

  test('naming the other one outright is refused', async () => {
    const owner = bench.as(1);
    for (const [, { path }] of titled(withSession.filter(({ method }) => method === 'GET'))) {
      const { status } = await owner.get(`${fillPath(path, 'x')}?restaurantId=${twinRestaurantId}`);
      expect([path, status]).toEqual([path, 403]);
    }
  });
});
