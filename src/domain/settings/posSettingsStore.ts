import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { keptFields } from '@/platform/deviceStorage';
import { storage } from '@/platform/storage';
import { useOnlineOrdersPrefsStore } from './onlineOrdersPrefsStore';
import { applyPresetToState } from './posSettingsPresets';

/** How this device prints, takes payments and behaves. It belongs to the device, not to whoever is signed in. */
const DEFAULTS = {
  autoPrintBill: true,
  printOnPayment: true,
  printOnSave: false,
  showPrintPreview: false,
  /** 1 to 5. */
  billCopies: 1,
  printReviewQrOnBill: true,
  /** 48 to 80. */
  reviewQrSize: 64,
  printRestaurantLogo: true,
  /** 80 to 180, before it is scaled to the paper. */
  logoWidthPx: 160,
  /** A label: one that contains "58" means paper of 58 mm, any other 80 mm. */
  paperSize: '80mm',
  whatsappReceiptEnabled: true,
  sendWhatsAppReceiptDefault: false,
  whatsappDeliveryMode: 'device_share' as 'device_share' | 'cloud_api',
  whatsappAskEveryTime: true,
  kotEnabled: true,
  autoPrintKot: true,
  printKotOnItemAdd: false,
  printKotOnOrderSave: true,
  /** 1 to 5; back to 1 at every start. */
  kotCopies: 1,
  kotSeparateByCategory: false,
  printKotBeforeBill: true,
  /** 0 to 10. */
  kotBillDelaySeconds: 3,
  connectionType: 'bluetooth',
  autoAddItemToCart: true,
  autoOpenCart: false,
  autoFocusSearch: true,
  skipPaymentScreen: false,
  directCollect: true,
  clearCartAfterPayment: true,
  soundFeedback: true,
  vibration: true,
  offlineMode: true,
  syncAutomatically: true,
  /** The preset that was applied last. */
  activePreset: null as string | null,
  kioskMode: false,
  /** Asks before a bill or a ticket goes out while no printer is there. */
  printerWarnings: false,
  stockDeductionEnabled: true,
  /** The user has decided about it at least once. */
  stockDeductionUserTouched: false,
  guestQrAutoPrintKotUserTouched: false,
  /** No tickets for guests' orders, though the till's own print by themselves. Ends with the next change of `autoPrintKot`. */
  guestTicketsOff: false,
};

export type PosSettings = typeof DEFAULTS;

/** Switches whose setter does nothing but store them. */
const PLAIN_SWITCHES = [
  'autoPrintBill',
  'printOnPayment',
  'printOnSave',
  'showPrintPreview',
  'printReviewQrOnBill',
  'printRestaurantLogo',
  'whatsappReceiptEnabled',
  'sendWhatsAppReceiptDefault',
  'whatsappAskEveryTime',
  'kotEnabled',
  'guestTicketsOff',
  'printKotOnItemAdd',
  'printKotOnOrderSave',
  'kotSeparateByCategory',
  'printKotBeforeBill',
  'autoAddItemToCart',
  'autoOpenCart',
  'autoFocusSearch',
  'skipPaymentScreen',
  'directCollect',
  'clearCartAfterPayment',
  'soundFeedback',
  'vibration',
  'offlineMode',
  'syncAutomatically',
  'printerWarnings',
] as const;

type SetSwitch = (value: boolean) => void;
type PlainSetters = { [Name in (typeof PLAIN_SWITCHES)[number] as `set${Capitalize<Name>}`]: SetSwitch };

interface Actions extends PlainSetters {
  // What is no number, or 0, gives the default; everything else the nearest value allowed.
  setBillCopies(value: number | string): void;
  setKotCopies(value: number | string): void;
  setReviewQrSize(value: number | string): void;
  setLogoWidthPx(value: number | string): void;
  setKotBillDelaySeconds(value: number | string): void;

