import type { QueryFunctionContext } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { tableAPI } from '@/domain/tables/api';
import { buildCounterQrUrl, buildPublicStoreUrl, buildQrCodeImageUrl } from '@/domain/tables/publicLinks';
import { shortAtFirst } from '@/server/cache/firstTry';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { entityId } from '@/utils/ids';
import {
  formatDecimal,
  membersOf,
  readText,
  type UnknownRecord,
  unwrapPaginated,
} from '@/utils/serverValues';

/* The restaurant's page on which guests order: its links, their codes, and how it takes orders. */

/** Settings of the page that are on or off, as they are where the server doesn't say. */
const DEFAULTS = {
  enableCounterPickup: true,
  requireCustomerName: true,
  allowDineInWithoutTable: false,
  enableTakeaway: true,
  enableDineIn: true,
  autoConfirmOrders: true,
  instantKot: true,
  allowOnlinePayment: true,
  allowPayAtCounter: true,
};

export type StoreSwitch = keyof typeof DEFAULTS;

export interface OnlineStoreSettings extends Record<StoreSwitch, boolean> {
  /** Stands before the numbers that guests are called by: up to three capitals or digits. */
  pickupTokenPrefix: string;
}

export interface OnlineStore {
  restaurantName: string;
  /** '' where the server has made none; the same for the pictures. */
  storeLink: string;
  counterLink: string;
  storeQrImage: string;
  counterQrImage: string;
  settings: OnlineStoreSettings;
  ordersToday: number;
  revenueToday: number;
}

const DEFAULT_PREFIX = 'A';

/** The part of a typed text that may be used as a prefix. */
export const cleanTokenPrefix = (text: string): string =>
  text
    .replace(/[^A-Za-z0-9]/g, '')
    .toUpperCase()
    .slice(0, 3);

export const tokenPrefixOf = (text: unknown): string => readText(text).toUpperCase() || DEFAULT_PREFIX;

function readSettings(settings: UnknownRecord): OnlineStoreSettings {
  const switches = Object.entries(DEFAULTS).map(([name, isOn]) => [
    name,
    isOn ? settings[name] !== false : settings[name] === true,
  ]);
  return { ...Object.fromEntries(switches), pickupTokenPrefix: tokenPrefixOf(settings.pickupTokenPrefix) };
}

export function readOnlineStore(data: UnknownRecord, userRestaurantId: string): OnlineStore {
  const restaurant = membersOf(data.restaurant);
  const store = membersOf(data.store);
  const figures = membersOf(data.dashboard);
  const storeLink = readText(store.publicStoreUrl) || buildPublicStoreUrl(readText(store.slug));
  const counterLink =
    readText(store.counterQrUrl) || buildCounterQrUrl(entityId(restaurant) || userRestaurantId);
  return {
    restaurantName: readText(restaurant.name) || 'Restaurant',
    storeLink,
    counterLink,
    storeQrImage: readText(store.qrCodeUrl) || (storeLink && buildQrCodeImageUrl(storeLink)),
    counterQrImage: readText(store.counterQrCodeUrl) || (counterLink && buildQrCodeImageUrl(counterLink)),
    settings: readSettings(membersOf(store.settings)),
    ordersToday: formatDecimal(figures.ordersToday),
    revenueToday: formatDecimal(figures.revenueToday),
  };
}

const STORE_KEY = ['online-ordering', 'dashboard'];

async function fetchOnlineStore(context: QueryFunctionContext): Promise<OnlineStore> {
  const reply = await orderAPI.getOnlineOrderingDashboard(shortAtFirst(context));
  const { success, message, data } = membersOf(reply.data);
  if (success !== true) throw new Error(readText(message) || 'Could not load online ordering dashboard');
  return readOnlineStore(membersOf(data), restaurantIdOf(useAuthStore.getState().user) ?? '');
}

export const useOnlineStore = () => useFreshQuery({ queryKey: STORE_KEY, queryFn: fetchOnlineStore });

export const saveStoreSetting = <Name extends keyof OnlineStoreSettings>(
  name: Name,
  value: OnlineStoreSettings[Name],
) => orderAPI.patchOnlineOrderingSettings({ [name]: value });

/** A table as its printed code names it. */
export interface TableCode {
  _id: string;
  tableNumber: string;
}

const TABLES_A_PAGE = 200;
const MOST_PAGES = 20;

/** Of the tables in use: guests who scan another one's code would order where nobody serves. */
export async function fetchTableCodes(): Promise<TableCode[]> {
  const codes: TableCode[] = [];
  for (let page = 1, pages = 1; page <= Math.min(pages, MOST_PAGES); page++) {
    const { data } = await tableAPI.getTables({ page, limit: TABLES_A_PAGE, includeTotal: '1' });
    const reply = unwrapPaginated<UnknownRecord>(data, page);
    pages = reply.pages;
    for (const { _id, tableNumber, isActive } of reply.items) {
      if (!_id || isActive === false) continue;
      codes.push({ _id: String(_id), tableNumber: String(tableNumber || _id) });
    }
  }
  return codes;
}

export const useTableCodes = () =>
  useFreshQuery({ queryKey: ['online-ordering', 'table-codes'], queryFn: fetchTableCodes });
