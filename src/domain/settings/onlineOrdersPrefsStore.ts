import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { keptFields } from '@/platform/deviceStorage';

interface OnlineOrdersPrefs {
  /** Tickets of guests' orders print by themselves, as they also do while the till's setting of this name is on. */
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
