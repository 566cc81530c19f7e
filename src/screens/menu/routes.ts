/*
 * Names the screens of the menu area with their params, titles and loaders. A screen's code is
 * imported within a function, so reading this table doesn't load it.
 */
import { itemId } from '@/domain/menu/accessors';
import type { MenuItem } from '@/domain/menu/types';
import type { Gate, Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { isAdminUser } from '@/server/session/roles';

export type MenuRoutes = {
  MenuManage: undefined;
  CategoryManage: undefined;
  /** Without `item` the screen creates a new dish. */
  EditItem: { item?: MenuItem } | undefined;
};

const gate: Gate = { allows: isAdminUser, title: (t) => t.menuManageAccessTitle };

export const menuRoutes: Routes<MenuRoutes> = {
  MenuManage: {
    title: (t) => t.menu,
    screen: lazyScreen(async () => (await import('./manage/MenuManageScreen')).MenuManageScreen),
    gate,
  },
  CategoryManage: {
    // An empty or absent title falls back to the plain word for category.
    title: (t) => t.mastersCategoryTitle || t.category,
    screen: lazyScreen(async () => (await import('./CategoryManageScreen')).CategoryManageScreen),
    gate,
  },
  EditItem: {
    // The id decides and not `item` itself, so a dish with an empty id also gets the title of a
    // new one.
    title: (t, params) => (itemId(params?.item) ? t.editItem : t.newItem),
    screen: lazyScreen(async () => (await import('./edit/EditItemScreen')).EditItemScreen),
  },
};
