import { cookStation } from '@/server/session/cookStation';
import type { AuthUser } from '@/server/session/user';
import { textOf } from '@/utils/serverValues';
import type { KitchenNewOrderEvent, KitchenOrderCard } from './types';

/** The card that stands for the order until the server's list has it. */
export function cardFromEvent(event: KitchenNewOrderEvent, user: AuthUser): KitchenOrderCard {
  const station = cookStation(user);
  const type = textOf(event.orderType).toLowerCase();
  const isAtTable = !['counter', 'takeaway', 'delivery', 'pre-order'].includes(type);
  return {
    _id: textOf(event.orderId),
    orderNumber: event.orderNumber,
    // Of other orders it is a word such as "Takeaway".
    tableNumber: textOf(event.tableNumber) || (isAtTable ? textOf(event.tableName) : ''),
    orderType: event.orderType,
    createdBy: event.createdBy,
    // Nobody of the staff has begun it.
    customerTableQrOrder: isAtTable && event.createdBy === null,
    status: 'pending',
    createdAt: event.createdAt || new Date().toISOString(),
    kitchenId: event.kitchenId || station,
    kitchenStation: station,
    kitchenName: event.kitchenName || kitchenNameOf(user),
    dispatchKey: textOf(event.dispatchKey) || undefined,
    printJobId: event.printJobId || null,
    actorUserId: event.actorUserId,
    items: event.items ?? [],
    // Without a text, what the board knows of the order stays.
    customerNotes: typeof event.customerNotes === 'string' ? event.customerNotes : undefined,
  };
}

export const kitchenNameOf = (user: AuthUser | null | undefined): string =>
  textOf(user?.assignedKitchenName) || 'Main Kitchen';
