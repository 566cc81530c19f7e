import { orderTypeOf, statusOf } from '@/domain/orders/rules/fields';
import { soldSize } from '@/domain/orders/rules/printableNames';
import type { PosOrderItem } from '@/domain/orders/types';
import { isRecord, textOf } from '@/utils/serverValues';
import type { KitchenOrderCard } from './types';

/* How a kitchen's board puts orders into words. */

export function kitchenOrderLabel({ orderNumber, tokenNumber }: KitchenOrderCard): string {
  if (textOf(orderNumber)) return `Order #${textOf(orderNumber)}`;
  return textOf(tokenNumber) ? `Pickup #${textOf(tokenNumber)}` : 'New order';
}

export function kitchenTableNumber({ table, tableNumber }: KitchenOrderCard): string {
  return (isRecord(table) && textOf(table.tableNumber)) || textOf(tableNumber);
}

export function kitchenTableLabel(card: KitchenOrderCard): string {
  const table = kitchenTableNumber(card);
  if (table) return `Table ${table}`;
  const type = orderTypeOf(card);
  if (type !== 'counter') return type === 'takeaway' ? 'Parcel' : 'Kitchen';
  const [token, customer] = [textOf(card.tokenNumber), textOf(card.customerName)];
  if (!token) return 'Counter QR';
  return customer ? `Pickup #${token} · ${customer}` : `Pickup #${token}`;
}

interface KitchenLine {
  key: string;
  quantity: number;
  name: string;
  notes: string;
  /** Cooked already: it stays readable for whoever carries the order out. */
  isDone: boolean;
  /** It was added when the rest of the order was being cooked. */
  isAdded: boolean;
}

/** Servers that give their lines no ids are told apart by the place in the order. */
export const lineKey = (line: PosOrderItem, place: number): string => textOf(line._id) || String(place);

export const quantityOf = (line: PosOrderItem): number => Math.max(1, Number(line.quantity ?? line.qty) || 1);

export function kitchenLines(card: KitchenOrderCard): KitchenLine[] {
  const isBegun = (line: PosOrderItem) => ['preparing', 'ready'].includes(statusOf(line));
  const isOrderBegun = card.items?.some(isBegun) === true;
  return (card.items ?? []).map((line, place) => {
    const dish = isRecord(line.menuItem) ? line.menuItem : {};
    const names = [dish.name, line.snapshotName, line.customName, line.name].map(textOf);
    return {
      key: lineKey(line, place),
      quantity: quantityOf(line),
      // Half a portion is another dish to cook, and only the name under which it was sold tells it.
      name: (names.find(Boolean) ?? 'Item') + soldSize(dish.name, line.snapshotName),
      notes: textOf(line.notes),
      isDone: statusOf(line) === 'ready',
      isAdded: isOrderBegun && !isBegun(line),
    };
  });
}
