/*
 * Holds the named bundles of till settings and looks one up by its name. The result is a partial
 * state to lay over the current settings, so whatever a preset leaves out stays as the user had
 * it.
 */
import type { PosSettings } from './posSettingsStore';

/**
 * Members are left out on purpose in places: 'restaurant' has no `showPrintPreview`, so it keeps
 * the user's choice, while 'fast' and 'minimal' turn the preview off. A Map finds nothing under
 * names such as 'constructor', which a plain object would answer with an inherited member.
 */
const PRESETS = new Map<string, Partial<PosSettings>>([
  [
    'fast',
    {
      autoPrintBill: true,
      printOnPayment: true,
      printOnSave: false,
      showPrintPreview: false,
      kotEnabled: true,
      autoPrintKot: true,
      printKotOnOrderSave: true,
      printKotOnItemAdd: false,
      skipPaymentScreen: true,
      directCollect: true,
      clearCartAfterPayment: true,
      autoOpenCart: false,
      autoFocusSearch: true,
    },
  ],
  [
    'restaurant',
    {
      autoPrintBill: true,
      printOnPayment: true,
      printOnSave: false,
      kotEnabled: true,
      autoPrintKot: true,
      printKotOnOrderSave: true,
      printKotOnItemAdd: false,
      kotSeparateByCategory: true,
      kotCopies: 1,
      skipPaymentScreen: false,
      directCollect: false,
      clearCartAfterPayment: true,
      autoOpenCart: false,
    },
  ],
  [
    'minimal',
    {
      autoPrintBill: false,
      printOnPayment: false,
      printOnSave: false,
      showPrintPreview: false,
      kotEnabled: true,
      autoPrintKot: false,
      printKotOnOrderSave: false,
      printKotOnItemAdd: false,
      kotCopies: 1,
    },
  ],
]);

/** What the preset "fast", "restaurant" or "minimal" changes; nothing for any other name. */
export const applyPresetToState = (name: string): Partial<PosSettings> => PRESETS.get(name) ?? {};
