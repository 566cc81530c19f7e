/*
 * Registers the reviews screen under its route name, without parameters, and imports its module
 * only when the loader runs.
 */
import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';

export type ReviewsRoutes = {
  ReviewsManagement: undefined;
};

export const reviewsRoutes: Routes<ReviewsRoutes> = {
  ReviewsManagement: {
    title: always('Reviews'),
    screen: lazyScreen(async () => (await import('./ReviewsManagementScreen')).ReviewsManagementScreen),
  },
};
