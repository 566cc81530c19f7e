import type { KotLine, PosOrder } from '@/domain/orders/types';
import { isRecord, textOf } from '@/utils/serverValues';
import { thermalPrintLineName } from './printableNames';

export function kotLinesFromOrderPayload(order: PosOrder | null | undefined): KotLine[] {
  if (!isRecord(order) || !Array.isArray(order.items)) return [];
  return order.items.map((line) => {
    const item = isRecord(line.menuItem) ? line.menuItem : {};
    const price = Number(line.price ?? item.price) || 0;
    return {
      menuItem: { name: thermalPrintLineName(line), nameHi: textOf(item.nameHi), price },
      quantity: Math.max(1, Number(line.quantity) || 1),
      price,
      notes: String(line.notes ?? ''),
    };
  });
}
