import { unitsPerAverage } from '@/domain/inventory/units';
import { ApiError, conflict, invalid } from '../core/errors';
import { tidy } from '../stock/recipes';
import type { Material } from '../stock/types';
import type { Purchase, PurchaseLine } from './types';

interface Arrival {
  ingredientId: string;
  /** What arrives now. */
  receivedQuantity: number;
  purchasePricePerUnit: number;
}

/** Conversions between units leave errors as small as this. */
const tolerance = 0.000001;

const totalStatus = (items: PurchaseLine[]): Purchase['status'] =>
  items.every((line) => line.receivedQuantity >= line.orderedQuantity - tolerance)
    ? 'received'
    : 'partially_received';

/** Returns the order after an arrival. If one line is wrong, it refuses all of them. */
export function receive(
  { status, items }: Pick<Purchase, 'status' | 'items'>,
  arrivals: Arrival[],
): Pick<Purchase, 'status' | 'items'> {
  if (status === 'received') throw conflict('This order is already received.');
  if (status === 'cancelled') throw conflict('This order is cancelled.');
  const lines = items.map((line) => ({ ...line }));
  for (const { ingredientId, receivedQuantity, purchasePricePerUnit } of arrivals) {
    const line = lines.find(({ ingredient }) => ingredient._id === ingredientId);
    if (!line) throw invalid('This raw material is not on the order.');
    const open = tidy(line.orderedQuantity - line.receivedQuantity);
    if (receivedQuantity > open + tolerance) {
      const { name, unit } = line.ingredient;
      throw new ApiError(422, 'OVER_RECEIPT', `Only ${Math.max(0, open)} ${unit} of ${name} are still open.`);
    }
    line.receivedQuantity = tidy(line.receivedQuantity + receivedQuantity);
    line.purchasePricePerUnit = purchasePricePerUnit;
  }
  return { status: totalStatus(lines), items: lines };
}

type Prices = Pick<Material, 'averagePurchasePrice' | 'lastPurchasePrice' | 'costPerUnit'>;

/** The prices of a material after some of it was bought. */
export function pricesAfter(
  {
    unit,
    currentStock,
    averagePurchasePrice,
  }: Pick<Material, 'unit' | 'currentStock' | 'averagePurchasePrice'>,
  quantity: number,
  price: number,
): Prices {
  const bought = price * unitsPerAverage(unit);
  // Stock that never had a price would make everything look cheaper than it is.
  const before = averagePurchasePrice > 0 ? currentStock : 0;
  const average = (before * averagePurchasePrice + quantity * bought) / (before + quantity);
  return { averagePurchasePrice: tidy(average), lastPurchasePrice: price, costPerUnit: price };
}
