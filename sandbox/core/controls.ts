/*
 * Lets tests steer the sandbox from outside: start the world afresh, move its clock, plant faults,
 * send events, end sessions, and read or write stored records. Each handler works directly on the
 * `World` it is given, so the requests that follow meet the changed state. Times go through
 * `readMoment` and collection names through `collectionOf`, which throw an error for the caller
 * when the input makes no sense.
 */
import { Type } from '@sinclair/typebox';
import { blankRecord } from './blanks';
import { invalid, notFound } from './errors';
import { FaultRule } from './faults';
import { merge } from './merge';
import { Options } from './options';
import { type ControlDefinition, control } from './route';
import { OneOf } from './schemas';
import { resetWorld } from './seed';
import { mainRestaurantId } from './seeding';
import type { Collection, StoredRecord } from './store';
import { isoTime, readTime } from './time';
import type { World } from './world';

const Time = Type.Union([Type.String(), Type.Number()]);

/**
 * `readTime` gives undefined for what it can't read, such as 'soon' or 1e300. Callers deal with a
 * left-out time themselves, since undefined is refused here too.
 */
function readMoment(value: unknown): number {
  const atMs = readTime(value);
  if (atMs === undefined) throw invalid('"now" must be a time.');
  return atMs;
}

/**
 * The names are the keys of `world.collections()`; a missing name is looked up as '' and refused
 * unless there is such a key.
 */
function collectionOf(world: World, name: string | undefined): Collection<StoredRecord> {
  const collection = world.collections()[name ?? ''];
  if (!collection) throw notFound(`No collection "${name}".`);
  return collection;
}

const Extra = Type.Optional(Type.Integer({ minimum: 0, maximum: 10_000 }));

/**
 * Left out, it means all restaurants when reading, but the main one when replacing.
 */
const ofRestaurant = Type.Object({ restaurantId: Type.Optional(Type.String()) });

