import { haptics } from '@/platform/haptics';

export type HapticKind = 'light' | 'medium' | 'heavy' | 'success' | 'warning' | 'error' | 'selection';

/**
 * A short response to a touch, also while notifications are muted. Never fails: the device layer ignores a missing or
 * failing vibrator.
 */
export async function triggerHaptic(kind: HapticKind): Promise<void> {
  switch (kind) {
    case 'light':
    case 'medium':
    case 'heavy':
      return haptics.impact(kind);
    case 'success':
    case 'warning':
    case 'error':
      return haptics.notify(kind);
    case 'selection':
      return haptics.selection();
  }
}
