import type { Server as HttpServer } from 'node:http';
import { Server } from 'socket.io';
import { authenticate } from '../accounts/authenticate';
import { isWelcome } from '../core/visitors';
import type { World } from '../core/world';
import { sendDueOrders } from '../orders/kitchen';
import { repeatUnprinted } from '../printJobs/repeats';
import { attachPush } from './push';

const restaurantRoom = (id: string) => `restaurant ${id}`;
const userRoom = (id: string) => `user ${id}`;
const sessionRoom = (id: string) => `session ${id}`;

/** Opens the sockets on a web server and fills the world's `events` and `push`. The result closes them again. */
export function attachRealtime(httpServer: HttpServer, world: World): () => void {
  const io = new Server(httpServer, {
    cors: { origin: true },
    serveClient: false,
    allowRequest: ({ headers }, decide) => decide(null, !world.offline && isWelcome(headers)),
  });

  const connections = new Set<{ close(discard?: boolean): void }>();
  io.engine.on('connection', (connection) => {
    connections.add(connection);
    connection.on('close', () => connections.delete(connection));
  });

  io.use((socket, next) => {
    try {
      const { token } = socket.handshake.auth;
      socket.data = authenticate(world, typeof token === 'string' ? token : undefined);
      next();
    } catch {
      // Clients know this text: they renew their session and connect again.
      next(new Error('unauthorized: jwt expired'));
    }
  });
  io.on('connection', (socket) => {
    const { user, restaurant, session } = socket.data;
    socket.join(sessionRoom(session.id));
    world.presence.countSocket(session, 1);
    socket.on('disconnect', () => world.presence.countSocket(session, -1));
    // A device that asks for another restaurant's room isn't told anything. If its connection were cut, it would only come
    // back and ask again.
    socket.on('joinRestaurant', (id: unknown) => {
      if (id === restaurant._id) socket.join(restaurantRoom(restaurant._id));
    });
    socket.on('joinUser', (id: unknown) => {
      if (id === user._id) socket.join(userRoom(user._id));
    });
  });

  /** Sent a little later, so that whoever caused an event has the reply first. */
  const emit = (room: string | null, event: string, payload: unknown) => {
    setImmediate(() => (room === null ? io : io.to(room)).emit(event, payload));
  };
  world.events = {
    toRestaurant: (id, event, payload) => emit(restaurantRoom(id), event, payload),
    toUser: (id, event, payload) => emit(userRoom(id), event, payload),
    toEveryone: (event, payload) => emit(null, event, payload),
    endSession: (id) => io.in(sessionRoom(id)).disconnectSockets(true),
    // Cuts the connections as a lost network does. If the server said goodbye, clients wouldn't come back by themselves.
    cutAll() {
      for (const connection of connections) connection.close(true);
    },
  };
  attachPush(io.of('/sandbox-push'), world);
  world.onTick(() => repeatUnprinted(world));
  world.onTick(() => sendDueOrders(world));
  return () => io.engine.close();
}
