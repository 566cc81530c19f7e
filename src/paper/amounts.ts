import { formatIndianNumber } from '@/utils/money';

/** A larger number is a fault of whoever sent it, and wouldn't fit its column. */
const LARGEST_AMOUNT = 1e8;
const LARGEST_QUANTITY = 1e5;

export const isAmount = (value: unknown): value is number =>
  typeof value === 'number' && Math.abs(value) < LARGEST_AMOUNT;

/** "12,34,567.50"; what is no amount becomes "-", which nobody takes for a price. */
export const amountText = (value: unknown): string => (isAmount(value) ? formatIndianNumber(value, 2) : '-');

/** At most three decimals, as for a dish sold by weight. */
export const quantityText = (value: unknown): string =>
  isAmount(value) && Math.abs(value) < LARGEST_QUANTITY ? formatIndianNumber(value, 0, 3) : '-';
