import type { Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';

export type PreordersRoutes = {
  PreordersList: undefined;
};

export const preordersRoutes: Routes<PreordersRoutes> = {
  PreordersList: {
    title: (t) => t.preordersListTitle,
    screen: lazyScreen(async () => (await import('./list/PreordersListScreen')).PreordersListScreen),
  },
};
