import { localDate } from '../core/time';
import type { World } from '../core/world';
import type { Restaurant, RestaurantSettings } from '../restaurant/types';

type NumberSettings = Pick<RestaurantSettings, 'invoicePrefix' | 'invoiceNumberFormat' | 'branchCode'>;

/** "FY25-26" for a date from April 2025 to March 2026. */
function financialYear(date: string): string {
  const year = Number(date.slice(0, 4)) - (date.slice(5, 7) < '04' ? 1 : 0);
  return `FY${String(year % 100).padStart(2, '0')}-${String((year + 1) % 100).padStart(2, '0')}`;
}

export function billNumberText(settings: NumberSettings, sequence: number, atMs: number): string {
  const date = localDate(atMs);
  const digits = String(sequence).padStart(6, '0');
  switch (settings.invoiceNumberFormat) {
    case 'sequential':
      return `${settings.invoicePrefix}-${digits}`;
    case 'branch_sequential':
      return `${settings.branchCode.trim().slice(0, 6) || 'RST'}-${digits}`;
    case 'fy_sequential':
      return `${financialYear(date)}-${digits}`;
    default:
      return `${settings.invoicePrefix}-${date.replaceAll('-', '')}-${digits}`;
  }
}

const nextSequence = ({ settings, lastBillSequence }: Restaurant): number =>
  Math.max(settings.invoiceSequenceStart, lastBillSequence + 1);

/** A preview: the number isn't used up. */
export const nextBillNumber = (restaurant: Restaurant, atMs: number): string =>
  billNumberText(restaurant.settings, nextSequence(restaurant), atMs);

/** `atMs`: when the bill was made. It may reach the server days later, and in another financial year. */
export function takeBillNumber(world: World, restaurant: Restaurant, atMs: number): string {
  const billNumber = nextBillNumber(restaurant, atMs);
  world.restaurants.patch(restaurant, { lastBillSequence: nextSequence(restaurant) });
  return billNumber;
}

/** One more than the highest number that the texts end in. */
const following = (texts: string[]): number =>
  1 + Math.max(0, ...texts.map((text) => Number(/\d+$/.exec(text)?.[0] ?? 0)));

/** The running numbers of a new order follow from the orders that are there. */
export function runningNumbers(
  world: World,
  { _id, settings, store }: Restaurant,
  businessDate: string,
): { orderNumber: string; kotNumber: string; tokenNumber: string } {
  const orders = world.orders.all(_id);
  const ofDay = orders.filter((order) => order.businessDate === businessDate);
  const kot = following(ofDay.map((order) => order.kotNumber));
  // Counted, because the prefix of a token may end in digits itself.
  const token = 1 + ofDay.filter((order) => order.tokenNumber !== null).length;
  return {
    orderNumber: String(following(orders.map((order) => order.orderNumber))),
    kotNumber: `${settings.kotPrefix}-${String(kot).padStart(4, '0')}`,
    tokenNumber: store.settings.pickupTokenPrefix + String(token).padStart(3, '0'),
  };
}
