import { Codes } from '../accounts/codes';
import { Sessions } from '../accounts/sessions';
import type { User } from '../accounts/types';
import type { EventCount } from '../announcements/types';
import type { BusinessDay } from '../businessDay/types';
import type { StatusChange } from '../crew/types';
import type { Customer } from '../customers/types';
import { Presence } from '../devices/presence';
import type { Device, PushBinding } from '../devices/types';
import type { Hold } from '../holds/types';
import type { HsnCode, LibraryItem, Master } from '../inventory/types';
import type { Category, Dish } from '../menu/types';
import type { Notification } from '../notifications/types';
import type { Order } from '../orders/types';
import type { PrintClaim, PrintedTicket, PrintJob } from '../printJobs/types';
import type { Purchase, PurchaseEntry, Vendor } from '../procurement/types';
import type { PushMessage } from '../realtime/types';
import type { ReceiptDelivery } from '../receipts/types';
import type { Kitchen, KitchenPrinter, Restaurant } from '../restaurant/types';
import type { Review } from '../reviews/types';
import type { Mapping, Material, Movement } from '../stock/types';
import type { Table } from '../tables/types';
import { Faults } from './faults';
import { defaultOptions } from './options';
import { Repeats } from './repeats';
import { RequestLog } from './requestLog';
import { Collection, type StoredRecord } from './store';

/** A picture or package that is served without a session. */
export interface ServedFile {
  /** A function makes them when somebody asks for the file. */
  bytes: Buffer | (() => Promise<Buffer>);
  mime: string;
}

/** What the realtime part offers to everybody else. */
export interface Events {
  toRestaurant(restaurantId: string, event: string, payload: unknown): void;
  toUser(userId: string, event: string, payload: unknown): void;
  toEveryone(event: string, payload: unknown): void;
  /** Cuts the connections of a session that ended. */
  endSession(sessionId: string): void;
  /** Cuts every connection. */
  cutAll(): void;
}

export interface Push {
  /** To every device registered for the restaurant, or to one alone. Values are texts. */
  send(restaurantId: string, data: Record<string, string>, token?: string): void;
}

/** Everything the sandbox knows, in memory. */
export class World {
  private clockOffsetMs = 0;
  /** The server's clock in milliseconds; tests move it. */
  readonly now = (): number => Date.now() + this.clockOffsetMs;

  options = defaultOptions();
  /** True while the server pretends to be down; see `setOffline`. */
  offline = false;

  /** Filled by the realtime part when a server runs; a world without one tells nobody. */
  events: Events = {
    toRestaurant() {},
    toUser() {},
    toEveryone() {},
    endSession() {},
    cutAll() {},
  };
  push: Push = { send() {} };

  readonly sessions = new Sessions(this.now, (sessionId) => {
    for (const binding of this.pushBindings.everything()) {
      if (binding.sessionId === sessionId) this.pushBindings.remove(binding);
    }
    this.events.endSession(sessionId);
  });
  readonly presence = new Presence(this.now);
  readonly codes = new Codes(this.now);
  /** By path from the root, "/uploads/menu/7.png". */
  readonly files = new Map<string, ServedFile>();

  /** Used by the request pipeline only. */
  readonly faults = new Faults();
  readonly log = new RequestLog();
  readonly repeats = new Repeats(this.now);

  readonly restaurants = new Collection<Restaurant>('Restaurant', this.now);
  readonly users = new Collection<User>('Account', this.now);
  readonly kitchens = new Collection<Kitchen>('Kitchen', this.now);
  readonly kitchenPrinters = new Collection<KitchenPrinter>('Printer', this.now);
  readonly categories = new Collection<Category>('Category', this.now);
  readonly dishes = new Collection<Dish>('Dish', this.now);
  readonly tables = new Collection<Table>('Table', this.now);
  readonly orders = new Collection<Order>('Order', this.now);
  readonly businessDays = new Collection<BusinessDay>('Business day', this.now);
  readonly holds = new Collection<Hold>('Held order', this.now);
  readonly statusChanges = new Collection<StatusChange>('Status change', this.now);
  readonly printJobs = new Collection<PrintJob>('Print job', this.now);
  readonly printClaims = new Collection<PrintClaim>('Print claim', this.now);
  readonly printedTickets = new Collection<PrintedTicket>('Printed ticket', this.now);
  readonly customers = new Collection<Customer>('Customer', this.now);
  readonly reviews = new Collection<Review>('Review', this.now);
  readonly receiptDeliveries = new Collection<ReceiptDelivery>('Receipt', this.now);
  readonly notifications = new Collection<Notification>('Notification', this.now);
  readonly eventCounts = new Collection<EventCount>('Count', this.now);
  readonly devices = new Collection<Device>('Device', this.now);
  readonly pushBindings = new Collection<PushBinding>('Push registration', this.now);
  readonly pushMessages = new Collection<PushMessage>('Push message', this.now);
  readonly materials = new Collection<Material>('Raw material', this.now);
  readonly mappings = new Collection<Mapping>('Ingredient', this.now);
  readonly movements = new Collection<Movement>('Stock movement', this.now);
  readonly masters = new Collection<Master>('Record', this.now);
  readonly library = new Collection<LibraryItem>('Library item', this.now);
  readonly hsnCodes = new Collection<HsnCode>('HSN code', this.now);
  readonly vendors = new Collection<Vendor>('Vendor', this.now);
  readonly purchases = new Collection<Purchase>('Purchase order', this.now);
  readonly purchaseEntries = new Collection<PurchaseEntry>('Purchase bill', this.now);

  private readonly tasks: (() => void)[] = [];
  /** Everything that was due until then has been done. */
  tickedAtMs = this.now();

  constructor(
    /** Address of the public ordering site, without a slash at the end; only used to build links. */
    readonly publicSite = 'https://order.tavolex.example',
  ) {}

  setClock(nowMs: number): void {
    this.clockOffsetMs = nowMs - Date.now();
  }

  /** `task` runs every second and whenever a test has moved the clock: it looks at `now()` and does what is due. */
  onTick(task: () => void): void {
    this.tasks.push(task);
  }

  tick(): void {
    for (const task of this.tasks) task();
    this.tickedAtMs = this.now();
  }

  setOffline(on: boolean): void {
    this.offline = on;
    if (on) this.events.cutAll();
  }

  /** The collections by name, as the test controls call them. */
  collections(): Record<string, Collection<StoredRecord>> {
    return Object.fromEntries(Object.entries(this).filter(([, value]) => value instanceof Collection));
  }

  /** Removes a restaurant with all it had: accounts, orders, customers … */
  forgetRestaurant(restaurantId: string): void {
    for (const collection of Object.values(this.collections())) {
      for (const record of collection.all(restaurantId)) collection.remove(record);
    }
  }

  /** Forgets everything but its clock and who listens. */
  clear(): void {
    this.options = defaultOptions();
    this.offline = false;
    this.sessions.clear();
    this.codes.clear();
    this.files.clear();
    this.faults.clear();
    this.log.clear();
    this.repeats.clear();
    this.tickedAtMs = this.now();
    for (const collection of Object.values(this.collections())) collection.replaceAll([]);
  }
}
