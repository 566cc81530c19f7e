import {
  type InfiniteData,
  infiniteQueryOptions,
  type QueryClient,
  queryOptions,
} from '@tanstack/react-query';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { refetchLists } from '@/server/cache/refetchLists';
import { isAuthSessionEndedError, isNetworkError } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import { isRecord, membersOf, unwrapList } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { chunkMenuRows } from './accessors';
import { menuAPI } from './api';
import { isValidMenuItem, loadCategoriesCache, loadMenuCache, saveCategoriesCache } from './deviceCopy';
import type { MenuCategory, MenuItem } from './types';

export interface MenuCatalogPage {
  items: MenuItem[];
  /** Missing on the last page. */
  nextPage?: number;
  /** How many dishes the whole menu has, when the server says so. */
  menuCatalogTotal?: number;
  /** Read from the device: the server hasn't confirmed it since the start. */
  isSaved?: boolean;
}

/** The same for every page: a server counts pages in this size. */
const PAGE_SIZE = 200;

const MINUTE = 60_000;
const MENU_FRESH_MS = 30 * MINUTE;
const KEPT_MS = 4 * 60 * MINUTE;

/** All lists of a restaurant's dishes begin with the first two parts. */
export const menuQueryKey = (restaurantId: string, ingredientCheck: boolean) =>
  ['menu', restaurantId, { ingredientCheck }] as const;

let onMenuFetched = () => {};

/** Lets the part that tells how old the menu is hear of each page that arrives. */
export function setMenuFetchedListener(listener: () => void): void {
  onMenuFetched = listener;
}

export async function fetchMenuItemsPage(
  restaurantId: string,
  page: number,
  { ingredientCheck = false, category }: { ingredientCheck?: boolean; category?: string } = {},
): Promise<MenuCatalogPage> {
  const query = { page, limit: PAGE_SIZE, ingredientCheck, restaurantId, ...(category && { category }) };
  const { data } = await menuAPI.getMenuItems(query);
  const list = unwrapList(data);
  const { pages, total, ...paging } = membersOf(membersOf(data).pagination);
  const isPaged = Number(pages) > 0 && Number.isFinite(Number(paging.page));
  const hasMore = isPaged ? Number(paging.page) < Number(pages) : list.length >= PAGE_SIZE;
  if (list.length > 0 && !category) onMenuFetched();
  return {
    items: list.filter(isValidMenuItem),
    ...(hasMore && { nextPage: page + 1 }),
    ...(total != null && Number(total) >= 0 && { menuCatalogTotal: Number(total) }),
  };
}

/**
 * The dishes of one category, as the server has them now. It can't look for dishes without a category: then it gives all.
 */
export async function fetchMenuCategory(restaurantId: string, category: string): Promise<MenuItem[]> {
  const items: MenuItem[] = [];
  for (let next: number | undefined = 1; next !== undefined; ) {
    const page: MenuCatalogPage = await fetchMenuItemsPage(restaurantId, next, { category });
    items.push(...page.items);
    next = page.nextPage;
  }
  return items;
}

export async function fetchCategoriesForRestaurant(restaurantId: string): Promise<MenuCategory[]> {
  const { data } = await menuAPI.getCategories(restaurantId);
  const found = isRecord(data) ? (data.data ?? data.categories) : data;
  if (!Array.isArray(found)) return [];
  // An empty list too, or the device would bring the last category back.
  void saveCategoriesCache(restaurantId, found);
  return found;
}

const ownPace = {
  gcTime: KEPT_MS,
  refetchOnWindowFocus: false,
  retry: (failures: number, error: unknown) =>
    !isAuthSessionEndedError(error) && failures < (isNetworkError(error) ? 1 : 2),
} as const;

type MenuData = InfiniteData<MenuCatalogPage, number>;

const hasDishes = (menu: MenuData | undefined): boolean =>
  menu?.pages.some(({ items }) => items.length > 0) === true;

