import { hourMs, minuteMs } from '../core/time';
import { isPaid } from './rules';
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

/** The stations that have a cook. */
export type Staffed = ReadonlySet<string>;

/** Where a line is cooked: what a station without a cook would cook comes to the kitchen. */
export const stationOf = ({ kitchenStation }: OrderLine, staffed: Staffed): string =>
  staffed.has(kitchenStation) ? kitchenStation : 'kitchen';

/** Brings the lines, or some of them alone, to what a status says of them. They never go back. */
export function cookedLines(
  lines: OrderLine[],
  status: OrderStatus,
  isMeant: (line: OrderLine) => boolean = () => true,
): OrderLine[] {
  const cooked = cookedBy[status];
  if (!cooked) return lines;
  return lines.map((line) =>
    !line.awaitingGuestQrAddonAccept && isMeant(line) && stepOf(line) < steps.indexOf(cooked)
      ? { ...line, status: cooked }
      : line,
  );
}

/**
 * A line is left out while it waits to be accepted, and when it was cooked without the boards. Tests also store orders with
 * a null line.
 */
export function isForBoards(order: Order, line: OrderLine | null): boolean {
  if (!order.sendToKitchen || !line || line.awaitingGuestQrAddonAccept) return false;
  const rule = order.offBoard[line._id];
  return !rule || (rule === 'oncePaid' && !isPaid(order));
}

/** The lines that a station has to cook. */
export const stationLines = (order: Order, station: string, staffed: Staffed): OrderLine[] =>
  order.items.filter((line) => isForBoards(order, line) && stationOf(line, staffed) === station);

/**
 * Lines that reach the server so long after they were ordered have been cooked, from the ticket that their device has printed
 * or without one: nobody is called for them.
 */
export function linesCookedBefore(
  lines: readonly OrderLine[],
  ageMs: number,
  kotPrinted = false,
): Order['offBoard'] {
  const isLate = ageMs > (kotPrinted ? 30 * minuteMs : 2 * hourMs);
  return isLate ? Object.fromEntries(lines.map(({ _id }) => [_id, 'oncePaid'])) : {};
}

/** Guests who have paid and have waited longer than this for their food must have left. */
const mostWaitedMs = 2 * hourMs;

/** How far a station is with its lines of an order: as far as the last of them, also when the guests have paid. */
export function stationStatus(
  { status, payment }: Order,
  lines: readonly OrderLine[],
  nowMs: number,
): OrderStatus {
  const step = steps[Math.min(...lines.map(stepOf))];
  const isWaitedFor = payment !== null && nowMs - Date.parse(payment.at) <= mostWaitedMs;
  if (status === 'served' || status === 'cancelled') return status;
  if (status === 'completed' && (step === 'ready' || !isWaitedFor)) return status;
  return step === 'preparing' || step === 'ready' ? step : 'confirmed';
}
