import { Pill } from '@/components/Pill';
import { poStatusLabel } from '@/domain/procurement/orderLabels';
import { Colors } from '@/theme';

const { neutral, info, warning, success, error } = Colors.badge;
const LOOKS: Record<string, typeof neutral | typeof info | typeof warning | typeof success | typeof error> = {
  sent: info,
  partially_received: warning,
  received: success,
  cancelled: error,
};

export function PurchaseStatusBadge({ status }: { status: string }) {
  const { bg, text } = LOOKS[status] ?? neutral;
  return <Pill label={poStatusLabel(status)} look={{ bg, fg: text }} />;
}
