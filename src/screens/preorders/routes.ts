import type { Routes } from '@/screens/areaRoutes';

export type PreordersRoutes = {
  PreordersList: undefined;
};

export const preordersRoutes: Routes<PreordersRoutes> = {
  PreordersList: { title: (t) => t.preordersListTitle },
};
