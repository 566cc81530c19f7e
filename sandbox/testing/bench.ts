import type { FastifyInstance } from 'fastify';
import { prepareSampleAccounts } from '../accounts/seed';
import type { Method } from '../core/route';
import { resetWorld } from '../core/seed';
import { mainRestaurantId, seedId } from '../core/seeding';
import { buildServer } from '../core/server';
import type { Collection, StoredRecord } from '../core/store';
import { World } from '../core/world';
import type { RestaurantSettings } from '../restaurant/types';
import { controls, routes } from '../routes';

export interface Answer {
  status: number;
  // biome-ignore lint/suspicious/noExplicitAny: a test says itself what it expects of a reply
  body: any;
  text: string;
}

type Headers = Record<string, string>;

/** Sends requests as one signed-in person, or as nobody. Paths lie under "/api". */
export class Caller {
  constructor(
    private readonly app: FastifyInstance,
    private readonly headers: Headers,
  ) {}

  async send(
    method: Method,
    path: string,
    payload?: object | string,
    headers: Headers = {},
  ): Promise<Answer> {
    const type: Headers = payload === undefined ? {} : { 'content-type': 'application/json' };
    const reply = await this.app.inject({
      method,
      url: path.startsWith('/__sandbox') ? path : `/api${path}`,
      payload,
      headers: { ...type, ...this.headers, ...headers },
    });
    const isJson = String(reply.headers['content-type']).startsWith('application/json');
    return { status: reply.statusCode, body: isJson ? reply.json() : undefined, text: reply.payload };
  }

  get = (path: string) => this.send('GET', path);
  post = (path: string, body: object = {}, headers?: Headers) => this.send('POST', path, body, headers);
  put = (path: string, body: object = {}, headers?: Headers) => this.send('PUT', path, body, headers);
  patch = (path: string, body: object = {}, headers?: Headers) => this.send('PATCH', path, body, headers);
  delete = (path: string, body: object = {}, headers?: Headers) => this.send('DELETE', path, body, headers);
}

/** A sandbox without a port, for tests of its routes. */
export async function openBench() {
  await prepareSampleAccounts();
  const world = new World();
  resetWorld(world);
  const app = await buildServer(world, { routes, controls });
  return {
    world,
    app,
    nobody: new Caller(app, {}),
    /** Person by the number of the sample, signed in. */
    as(number: number): Caller {
      const user = world.users.everything().find(({ _id }) => _id === seedId('users', number));
      const { accessToken } = world.sessions.start(user!, world.options.accessSeconds);
      return new Caller(app, { authorization: `Bearer ${accessToken}` });
    },
  };
}

/** Leaves the latest of what the sample has by the hundred: tests that send thousands of requests would take minutes. */
export function forgetHistory({ orders, movements, customers, statusChanges }: World): void {
  for (const collection of [orders, movements, customers, statusChanges] as Collection<StoredRecord>[]) {
    collection.replaceAll(collection.everything().slice(-40));
  }
}

/** Nobody has ordered yet, and the server remembers no write. */
export function emptyBooks(world: World, settings: Partial<RestaurantSettings> = {}): void {
  world.orders.replaceAll([]);
  world.repeats.clear();
  world.faults.clear();
  const restaurant = world.restaurants.get(mainRestaurantId, mainRestaurantId);
  world.restaurants.patch(restaurant, { settings: { ...restaurant.settings, ...settings } });
}

export type Bench = Awaited<ReturnType<typeof openBench>>;