/** The general controls; families add their own. */
export const coreControls: ControlDefinition[] = [
  control({
    method: 'POST',
    path: '/reset',
    body: Type.Object({
      now: Type.Optional(Time),
      extraDishes: Extra,
      openOrders: Extra,
      pastDays: Type.Optional(Type.Integer({ minimum: 0, maximum: 1000 })),
      extraMaterials: Extra,
    }),
    handle({ world, body }) {
      // Compared with undefined and not by truthiness, because 0 is a time as well.
      const now = body.now === undefined ? undefined : readMoment(body.now);
      // `now` comes after the spread, so the parsed number takes the place of the text that was
      // sent.
      resetWorld(world, { ...body, now });
      // Read from the world after the reset, so the caller learns the starting time even without
      // having sent one.
      return { now: isoTime(world.now()) };
    },
  }),

  control({
    method: 'GET',
    path: '/requests',
    query: Type.Object({
      path: Type.Optional(Type.String()),
      method: Type.Optional(Type.String()),
      since: Type.Optional(Type.String()),
    }),
    handle: ({ world, query }) => world.log.list(query),
  }),
  control({ method: 'DELETE', path: '/requests', handle: ({ world }) => world.log.clear() }),

  control({
    method: 'POST',
    path: '/faults',
    body: FaultRule,
    handle: ({ world, body }) => world.faults.add(body),
  }),
  control({ method: 'GET', path: '/faults', handle: ({ world }) => world.faults.list() }),
  control({ method: 'DELETE', path: '/faults', handle: ({ world }) => world.faults.clear() }),

  control({
    method: 'POST',
    path: '/offline',
    body: Type.Object({ on: Type.Boolean() }),
    handle: ({ world, body }) => world.setOffline(body.on),
  }),
  control({
    method: 'POST',
    path: '/clock',
    body: Type.Object({ now: Type.Optional(Time), advanceMs: Type.Optional(Type.Number()) }),
    handle({ world, body }) {
      // `now` wins over `advanceMs`. With neither, the clock is set to the time it already shows;
      // a negative `advanceMs` turns it back.
      world.setClock(body.now === undefined ? world.now() + (body.advanceMs ?? 0) : readMoment(body.now));
      // Comes after the clock is set, so that it works with the new time.
      world.tick();
      return { now: isoTime(world.now()) };
    },
  }),
  control({
    method: 'PATCH',
    path: '/options',
    body: Type.Partial(Options),
    handle({ world, body }) {
      // Options that aren't sent keep their values. The object is replaced, not changed, so a
      // reference taken earlier keeps the old ones.
      world.options = { ...world.options, ...body };
      return world.options;
    },
  }),

  control({
    method: 'POST',
    path: '/emit',
    body: Type.Object({
      room: OneOf('restaurant', 'user', 'all'),
      id: Type.Optional(Type.String()),
      event: Type.String(),
      payload: Type.Optional(Type.Unknown()),
    }),
    handle({ world, body }) {
      // Without an id, an event for a restaurant goes to the main one. For a user there is no such
      // fallback, and for 'all' the id is ignored.
      const { room, id = '', event, payload } = body;
      if (room === 'all') world.events.toEveryone(event, payload);
      else if (room === 'user') world.events.toUser(id, event, payload);
      else world.events.toRestaurant(id || mainRestaurantId, event, payload);
    },
  }),
  control({
    method: 'POST',
    path: '/session',
    body: Type.Object({ userId: Type.String(), revoke: OneOf('access', 'refresh', 'all') }),
    handle({ world, body }) {
      // Applies to each session of the user, so several devices are affected together. Withdrawing
      // one of the two rights leaves the session itself in place; just 'all' ends it.
      for (const session of world.sessions.ofUser(body.userId)) {
        if (body.revoke === 'all') world.sessions.end(session);
        else if (body.revoke === 'access') world.sessions.withdrawAccess(session);
        else session.isRefreshWithdrawn = true;
      }
    },
  }),

  control({
    method: 'GET',
    path: '/data/:collection',
    query: ofRestaurant,
    handle({ world, params, query }) {
      const collection = collectionOf(world, params.collection);
      return query.restaurantId ? collection.all(query.restaurantId) : collection.everything();
    },
  }),
  control({
    method: 'PUT',
    path: '/data/:collection',
    query: ofRestaurant,
    body: Type.Array(Type.Record(Type.String(), Type.Unknown())),
    /** Replaces the records of one restaurant. */
    handle({ world, params, query, body }) {
      const collection = collectionOf(world, params.collection);
      const restaurantId = query.restaurantId ?? mainRestaurantId;
      // The old records go first, so new ones may use their ids again. An empty list in the body
      // therefore just clears the restaurant.
      for (const record of collection.all(restaurantId)) collection.remove(record);
      const blank = blankRecord(world, params.collection ?? '');
      // Later spreads win: the record overrides the blank, and may even name another
      // `restaurantId`. A table sent as `{ tableNumber: '99' }` gets its other members from the
      // blank.
      return body.map((record) => collection.insert({ restaurantId, ...blank, ...record }));
    },
  }),
  control({
    method: 'POST',
    path: '/data/:collection',
    body: Type.Record(Type.String(), Type.Unknown()),
    handle({ world, params, body }) {
      const collection = collectionOf(world, params.collection);
      const blank = blankRecord(world, params.collection ?? '');
      // Layered as in PUT, but the records already there stay.
      return collection.insert({ restaurantId: mainRestaurantId, ...blank, ...body });
    },
  }),
  control({
    method: 'PATCH',
    path: '/data/:collection/:id',
    body: Type.Record(Type.String(), Type.Unknown()),
    handle({ world, params, body }) {
      const collection = collectionOf(world, params.collection);
      // Looks through the records of all restaurants, since the path names none.
      const record = collection.everything().find(({ _id }) => _id === params.id);
      if (!record) throw notFound(`No record "${params.id}".`);
      // Merged into the record, so patching a business day with `{ status: 'closed' }` keeps its
      // date and shifts.
      return collection.patch(record, merge(record, body));
    },
  }),
];
