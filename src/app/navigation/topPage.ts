import type { NavigationState } from '@react-navigation/native';
import { noteArrival } from '@/platform/secondTap';

let topPage: string | undefined;

/** Hears of each change of the navigation. Another tab is none: its button stays under the finger. */
export function watchTopPage(state: NavigationState | undefined): void {
  const page = state?.routes.at(-1)?.key;
  if (topPage && page !== topPage) noteArrival();
  topPage = page;
}