function hasSamePages(before: unknown, next: unknown): boolean {
  const known = (before as MenuData | undefined)?.pages;
  const { pages } = next as MenuData;
  return known?.length === pages.length && known.every((page, place) => page === pages[place]);
}

/** When it is fetched anew, all pages that were read are read again and replaced together. */
export const menuQuery = (restaurantId: string, ingredientCheck: boolean) =>
  infiniteQueryOptions({
    ...ownPace,
    queryKey: menuQueryKey(restaurantId, ingredientCheck),
    async queryFn({ client, queryKey, pageParam }) {
      const page = await fetchMenuItemsPage(restaurantId, pageParam, { ingredientCheck });
      const known = client.getQueryData<MenuData>(queryKey);
      // The first dish has brought a category with it.
      if (known && !hasDishes(known) && page.items.length > 0) refetchLists(['categories', restaurantId]);
      return shareById(known?.pages[pageParam - 1], page);
    },
    // `queryFn` compares the dishes page by page: a thousand at once would hold up whoever taps on one.
    structuralSharing: (before, next) => (hasSamePages(before, next) ? before : next),
    initialPageParam: 1,
    getNextPageParam: ({ nextPage }: MenuCatalogPage) => nextPage,
    staleTime: MENU_FRESH_MS,
    // A till stands open all day, and prices change meanwhile. In a new restaurant staff wait for the first dish.
    refetchInterval: ({ state }) => (hasDishes(state.data) ? MENU_FRESH_MS : MINUTE),
    refetchOnMount: ({ state }) => state.isInvalidated,
  });

export const categoriesQuery = (restaurantId: string) =>
  queryOptions({
    ...ownPace,
    queryKey: ['categories', restaurantId],
    queryFn: () => fetchCategoriesForRestaurant(restaurantId),
    structuralSharing: shareById,
    staleTime: 60 * MINUTE,
    // As with the dishes: tills that stand open all day have to offer new categories too.
    refetchInterval: 60 * MINUTE,
  });

/** The menu as the signed-in user's restaurant reads it: with the state of the ingredients where it counts them. */
const ownMenuQuery = (restaurantId: string) =>
  menuQuery(restaurantId, isRawMaterialManagementEnabled(useAuthStore.getState().user));

/** Lays the device's copy into the cache where that is still empty. True when there was one. */
export async function hydrateMenuBillingCache(client: QueryClient, restaurantId: string): Promise<boolean> {
  if (!restaurantId) return false;
  const [items, categories] = await Promise.all([
    loadMenuCache(restaurantId),
    loadCategoriesCache(restaurantId),
  ]);
  const { queryKey } = ownMenuQuery(restaurantId);
  if (items.length > 0 && !client.getQueryData(queryKey)) {
    // In pages of the server's size, so that the next reading replaces all of them.
    const pages = chunkMenuRows(items, PAGE_SIZE).map((rows, index, { length }) => ({
      items: rows,
      menuCatalogTotal: items.length,
      isSaved: true,
      ...(index + 1 < length && { nextPage: index + 2 }),
    }));
    client.setQueryData(queryKey, { pages, pageParams: pages.map((_, index) => index + 1) });
  }
  const { queryKey: categoriesKey } = categoriesQuery(restaurantId);
  if (categories.length > 0 && !client.getQueryData(categoriesKey)) {
    // It may be days old: the server is asked at once.
    client.setQueryData(categoriesKey, categories, { updatedAt: 0 });
  }
  return items.length > 0 || categories.length > 0;
}

/** What the billing screen needs first: from the device, then from the server. Never fails. */
export async function prefetchPosBillingCaches(client: QueryClient, restaurantId: string): Promise<void> {
  if (!restaurantId) return;
  await hydrateMenuBillingCache(client, restaurantId);
  await Promise.all([
    client.prefetchInfiniteQuery(ownMenuQuery(restaurantId)),
    client.prefetchQuery(categoriesQuery(restaurantId)),
  ]);
}
