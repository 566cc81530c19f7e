import { Pill } from '@/components/Pill';
import { Colors } from '@/theme';

interface Props {
  label: string;
  tone: 'success' | 'warning' | 'error' | 'info';
}

/** The state of a printer, or of something that it needs, such as Bluetooth. */
export function StatePill({ label, tone }: Props) {
  const { bg, text } = Colors.badge[tone];
  return <Pill label={label} look={{ bg, fg: text }} />;
}
