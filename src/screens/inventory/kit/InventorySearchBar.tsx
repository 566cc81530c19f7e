/*
 * A search field without automatic capitals, unless the caller's props set them.
 */
import type { ComponentProps } from 'react';
import { SearchField } from '@/components/SearchField';

export const InventorySearchBar = (props: ComponentProps<typeof SearchField>) => (
  <SearchField autoCapitalize="none" {...props} />
);
