import { always, type Routes } from '@/screens/areaRoutes';

export type ReviewsRoutes = {
  ReviewsManagement: undefined;
};

export const reviewsRoutes: Routes<ReviewsRoutes> = {
  ReviewsManagement: { title: always('Reviews') },
};
