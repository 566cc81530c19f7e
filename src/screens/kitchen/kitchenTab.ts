/*
 * Holds the open kitchen tab in one store, which starts at 'orders' and can also be set from
 * outside a component.
 */
import { create } from 'zustand';

export type KitchenTab = 'orders' | 'kds' | 'printer' | 'profile';

export const useKitchenTab = create<{ tab: KitchenTab }>()(() => ({ tab: 'orders' }));

export const showKitchenTab = (tab: KitchenTab) => useKitchenTab.setState({ tab });
