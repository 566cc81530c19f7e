import { formatIndianNumber } from '@/utils/money';

/** Beyond these a number is a fault of its sender, and would not fit its column. */
const LARGEST_AMOUNT = 1e8;
const LARGEST_QUANTITY = 1e5;

export const isAmount = (value: unknown): value is number =>
  typeof value === 'number' && Math.abs(value) < LARGEST_AMOUNT;

/** "12,34,567.50"; what is no amount becomes "-", which nobody takes for a price. */
export const amountText = (value: unknown): string => (isAmount(value) ? formatIndianNumber(value, 2) : '-');

/** At most three decimals, as for a dish sold by weight. */
export const quantityText = (value: unknown): string =>
  isAmount(value) && Math.abs(value) < LARGEST_QUANTITY ? formatIndianNumber(value, 0, 3) : '-';
