import type { MenuItem } from '@/domain/menu/types';
import type { Routes } from '@/screens/areaRoutes';

export type MenuRoutes = {
  MenuManage: undefined;
  CategoryManage: undefined;
  /** Without an item it makes a new one. */
  EditItem: { item?: MenuItem } | undefined;
};

export const menuRoutes: Routes<MenuRoutes> = {
  MenuManage: { title: (t) => t.menu },
  CategoryManage: { title: (t) => t.mastersCategoryTitle || t.category },
  EditItem: { title: (t) => t.editItem },
};
