/*
 * Turns an order's status into a pill, with the label and tone that `orderWords` gives for lists.
 */
import { Pill } from '@/components/Pill';
import { orderWords } from '@/domain/procurement/orderLabels';
import { Colors } from '@/theme';

export function PurchaseStatusBadge({ status }: { status: string }) {
  const [label, tone] = orderWords(status).list;
  const { bg, text } = Colors.badge[tone];
  return <Pill label={label} look={{ bg, fg: text }} />;
}
