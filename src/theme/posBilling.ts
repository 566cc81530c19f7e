import { Brand } from './palette';

/** Colours of the billing tab and of the tab bar, by what they are used for. */
export const PosBilling = {
  headerBlue: Brand.primary,
  navyActive: Brand.primary,
  tabActive: Brand.primary,
  summaryReviewText: Brand.primary,
  pillBorderInactive: '#BDBDBD',
  textInactivePill: '#424242',
  tabActivePillBg: '#E3F2FD',
  tabInactive: '#9E9E9E',
  summaryReviewBg: '#FFFFFF',
} as const;
