import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { keptFields } from '@/platform/deviceStorage';

interface OnlineOrdersPrefs {
  /** The tickets of guests' orders print by themselves. The setting of the same name of the till does as much. */
  autoPrintKot: boolean;
  setAutoPrintKot(value: boolean): void;
}

export const useOnlineOrdersPrefsStore = create<OnlineOrdersPrefs>()(
  persist(
    (set) => ({
      autoPrintKot: false,
      setAutoPrintKot: (value) => set({ autoPrintKot: Boolean(value) }),
    }),
    keptFields<OnlineOrdersPrefs, Pick<OnlineOrdersPrefs, 'autoPrintKot'>>('tavolex-online-orders-prefs-v1', {
      autoPrintKot: true,
    }),
  ),
);
