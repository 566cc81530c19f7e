import { Colors } from '@/theme';

/** Sample states with their colours, as an area's own table has them. */
export const looks = {
  waiting: { bg: Colors.badge.warning.bg, fg: Colors.badge.warning.text },
  done: { bg: Colors.badge.success.bg, fg: Colors.badge.success.text },
  late: { bg: Colors.badge.error.bg, fg: Colors.badge.error.text, border: Colors.badge.error.text },
};
