import type { PosOrder } from '@/domain/orders/types';

/** How far a cook says that an order is. */
export type CookedStatus = 'preparing' | 'ready';

/** An order on a kitchen's board: its `items` are those that the station cooks. */
export interface KitchenOrderCard extends PosOrder {
  /** Only on cards that an event has brought: the server's list has `table`. */
  tableNumber?: string | number;
  kitchenId?: string;
  kitchenStation?: string;
  kitchenName?: string;
  /** The key of the station's newest ticket. Dishes of guests have none: their tickets are printed at the counter. */
  dispatchKey?: string | null;
  printJobId?: string | null;
  /** Who has sent the dishes. Only on cards that an event has brought. */
  actorUserId?: string | null;
}

/** What "kitchen:new-order" tells: dishes that a station has to cook from now on, of a new order or added to one. */
export interface KitchenNewOrderEvent {
  orderId?: string;
  orderNumber?: string | number;
  tableNumber?: string | number | null;
  tableName?: string;
  orderType?: string;
  createdAt?: string;
  kitchenStation?: string;
  kitchenId?: string | null;
  kitchenName?: string | null;
  dispatchKey?: string;
  printJobId?: string | null;
  items?: PosOrder['items'];
  /** All that was written for the whole order. Older servers don't tell it. */
  customerNotes?: string;
  /** Who sent the dishes to the kitchen. */
  actorUserId?: string | null;
  /** Who began the order. */
  createdBy?: string | null;
}
