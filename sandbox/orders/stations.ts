import { hasEnded } from './rules';
import type { CookingStatus, Order, OrderLine, OrderStatus } from './types';

const steps: CookingStatus[] = ['pending', 'preparing', 'ready'];
const stepOf = ({ status }: OrderLine): number => Math.max(0, steps.indexOf(status));

/** What the status of an order says of its lines. */
const cookedBy: Partial<Record<OrderStatus, CookingStatus>> = {
  preparing: 'preparing',
  ready: 'ready',
  served: 'ready',
  completed: 'ready',
};

/** Brings the lines, or those of one station alone, to what a status says of them. They never go back. */
export function cookedLines(lines: OrderLine[], status: OrderStatus, station?: string): OrderLine[] {
  const cooked = cookedBy[status];
  if (!cooked) return lines;
  return lines.map((line) => {
    const isMeant = !line.awaitingGuestQrAddonAccept && (!station || line.kitchenStation === station);
    return isMeant && stepOf(line) < steps.indexOf(cooked) ? { ...line, status: cooked } : line;
  });
}

/** The lines that a station has to cook; none while the order waits to be accepted. */
export const stationLines = ({ items, sendToKitchen }: Order, station: string): OrderLine[] =>
  sendToKitchen
    ? items.filter((line) => line.kitchenStation === station && !line.awaitingGuestQrAddonAccept)
    : [];

/** How far a station is with an order: as far as its last line. */
export function stationStatus(order: Order, station: string): OrderStatus {
  if (order.status === 'served' || hasEnded(order)) return order.status;
  const step = steps[Math.min(...stationLines(order, station).map(stepOf))];
  return step === 'preparing' || step === 'ready' ? step : 'confirmed';
}
