/*
 * Four gates that share one `allows` rule, taken from the stock gate, so changing it there changes
 * them all; only titles differ.
 */
import type { Gate } from '@/screens/areaRoutes';
import { stockGate } from '@/screens/inventory/stockGate';

const { allows } = stockGate;

export const orderGate: Gate = { allows, title: (t) => t.poAccessTitle };
export const vendorGate: Gate = { allows, title: (t) => t.vendorAccessTitle };
export const billGate: Gate = { allows, title: (t) => t.peAccessTitle };
export const wastageGate: Gate = { allows, title: (t) => t.wastageAccessTitle };
