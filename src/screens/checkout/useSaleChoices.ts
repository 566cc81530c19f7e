/*
 * Keeps what staff choose for one sale, starting from the order type and the device's settings.
 * Their changes are merged over those starting values, and another order type starts the choices
 * afresh. The delivery mode isn't among the starting values: it follows the two stores until a
 * change names one.
 */
import { useState } from 'react';
import type { CartOrderType } from '@/domain/cart/types';
import type { SaleChoices } from '@/domain/checkout/types';
import { useWhatsAppEntitlementsStore } from '@/domain/receipts/settings';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';

type Chosen = Omit<SaleChoices, 'deliveryMode'> & Partial<SaleChoices>;

/** By the device's settings. But a pre-order is usually paid when it is fetched. */
function startingChoices(orderType: CartOrderType): Chosen {
  // Read once, without subscribing: a setting that changes during the sale doesn't overturn what
  // staff have already chosen.
  const settings = usePosSettingsStore.getState();
  return {
    paymentMethod: orderType === 'pre-order' ? 'pay_later' : 'cash',
    printBill: settings.autoPrintBill,
    printKot: settings.kotEnabled && settings.autoPrintKot,
    sendReceipt: settings.whatsappReceiptEnabled && settings.sendWhatsAppReceiptDefault,
  };
}

/** What staff choose for this one sale: payment method, papers and receipt. */
export function useSaleChoices(orderType: CartOrderType) {
  const [chosen, setChosen] = useState(() => startingChoices(orderType));
  const [chosenFor, setChosenFor] = useState(orderType);
  // Setting state while rendering makes React render again at once, before the old choices reach
  // the screen. `chosenFor` must be set too, or the condition would stay true and the renders
  // would not end.
  if (chosenFor !== orderType) {
    setChosenFor(orderType);
    setChosen(startingChoices(orderType));
  }
  const usualMode = usePosSettingsStore((settings) => settings.whatsappDeliveryMode);
  const serverMode = useWhatsAppEntitlementsStore(({ entitlements }) => entitlements.effectiveMode);
  // The server's mode counts only if it is cloud_api; otherwise the device's own setting applies.
  const deliveryMode = serverMode === 'cloud_api' ? serverMode : usualMode;

  const change = (part: Partial<SaleChoices>) => setChosen((now) => ({ ...now, ...part }));
  // `chosen` is spread last, so a delivery mode that staff picked wins over the derived one.
  return [{ deliveryMode, ...chosen } as SaleChoices, change] as const;
}
