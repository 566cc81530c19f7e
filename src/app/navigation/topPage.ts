import type { NavigationState } from '@react-navigation/native';
import { noteArrival } from '@/platform/secondTap';

let topPage: string | undefined;

/**
 * After a tap has opened or closed a page, `noteArrival` makes the place of the tap rest for a moment. A change of
 * tab needs no rest: the tab's button is still under the finger.
 */
export function watchTopPage(state: NavigationState | undefined): void {
  const page = state?.routes.at(-1)?.key;
  if (topPage && page !== topPage) noteArrival();
  topPage = page;
}
