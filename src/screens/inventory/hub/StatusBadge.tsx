import { Pill } from '@/components/Pill';
import { type StockHealth, stockHealthLooks } from '@/domain/inventory/stockHealth';
import { Colors } from '@/theme';

export function StatusBadge({ status }: { status: StockHealth }) {
  const { label, tone } = stockHealthLooks[status];
  const { bg, text } = Colors.badge[tone];
  return <Pill dot label={label} look={{ bg, fg: text }} />;
}
