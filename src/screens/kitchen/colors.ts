import { Brand } from '@/theme';

/** White tickets on a dark board. The colour of a ticket's head shows its state from afar. */
export const KitchenColors = {
  ground: Brand.secondary,
  bar: Brand.reportsRouteTint,
  text: Brand.surface,
  mutedText: Brand.outlineStrong,
  activeTab: Brand.primarySoft,
  waiting: { bg: Brand.warning, fg: Brand.onSurface },
  preparing: { bg: Brand.primaryDark, fg: Brand.surface },
} as const;
