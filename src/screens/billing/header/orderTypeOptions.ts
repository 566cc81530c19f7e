import type { SheetOption } from '@/components/OptionSheet';
import type { CartOrderType } from '@/domain/cart/types';

/** How an order is served, in the order in which every list shows it. */
export const ORDER_TYPE_OPTIONS = [
  { key: 'counter', label: 'Counter', description: 'Walk-in billing', icon: 'storefront-outline' },
  { key: 'takeaway', label: 'Parcel', description: 'Takeaway & delivery', icon: 'bag-handle-outline' },
  { key: 'dine-in', label: 'Dine-In', description: 'Table service', icon: 'restaurant-outline' },
  {
    key: 'pre-order',
    label: 'Pre-order',
    description: 'Schedule multiple pickup times',
    icon: 'time-outline',
  },
] as const satisfies readonly SheetOption<CartOrderType>[];

export const orderTypeOption = (orderType: CartOrderType) =>
  ORDER_TYPE_OPTIONS.find(({ key }) => key === orderType) ?? ORDER_TYPE_OPTIONS[0];
