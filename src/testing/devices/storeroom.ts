import { mainRestaurantId } from '@sandbox/core/seeding';
import type { Purchase } from '@sandbox/procurement/types';
import type { Bench } from '@sandbox/testing/bench';
import type { NewDelivery } from '@/domain/procurement/deliveries';
import type { PurchaseEntry } from '@/domain/procurement/types';
import { Device } from './device';
import type { Load } from './freshModules';

const open = (load: Load) => ({
  ...load<typeof import('@/domain/procurement/deliveries')>('@/domain/procurement/deliveries'),
  ...load<typeof import('@/domain/notifications/toastStore')>('@/domain/notifications/toastStore'),
});

/** The device of somebody who takes in goods. */
export class Storeroom extends Device<ReturnType<typeof open>> {
  protected override readonly slowKeys = /^tavolex-deliveries/;
  protected readonly open = open;

  protected override install(): void {
    this.app.sendDeliveriesOfWhoeverComes();
  }

  /** Deliveries that wait for the server, and those that it refused. */
  readonly kept = () => this.app.useDeliveryStore.getState().deliveries;
}

/** The goods that somebody types in for an order, with what the screen showed then. */
export function deliveryOf(order: Purchase, receivedQuantity: number, bill: PurchaseEntry | null) {
  const [line] = order.items;
  const goods = {
    items: [{ ingredientId: line!.ingredient._id, receivedQuantity, purchasePricePerUnit: 42 }],
  };
  return {
    orderId: order._id,
    seen: order.items.map((item) => item.receivedQuantity),
    seenLines: order.items.map(({ ingredient }) => ingredient._id),
    goods,
    bill,
  } satisfies NewDelivery;
}

export function billOf(invoiceNumber: string, qty: number): PurchaseEntry {
  const totals = { taxable: 42 * qty, cgst: 0, sgst: 0, igst: 0 };
  const line = { itemName: 'Tomato', itemId: '', qty, unit: 'kg', purchasePrice: 42, gstPct: 0 };
  return {
    supplierName: 'Greenbasket Growers',
    invoiceNumber,
    invoiceDate: '2026-03-05',
    purchaseType: 'Credit',
    paymentStatus: 'Unpaid',
    isInterState: false,
    items: [{ ...line, ...totals, total: totals.taxable }],
    summary: { ...totals, grandTotal: totals.taxable, paidAmount: 0, balanceAmount: totals.taxable },
    paidAmount: 0,
  };
}

/** The quantities that have come into stock, and the numbers of the bills. */
export const booksOf = ({ world }: Bench) => ({
  goods: world.movements.all(mainRestaurantId).map(({ quantity }) => quantity),
  bills: world.purchaseEntries.all(mainRestaurantId).map(({ invoiceNumber }) => invoiceNumber),
});

/** Leaves these orders and nothing that was ever bought. */
export function emptyStoreroom({ world }: Bench, orders: readonly Purchase[]): Purchase[] {
  world.movements.replaceAll([]);
  world.purchaseEntries.replaceAll([]);
  world.repeats.clear();
  world.faults.clear();
  world.log.clear();
  world.purchases.replaceAll(structuredClone(orders) as Purchase[]);
  return world.purchases.all(mainRestaurantId);
}
