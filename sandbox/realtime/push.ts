/*
 * Sends push messages over a socket.io namespace in which each push token is a room. Every message
 * is first stored through `send` and goes out at once if a socket has joined its token's room;
 * otherwise it stays undelivered until a `listen` for that token picks it up. `attachPush` has to
 * run before anything uses `world.push`, also the two controls at the end, which send a message by
 * hand and list the latest ones.
 */
import { Type } from '@sinclair/typebox';
import type { Namespace } from 'socket.io';
import { type ControlDefinition, control } from '../core/route';
import { mainRestaurantId } from '../core/seeding';
import { dayMs } from '../core/time';
import type { World } from '../core/world';
import type { PushMessage } from './types';

const mostWaiting = 100;

/**
 * Stands for the push service. A device stand-in connects to the namespace, tells its push token and gets the messages
 * for it; those for a token that isn't connected wait, like with the real service.
 */
export function attachPush(namespace: Namespace, world: World): void {
  const deliver = (message: PushMessage) => {
    // Without a listener the message keeps `isDelivered: false`, which is what `waitingFor` looks
    // for later.
    if (!namespace.adapter.rooms.has(message.token)) return;
    message.isDelivered = true;
    namespace.to(message.token).emit('message', { data: message.data, sentAt: message.createdAt });
  };
  const waitingFor = (token: string) =>
    world.pushMessages.everything().filter((message) => message.token === token && !message.isDelivered);

  namespace.on('connection', (socket) => {
    socket.on('listen', async (token: unknown) => {
      if (typeof token !== 'string' || token === '') return;
      // Joined first, because `deliver` skips a token whose room doesn't exist yet.
      await socket.join(token);
      for (const message of waitingFor(token)) {
        // What has waited for more than a day is dropped instead of delivered.
        if (world.now() - Date.parse(message.createdAt) > dayMs) world.pushMessages.remove(message);
        else deliver(message);
      }
    });
  });

  world.push = {
    send(restaurantId, data, only) {
      const bound = world.pushBindings.all(restaurantId).map((binding) => binding.token);
      // `only` is used even if no binding has it. The set keeps a token that is bound twice from
      // getting the message twice.
      for (const token of only ? [only] : new Set(bound)) {
        deliver(world.pushMessages.insert({ restaurantId, token, data, isDelivered: false }));
        // With 101 waiting, the slice holds just the first one, which goes; with 100 or fewer it
        // is empty.
        for (const old of waitingFor(token).slice(0, -mostWaiting)) world.pushMessages.remove(old);
      }
    },
  };
}

export const pushControls: ControlDefinition[] = [
  control({
    method: 'POST',
    path: '/push',
    body: Type.Object({
      data: Type.Record(Type.String(), Type.String()),
      token: Type.Optional(Type.String()),
      restaurantId: Type.Optional(Type.String()),
    }),
    handle: ({ world, body }) =>
      world.push.send(body.restaurantId ?? mainRestaurantId, body.data, body.token),
  }),
  control({
    method: 'GET',
    path: '/pushes',
    handle: ({ world }) =>
      world.pushMessages
        .everything()
        .slice(-200)
        .map(({ token, data, createdAt }) => ({ token, data, sentAt: createdAt })),
  }),
];
