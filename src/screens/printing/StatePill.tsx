import { Pill } from '@/components/Pill';
import { Colors } from '@/theme';

interface Props {
  label: string;
  tone: 'success' | 'warning' | 'error' | 'info';
}

/** How a printer, or what it needs, is. */
export function StatePill({ label, tone }: Props) {
  const { bg, text } = Colors.badge[tone];
  return <Pill label={label} look={{ bg, fg: text }} />;
}
