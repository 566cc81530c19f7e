import { repeatUnprinted } from '@sandbox/printJobs/repeats';
import { openBench } from '@sandbox/testing/bench';
import type { KotPrintParams } from '@/domain/printers/types';
import { Clock } from './clock';
import type { Device } from './device';
import { type Fate, type Paper, Surroundings } from './surroundings';
import { TICKET_EVENTS, TicketDevice } from './ticketDevice';

export type Ticket = Paper<KotPrintParams>;

type PrinterMode = 'ok' | 'off' | 'jams';

export interface Dish {
  name: string;
  quantity: number;
}

const WAITER = 6;
const YEAR_S = 365 * 24 * 3600;

/**
 * The sandbox back-end, a kitchen printer and devices that hear of everything. Here steps go on by themselves, as `nature`
 * says. `random` decides what happens to requests that an app had made when it ended: by default they are lost.
 */
export async function openRestaurant(random = () => 1) {
  const { nowMs } = new Clock();
  Date.now = () => nowMs;
  const bench = await openBench();
  const clock = new Surroundings(bench, random);
  const { world } = bench;
  const devices: TicketDevice[] = [];
  const papers = clock.tickets;

  /** How printer and network behave. Tests replace these. */
  const nature = {
    printer: (_device: Device): PrinterMode => 'ok',
    printMs: () => 800,
    latencyMs: (_step: string) => 40,
    /**
     * What happens to a request, to its reply or to that of the printer. "lost": it doesn't arrive. "hangs": the device
     * hears nothing at all. "broken": the server answers with an error.
     */
    loses: (_step: string): 'lost' | 'hangs' | 'broken' | null => null,
  };

  clock.onStep = (step) => {
    const { name, device } = step;
    const goOn = (ms: number, fate: Fate) =>
      void clock.after(ms, () => void clock.atOnce(() => step.go(fate)));
    if (name === 'connect') return goOn(0, nature.printer(device) === 'off' ? 'lost' : 'well');
    if (name === 'print KOT') {
      const mode = nature.printer(device);
      return goOn(mode === 'off' ? 0 : nature.printMs(), mode === 'ok' ? 'well' : 'lost');
    }
    const loss = nature.loses(name);
    if (loss !== 'hangs') goOn(name === 'reply to print KOT' ? 0 : nature.latencyMs(name), loss ?? 'well');
  };

  const tellAll = (tell: (device: TicketDevice) => void) => {
    for (const device of devices) clock.after(nature.latencyMs('event'), () => tell(device));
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
  // Tickets that the sample data has left to print would disturb the counts.
  for (const job of world.printJobs.everything()) world.printJobs.remove(job);

  const guest = async (action: string, body: object) =>
    (await clock.atOnce(() => bench.nobody.post(`/__sandbox/guest/${action}`, body))).body.data;
  const setStatus = (id: string, status: string, more: object = {}) =>
    clock.atOnce(() =>
      waiter.put(`/orders/${id}/status`, { status, acceptGuestQrAddOns: status === 'confirmed', ...more }),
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
    async addDevice(person: number, settings: Record<string, object> = {}): Promise<TicketDevice> {
      const device = new TicketDevice(clock, person, settings);
      devices.push(device);
      void device.start();
      await clock.advance(1_000);
      return device;
    },

    /** Switches the device off, so that no push message wakes it. Returns what switches it on again. */
    switchOff(device: TicketDevice): () => void {
      device.end();
      device.isOn = false;
      // The device couldn't report its latest tickets any more, so others will print them again.
      const untold = new Set(openJobs().map(({ orderNumber }) => orderNumber));
      for (const paper of papers)
        paper.isHidden ||= paper.device === device && untold.has(paper.orderNumber!);
      return () => {
        device.isOn = true;
        void device.start();
      };
    },

    /** A guest orders, at a table unless `more` tells otherwise. Nothing is cooked before staff accept it. */
    guestOrders: (items: Dish[], more: object = {}): Promise<{ _id: string; orderNumber: string }> =>
      guest('order', { via: 'table', tableNumber: '2', customerName: 'Ravi', items, ...more }),
    guestAdds: (orderId: string, items: Dish[]) => guest('add-on', { orderId, items }),
    /** Staff accept at once that he wants another quantity of a dish. */
    async guestWants(orderId: string, change: Dish): Promise<void> {
      const order = await guest('request', { orderId, type: 'modify', changes: [change] });
      const { requestId } = order.pendingCustomerRequest;
      await clock.atOnce(() => waiter.post(`/orders/${orderId}/requests/${requestId}/accept`, {}));
    },
    accept: (orderId: string) => setStatus(orderId, 'confirmed'),
    cancel: (orderId: string) => setStatus(orderId, 'cancelled'),
    ready: (orderId: string) => setStatus(orderId, 'ready'),
    serve: (orderId: string) => setStatus(orderId, 'served'),
    /** Rejects what waits for staff. What they have accepted before goes on. */
    reject: (orderId: string) => setStatus(orderId, 'cancelled', { qrRejectionReason: 'KITCHEN_BUSY' }),
    /** Staff order something for the main kitchen, while the cook's tablet is on. */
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

/** Such as "1063: 2 Masala Chai". The ticket of a counter sale has a second number behind the order's. */
export const textOfPaper = ({ orderNumber, items }: KotPrintParams): string =>
  `${orderNumber.split(',')[0]}: ${items.map(({ name, quantity }) => `${quantity} ${name}`).join(', ')}`;