  setPaperSize(label: string): void;
  setConnectionType(value: string): void;
  setWhatsappDeliveryMode(mode: string): void;
  /** Also sets the switch of the same name for online orders. */
  setAutoPrintKot: SetSwitch;
  setGuestQrAutoPrintKotTouched: SetSwitch;
  setStockDeductionEnabled: SetSwitch;
  setKioskMode: SetSwitch;
  /** "fast", "restaurant" or "minimal". */
  applyPreset(name: string): void;
  clearActivePreset(): void;
  togglePrinter(): void;
  toggleAutoPrint(): void;
}

const clamp = (value: number | string, min: number, max: number, fallback: number) =>
  Math.min(max, Math.max(min, Number(value) || fallback));

/** Leaves a plain text on the device for others; the settings themselves don't depend on it. */
const leaveMark = (key: string, text: string) => void storage.setItem(key, text).catch(() => undefined);

export const usePosSettingsStore = create<PosSettings & Actions>()(
  persist(
    (set, get) => ({
      ...DEFAULTS,

      ...(Object.fromEntries(
        PLAIN_SWITCHES.map((name) => [
          `set${name.charAt(0).toUpperCase()}${name.slice(1)}`,
          (value: boolean) => set({ [name]: Boolean(value) }),
        ]),
      ) as PlainSetters),

      setBillCopies: (value) => set({ billCopies: clamp(value, 1, 5, 1) }),
      setKotCopies: (value) => set({ kotCopies: clamp(value, 1, 5, 1) }),
      setReviewQrSize: (value) => set({ reviewQrSize: clamp(value, 48, 80, 64) }),
      setLogoWidthPx: (value) => set({ logoWidthPx: clamp(value, 80, 180, 160) }),
      setKotBillDelaySeconds: (value) => set({ kotBillDelaySeconds: clamp(value, 0, 10, 0) }),

      setPaperSize: (paperSize) => set({ paperSize }),
      setConnectionType: (connectionType) => set({ connectionType }),
      setWhatsappDeliveryMode: (mode) =>
        set({ whatsappDeliveryMode: mode === 'cloud_api' ? 'cloud_api' : 'device_share' }),
      setAutoPrintKot: (value) => {
        set({ autoPrintKot: Boolean(value), guestTicketsOff: false });
        useOnlineOrdersPrefsStore.getState().setAutoPrintKot(value);
      },
      setGuestQrAutoPrintKotTouched: (value) => set({ guestQrAutoPrintKotUserTouched: Boolean(value) }),
      setStockDeductionEnabled: (value) =>
        set({ stockDeductionEnabled: Boolean(value), stockDeductionUserTouched: true }),
      setKioskMode: (value) => {
        set({ kioskMode: Boolean(value) });
        leaveMark('tavolex_kiosk_mode', value ? '1' : '0');
      },

      applyPreset: (name) => {
        const changes = applyPresetToState(name);
        const online = useOnlineOrdersPrefsStore.getState();
        const { autoPrintKot, guestQrAutoPrintKotUserTouched, guestTicketsOff } = get();
        const hasTickets = !guestTicketsOff && (autoPrintKot || online.autoPrintKot);
        // Whoever has turned on automatic tickets for guests' orders wants them with few printouts too.
        const keepsTickets = name === 'minimal' && guestQrAutoPrintKotUserTouched && hasTickets;
        const tickets = keepsTickets || changes.autoPrintKot;
        set({ ...changes, activePreset: name });
        if (tickets !== undefined) get().setAutoPrintKot(tickets);
      },
      clearActivePreset: () => set({ activePreset: null }),

      togglePrinter: () => {
        const autoPrintBill = !get().autoPrintBill;
        set({ autoPrintBill });
        leaveMark('printerEnabled', String(autoPrintBill));
      },
      toggleAutoPrint: () => {
        const printOnPayment = !get().printOnPayment;
        set({ printOnPayment });
        leaveMark('autoPrintEnabled', String(printOnPayment));
      },
    }),
    {
      ...keptFields<PosSettings & Actions, PosSettings>('tavolex-pos-settings-v2', DEFAULTS),
      onRehydrateStorage: () => (settings) => {
        // More copies of a ticket are for one busy evening: forgotten, they would have dishes cooked twice.
        if (settings && settings.kotCopies !== 1) settings.setKotCopies(1);
      },
    },
  ),
);
