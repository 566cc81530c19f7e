import type { AddressInfo } from 'node:net';
import { io, type Socket } from 'socket.io-client';
import { seedId } from '../core/seeding';
import { attachRealtime } from '../realtime/attach';
import { type Bench, openBench } from './bench';

// biome-ignore lint/suspicious/noExplicitAny: a test says itself what it expects of an event
export type Heard = [event: string, payload: any];

/** A device that hears everything its restaurant is told. */
export class Device {
  private heard: Heard[] = [];

  constructor(
    private readonly bench: Bench,
    readonly socket: Socket,
    private readonly restaurantId: string,
  ) {
    socket.onAny((event, payload) => this.heard.push([event, payload]));
  }

  /** The events since the last call, in their order. Waits until all that was sent has arrived. */
  async events(): Promise<Heard[]> {
    const marker = `marker ${Math.random()}`;
    const arrived = new Promise((resolve) => this.socket.once(marker, resolve));
    this.bench.world.events.toRestaurant(this.restaurantId, marker, null);
    await arrived;
    return this.heard.splice(0).filter(([event]) => !event.startsWith('marker '));
  }

  eventNames = async (): Promise<string[]> => (await this.events()).map(([event]) => event);
}

/** A sandbox with a port, for tests of what devices are told. */
export async function openLiveBench() {
  const bench = await openBench();
  const closeRealtime = attachRealtime(bench.app.server, bench.world);
  await bench.app.listen({ port: 0 });
  const url = `http://127.0.0.1:${(bench.app.server.address() as AddressInfo).port}`;
  const sockets: Socket[] = [];
  const connect = (accessToken?: string, namespace = '') => {
    const socket = io(url + namespace, {
      auth: { token: accessToken },
      transports: ['websocket'],
      forceNew: true,
      reconnectionDelay: 20,
    });
    sockets.push(socket);
    return socket;
  };
  return {
    ...bench,
    connect,
    /** Person by the number of the sample, with a device in the rooms that are theirs. */
    async device(number: number): Promise<Device> {
      const user = bench.world.users.everything().find(({ _id }) => _id === seedId('users', number))!;
      const socket = connect(bench.world.sessions.start(user, 900).accessToken);
      const device = new Device(bench, socket, user.restaurantId);
      await new Promise<void>((resolve) => socket.once('connect', resolve));
      socket.emit('joinUser', user._id);
      socket.emit('joinRestaurant', user.restaurantId);
      // The server doesn't answer when a device joins a room. The first event that comes shows that it is in.
      const joined = new Promise((resolve) => socket.once('joined', resolve));
      const calling = setInterval(
        () => bench.world.events.toRestaurant(user.restaurantId, 'joined', null),
        5,
      );
      await joined;
      clearInterval(calling);
      await device.events();
      return device;
    },
    async close() {
      for (const socket of sockets) socket.close();
      closeRealtime();
      await bench.app.close();
    },
  };
}

export type LiveBench = Awaited<ReturnType<typeof openLiveBench>>;
