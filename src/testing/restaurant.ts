import { seedId } from '@sandbox/core/seeding';
import { repeatUnprinted } from '@sandbox/printJobs/repeats';
import { openBench } from '@sandbox/testing/bench';
import type { KotPrintParams } from '@/domain/printers/types';
import { Clock } from './clock';
import { Device, TICKET_EVENTS } from './device';
import type { Server } from './transport';

/** A ticket as it lies in the kitchen. */
export interface Paper extends KotPrintParams {
  device: Device;
  atMs: number;
  /** The device never learned that it came out: the printer reported a failure, or the app died meanwhile. */
  isHidden: boolean;
}

/** "jams": nothing comes out. "hides": the ticket comes out, and then the printer reports a failure. */
type PrinterMode = 'ok' | 'off' | 'jams' | 'hides';

export interface Dish {
  name: string;
  quantity: number;
}

const WAITER = 6;
const YEAR_S = 365 * 24 * 3600;

/** The sandbox back-end with a kitchen printer and devices that hear of everything, all in one process. */
export async function openRestaurant() {
  const clock = new Clock();
  Date.now = () => clock.nowMs;
  const bench = await openBench();
  const { world, app } = bench;
  const devices: Device[] = [];
  const papers: Paper[] = [];

  /** How printer and network behave. Tests replace these. */
  const nature = {
    printer: (_device: Device): PrinterMode => 'ok',
    printMs: () => 800,
    latencyMs: () => 40,
    /** Whether a request doesn't arrive, or its answer. "hangs": the device hears nothing at all. */
    loses: (_path: string): 'request' | 'answer' | 'hangs' | null => null,
  };

  const server: Server = async ({ method, path, headers, body }) => {
    const lost = nature.loses(path);
    await clock.pause(nature.latencyMs());
    if (lost === 'request') return 'lost';
    if (lost === 'hangs') return 'silent';
    const reply = await clock.atOnce(() =>
      app.inject({ method: method as 'GET', url: `/api${path}`, headers, payload: body as object }),
    );
    if (lost === 'answer') return 'lost';
    return { status: reply.statusCode, body: reply.json(), delayMs: nature.latencyMs() };
  };

  async function print(device: Device, kot: KotPrintParams): Promise<void> {
    const { app: runningApp } = device;
    const mode = nature.printer(device);
    if (mode !== 'off') await clock.pause(nature.printMs());
    if (mode === 'ok' || mode === 'hides') {
      papers.push({
        ...kot,
        device,
        atMs: clock.nowMs,
        isHidden: mode === 'hides' || device.app !== runningApp,
      });
    }
    if (mode !== 'ok') throw new Error('The printer has gone');
  }

  async function connect(device: Device): Promise<void> {
    if (nature.printer(device) === 'off') throw new Error('The printer refuses the connection');
  }

  const tellAll = (tell: (device: Device) => void) => {
    for (const device of devices) clock.after(nature.latencyMs(), () => tell(device));
  };
  world.events.toRestaurant = (_id, event, payload) => {
    if (!TICKET_EVENTS.includes(event)) return;
    const text = JSON.stringify(payload);
    tellAll((device) => device.hear(event, JSON.parse(text)));
  };
  world.push.send = (_id, data) => tellAll((device) => device.receivePush(data));
  world.onTick(() => repeatUnprinted(world));
  clock.every(1_000, () => world.tick());

  world.options.accessSeconds = YEAR_S;
  const waiter = bench.as(WAITER);
  // Guests at one table would otherwise share an order.
  for (const { settings } of world.restaurants.everything()) settings.qrOrderMode = 'SHARED_SEATING';
  // What the seed has left to print is nobody's business here.
  for (const job of world.printJobs.everything()) world.printJobs.remove(job);

  const guest = async (action: string, body: object) =>
    (await clock.atOnce(() => bench.nobody.post(`/__sandbox/guest/${action}`, body))).body.data;
  const setStatus = (id: string, status: string) =>
    clock.atOnce(() =>
      waiter.put(`/orders/${id}/status`, { status, acceptGuestQrAddOns: status === 'confirmed' }),
    );

  const openJobs = () =>
    world.printJobs.everything().filter(({ state }) => state === 'PENDING' || state === 'FAILED');

  return {
    clock,
    world,
    nature,
    papers,
    devices,

    /** Opens the app on a new device where a person of the sample is signed in. */
    async addDevice(person: number, settings: Record<string, object> = {}): Promise<Device> {
      const user = world.users.everything().find(({ _id }) => _id === seedId('users', person))!;
      const tokens = world.sessions.start(user, YEAR_S);
      const device = new Device({ clock, user, tokens, settings, server, print, connect });
      devices.push(device);
      void device.open();
      await clock.advance(1_000);
      return device;
    },

    /** The device is gone altogether: no push message wakes it. Returns what switches it on again. */
    switchOff(device: Device): () => void {
      device.kill();
      device.isOn = false;
      // What it has printed and told nobody will be printed again.
      const untold = new Set(openJobs().map(({ orderNumber }) => orderNumber));
      for (const paper of papers)
        paper.isHidden ||= paper.device === device && untold.has(paper.orderNumber!);
      return () => {
        device.isOn = true;
        void device.open();
      };
    },

    /** A guest at a table orders. Nothing is cooked before staff accept it. */
    guestOrders: (items: Dish[]): Promise<{ _id: string; orderNumber: string }> =>
      guest('order', { via: 'table', tableNumber: '2', customerName: 'Ravi', items }),
    guestAdds: (orderId: string, items: Dish[]) => guest('add-on', { orderId, items }),
    accept: (orderId: string) => setStatus(orderId, 'confirmed'),
    cancel: (orderId: string) => setStatus(orderId, 'cancelled'),
    /** Staff order what the cook of the main kitchen has to prepare; his tablet is on. */
    async staffOrder(items: Dish[]): Promise<void> {
      for (const tablet of world.devices.everything()) {
        world.devices.patch(tablet, { lastSeenAt: new Date(clock.nowMs).toISOString() });
      }
      const lines = items.map(({ name, quantity }) => {
        const dish = world.dishes.everything().find((one) => one.name === name);
        return { menuItem: dish!._id, quantity };
      });
      await clock.atOnce(() => waiter.post('/orders', { orderType: 'counter', items: lines }));
    },

    openJobs,
  };
}

export type Restaurant = Awaited<ReturnType<typeof openRestaurant>>;

/** "1063: 2 Masala Chai" */
export const textOfPaper = ({ orderNumber, items }: KotPrintParams): string =>
  `${orderNumber}: ${items.map(({ name, quantity }) => `${quantity} ${name}`).join(', ')}`;
