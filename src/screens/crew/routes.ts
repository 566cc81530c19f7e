import { always, type Routes } from '@/screens/areaRoutes';

export type CrewRoutes = {
  CrewManagement: undefined;
};

export const crewRoutes: Routes<CrewRoutes> = {
  CrewManagement: { title: always('Crew Management') },
};
