import { Colors } from '@/theme';

/** As an area's table of states has them. */
export const looks = {
  waiting: { bg: Colors.badge.warning.bg, fg: Colors.badge.warning.text },
  done: { bg: Colors.badge.success.bg, fg: Colors.badge.success.text },
  late: { bg: Colors.badge.error.bg, fg: Colors.badge.error.text, border: Colors.badge.error.text },
};
