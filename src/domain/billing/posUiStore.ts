import { create, type StoreApi } from 'zustand';
import { ids } from '@/platform/ids';
import { forgetAfter } from '@/server/session/lifetimes';
import { isRecord } from '@/utils/serverValues';

export type DineInCartView = 'order' | 'billing';

/** What the billing screen shows and other parts of the app need to change. It starts afresh with the app. */
const START = {
  /** Guests' orders by QR code that wait for staff. */
  guestQrPendingCount: 0,
  /** Guests who wait for staff too, but at no table. */
  guestsElsewhereCount: 0,
  /** How many new online orders there were when the user last looked at them. */
  onlineOrdersAcknowledgedNewCount: 0,

  showTablePicker: false,
  showDineInCart: false,
  dineInCartInitialView: 'order' as DineInCartView,
  showBillingSortSheet: false,

  /** Another screen asks the billing screen to open the pre-order wizard. */
  pendingPreorderWizard: false,
  /** A notification asks for this guest's order. */
  pendingQrOrdersNav: null as { orderId: string | null; tableName: string | null } | null,
};

interface Actions {
  setGuestQrPendingCount(atTables: number, elsewhere?: number): void;
  acknowledgeOnlineOrders(count: number): void;

  openTablePicker(): void;
  closeTablePicker(): void;
  openDineInCart(view?: DineInCartView): void;
  closeDineInCart(): void;
  openBillingSortSheet(): void;
  closeBillingSortSheet(): void;

  requestPreorderWizard(): void;
  clearPreorderWizardRequest(): void;
  setPendingQrOrdersNav(request: typeof START.pendingQrOrdersNav): void;
  clearPendingQrOrdersNav(): void;
}

/** A badge has room for three digits. */
const badgeCount = (count: number) => Math.min(999, Math.max(0, Number(count) || 0));

export const usePosUiStore = create<typeof START & Actions & ReturnType<typeof unread>>()((set) => ({
  ...START,

  setGuestQrPendingCount: (atTables, elsewhere = 0) =>
    set({ guestQrPendingCount: badgeCount(atTables), guestsElsewhereCount: badgeCount(elsewhere) }),
  acknowledgeOnlineOrders: (count) =>
    set({ onlineOrdersAcknowledgedNewCount: badgeCount(count), onlineOrdersNewCount: 0 }),

  // Already open: the same state again spares the screens from being drawn anew.
  openTablePicker: () => set((state) => (state.showTablePicker ? state : { showTablePicker: true })),
  closeTablePicker: () => set({ showTablePicker: false }),
  openDineInCart: (view = 'order') => set({ showDineInCart: true, dineInCartInitialView: view }),
  closeDineInCart: () => set({ showDineInCart: false, dineInCartInitialView: 'order' }),
  openBillingSortSheet: () => set({ showBillingSortSheet: true }),
  closeBillingSortSheet: () => set({ showBillingSortSheet: false }),

  requestPreorderWizard: () => set({ pendingPreorderWizard: true }),
  clearPreorderWizardRequest: () => set({ pendingPreorderWizard: false }),
  setPendingQrOrdersNav: (pendingQrOrdersNav) => set({ pendingQrOrdersNav }),
  clearPendingQrOrdersNav: () => set({ pendingQrOrdersNav: null }),

  ...unread(set),
}));

// What a notification asks for concerns the whole restaurant: a colleague may open it.
forgetAfter('session', () =>
  usePosUiStore.setState(({ pendingQrOrdersNav }) => ({
    ...usePosUiStore.getInitialState(),
    pendingQrOrdersNav,
  })),
);
forgetAfter('restaurant', usePosUiStore.getState().clearPendingQrOrdersNav);

// ----------------------------------------------------------------------------------------------- No screen reads these

function unreadStart() {
  return {
    onlineOrdersNewCount: 0,
    selectedCategory: null as string | null,
    /** The last four, the newest first. */
    recentCategories: [] as string[],
    searchQuery: '',
    isCartOpen: false,
    cartSheetExpanded: false,
    showModePicker: false,
    showBrainModal: false,
    showDayCycleModal: false,
    showCustomItemModal: false,
    showOnHoldOrdersSheet: false,
    toast: null as object | null,
    alert: null as object | null,
  };
}

function unread(set: StoreApi<ReturnType<typeof unreadStart>>['setState']) {
  return {
    ...unreadStart(),
    setOnlineOrdersNewCount: (count: number) => set({ onlineOrdersNewCount: badgeCount(count) }),
    setCategory: (category: string | null) =>
      set(({ recentCategories: recent }) => ({
        selectedCategory: category,
        recentCategories: category
          ? [category, ...recent.filter((one) => one !== category)].slice(0, 4)
          : recent,
      })),
    setSearch: (searchQuery: string) => set({ searchQuery }),
    toggleCart: () => set(({ isCartOpen }) => ({ isCartOpen: !isCartOpen })),
    openCart: () => set({ isCartOpen: true }),
    closeCart: () => set({ isCartOpen: false }),
    setCartSheetExpanded: (cartSheetExpanded: boolean) => set({ cartSheetExpanded }),
    openModePicker: () => set({ showModePicker: true }),
    closeModePicker: () => set({ showModePicker: false }),
    setShowBrainModal: (showBrainModal: boolean) => set({ showBrainModal }),
    setShowDayCycleModal: (showDayCycleModal: boolean) => set({ showDayCycleModal }),
    openCustomItemModal: () => set({ showCustomItemModal: true }),
    closeCustomItemModal: () => set({ showCustomItemModal: false }),
    openOnHoldOrdersSheet: () => set({ showOnHoldOrdersSheet: true }),
    closeOnHoldOrdersSheet: () => set({ showOnHoldOrdersSheet: false }),
    /** Nobody sees it: take `showToastDone`. The message is a text, or a record of the toast's fields. */
    showToast(message: unknown, type = 'success') {
      const isToast = isRecord(message) && typeof message.message === 'string';
      const given = isToast ? message : { message, type };
      const { title, duration, actionLabel = null, onAction }: Record<string, unknown> = given;
      set({
        toast: {
          id: ids.uuid(),
          message: given.message,
          title: typeof title === 'string' ? title : null,
          type: String(given.type || 'success'),
          duration: typeof duration === 'number' ? duration : 1500,
          actionLabel,
          onAction: typeof onAction === 'function' ? onAction : null,
        },
      });
    },
    hideToast: () => set({ toast: null }),
    showAlert: (alert: object) => set({ alert }),
    hideAlert: () => set({ alert: null }),
  };
}
