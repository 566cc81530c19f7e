/*
 * Declares the crew route, whose screen module is imported only on demand and whose gate decides
 * by `isRestaurantOwner`; header and gate share one title.
 */
import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { isRestaurantOwner } from '@/server/session/roles';

export type CrewRoutes = {
  CrewManagement: undefined;
};

const title = always('Crew Management');

export const crewRoutes: Routes<CrewRoutes> = {
  CrewManagement: {
    title,
    screen: lazyScreen(async () => (await import('./CrewManagementScreen')).CrewManagementScreen),
    gate: { allows: isRestaurantOwner, title },
  },
};
