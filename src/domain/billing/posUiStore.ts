import { create } from 'zustand';
import { ids } from '@/platform/ids';
import { isRecord } from '@/utils/serverValues';

export type DineInCartView = 'order' | 'billing';

export interface PosUiToast {
  id: string;
  message: unknown;
  title: string | null;
  type: string;
  /** Milliseconds. */
  duration: number;
  actionLabel: unknown;
  onAction: (() => void) | null;
}

/** What the billing screen shows and other parts of the app need to change. It starts afresh with the app. */
const START = {
  /** Guests' orders by QR code that wait for staff. */
  guestQrPendingCount: 0,
  /** Guests who wait for staff too, but at no table. */
  guestsElsewhereCount: 0,
  onlineOrdersNewCount: 0,
  /** How many new online orders there were when the user last looked at them. */
  onlineOrdersAcknowledgedNewCount: 0,

  selectedCategory: null as string | null,
  /** The last four, the newest first. */
  recentCategories: [] as string[],
  searchQuery: '',

  isCartOpen: false,
  cartSheetExpanded: false,
  showModePicker: false,
  showTablePicker: false,
  showDineInCart: false,
  dineInCartInitialView: 'order' as DineInCartView,
  showBrainModal: false,
  showDayCycleModal: false,
  showCustomItemModal: false,
  showOnHoldOrdersSheet: false,
  showBillingSortSheet: false,

  toast: null as PosUiToast | null,
  alert: null as object | null,

  /** Another screen asks the billing screen to open the pre-order wizard. */
  pendingPreorderWizard: false,
  /** A notification asks for this guest's order. */
  pendingQrOrdersNav: null as { orderId: string | null; tableName: string | null } | null,
};

interface Actions {
  /** Resets everything for the next user, except what a notification asks for: that concerns the whole restaurant. */
  startAfresh(): void;

  setGuestQrPendingCount(atTables: number, elsewhere?: number): void;
  setOnlineOrdersNewCount(count: number): void;
  acknowledgeOnlineOrders(count: number): void;

  setCategory(category: string | null): void;
  setSearch(text: string): void;

  toggleCart(): void;
  openCart(): void;
  closeCart(): void;
  setCartSheetExpanded(isExpanded: boolean): void;
  openModePicker(): void;
  closeModePicker(): void;
  openTablePicker(): void;
  closeTablePicker(): void;
  openDineInCart(view?: DineInCartView): void;
  closeDineInCart(): void;
  setShowBrainModal(isShown: boolean): void;
  setShowDayCycleModal(isShown: boolean): void;
  openCustomItemModal(): void;
  closeCustomItemModal(): void;
  openOnHoldOrdersSheet(): void;
  closeOnHoldOrdersSheet(): void;
  openBillingSortSheet(): void;
  closeBillingSortSheet(): void;

  /** A text with its type, or a record of the toast's fields. */
  showToast(message: unknown, type?: string): void;
  hideToast(): void;
  showAlert(alert: object): void;
  hideAlert(): void;

  requestPreorderWizard(): void;
  clearPreorderWizardRequest(): void;
  setPendingQrOrdersNav(request: typeof START.pendingQrOrdersNav): void;
  clearPendingQrOrdersNav(): void;
}

const TOAST_MS = 1500;

/** A badge has room for three digits. */
const badgeCount = (count: number) => Math.min(999, Math.max(0, Number(count) || 0));

function toastOf(message: unknown, type: string): Omit<PosUiToast, 'id'> {
  const given = isRecord(message) && typeof message.message === 'string' ? message : { message, type };
  const { title, duration, actionLabel, onAction }: Record<string, unknown> = given;
  return {
    message: given.message,
    title: typeof title === 'string' ? title : null,
    type: String(given.type || 'success'),
    duration: typeof duration === 'number' ? duration : TOAST_MS,
    actionLabel: actionLabel ?? null,
    onAction: typeof onAction === 'function' ? (onAction as () => void) : null,
  };
}

export const usePosUiStore = create<typeof START & Actions>()((set) => ({
  ...START,

  startAfresh: () => set(({ pendingQrOrdersNav }) => ({ ...START, pendingQrOrdersNav })),

  setGuestQrPendingCount: (atTables, elsewhere = 0) =>
    set({ guestQrPendingCount: badgeCount(atTables), guestsElsewhereCount: badgeCount(elsewhere) }),
  setOnlineOrdersNewCount: (count) => set({ onlineOrdersNewCount: badgeCount(count) }),
  acknowledgeOnlineOrders: (count) =>
    set({ onlineOrdersAcknowledgedNewCount: badgeCount(count), onlineOrdersNewCount: 0 }),

  setCategory: (category) =>
    set(({ recentCategories }) => ({
      selectedCategory: category,
      recentCategories: category
        ? [category, ...recentCategories.filter((recent) => recent !== category)].slice(0, 4)
        : recentCategories,
    })),
  setSearch: (searchQuery) => set({ searchQuery }),

  toggleCart: () => set(({ isCartOpen }) => ({ isCartOpen: !isCartOpen })),
  openCart: () => set({ isCartOpen: true }),
  closeCart: () => set({ isCartOpen: false }),
  setCartSheetExpanded: (cartSheetExpanded) => set({ cartSheetExpanded }),
  openModePicker: () => set({ showModePicker: true }),
  closeModePicker: () => set({ showModePicker: false }),
  // Already open: the same state again spares the screens from being drawn anew.
  openTablePicker: () => set((state) => (state.showTablePicker ? state : { showTablePicker: true })),
  closeTablePicker: () => set({ showTablePicker: false }),
  openDineInCart: (view = 'order') => set({ showDineInCart: true, dineInCartInitialView: view }),
  closeDineInCart: () => set({ showDineInCart: false, dineInCartInitialView: 'order' }),
  setShowBrainModal: (showBrainModal) => set({ showBrainModal }),
  setShowDayCycleModal: (showDayCycleModal) => set({ showDayCycleModal }),
  openCustomItemModal: () => set({ showCustomItemModal: true }),
  closeCustomItemModal: () => set({ showCustomItemModal: false }),
  openOnHoldOrdersSheet: () => set({ showOnHoldOrdersSheet: true }),
  closeOnHoldOrdersSheet: () => set({ showOnHoldOrdersSheet: false }),
  openBillingSortSheet: () => set({ showBillingSortSheet: true }),
  closeBillingSortSheet: () => set({ showBillingSortSheet: false }),

  showToast: (message, type = 'success') => set({ toast: { ...toastOf(message, type), id: ids.uuid() } }),
  hideToast: () => set({ toast: null }),
  showAlert: (alert) => set({ alert }),
  hideAlert: () => set({ alert: null }),

  requestPreorderWizard: () => set({ pendingPreorderWizard: true }),
  clearPreorderWizardRequest: () => set({ pendingPreorderWizard: false }),
  setPendingQrOrdersNav: (pendingQrOrdersNav) => set({ pendingQrOrdersNav }),
  clearPendingQrOrdersNav: () => set({ pendingQrOrdersNav: null }),
}));
