import { useEffect, useRef, useState } from 'react';
import { billingSettingsFromUser } from '@/domain/billing/billingSettings';
import { type Cart, useCartStore } from '@/domain/cart/cartStore';
import { extractCreateOrderError, type OrderStockError } from '@/domain/orders/stockErrors';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { useAuthStore } from '@/server/session/authStore';
import { billingOfCart } from './cartBilling';
import { startSale } from './checkout';
import { findSaleObstacle, type SaleObstacle } from './saleObstacles';
import type { SaleChoices, UnfinishedSale } from './types';

interface Sheet {
  isOpen: boolean;
  /** The sale was made, or the order has left the cart in another way: the sheet closes, at once. */
  onClose: () => void;
  /** Staff want to complete what the sale lacks. */
  onRemedy: (remedy: NonNullable<SaleObstacle['remedy']>) => void;
}

/** The checkout sheet's part in a sale: it starts one, shows it while the server is asked, and hears how it went. */
export function useCheckoutSale({ isOpen, onClose, onRemedy }: Sheet) {
  /**
   * The sale for which the server is asked. The cart is empty meanwhile, so the sheet draws this, and nothing in it can be
   * changed.
   */
  const [sale, setSale] = useState<UnfinishedSale | null>(null);
  const [stockError, setStockError] = useState<OrderStockError | null>(null);
  /**
   * The user as he was when the sheet opened. Tax settings that change while it is open count from the next opening on, for
   * the guest has been told the amount.
   */
  const [taxedFor, setTaxedFor] = useState(() => useAuthStore.getState().user);
  const isBusy = useRef(false);
  /** Changes whenever the sheet opens or closes: so `sell` notices that staff have left the sheet while it waited. */
  const opening = useRef(0);
  const close = useRef(onClose);
  useEffect(() => {
    close.current = onClose;
  }, [onClose]);

  useEffect(() => {
    // If staff close the sheet while a sale waits, the sale goes on by itself, and the sheet is free for the next guest.
    opening.current += 1;
    isBusy.current = false;
    setSale(null);
    setStockError(null);
    setTaxedFor(useAuthStore.getState().user);
    if (!isOpen) return;
    return useCartStore.subscribe(({ orderType, items }) => {
      if (!isBusy.current && (orderType === 'dine-in' || items.length === 0)) close.current();
    });
  }, [isOpen]);

  async function sell(choices: SaleChoices): Promise<void> {
    // The second of two taps.
    if (isBusy.current) return;
    const obstacle = findSaleObstacle(choices);
    if (obstacle) return explain(obstacle, onRemedy);
    void triggerHaptic('medium');
    isBusy.current = true;
    const shownIn = opening.current;
    setStockError(null);
    let started: ReturnType<typeof startSale>;
    try {
      started = startSale(choices, taxedFor);
    } catch (error) {
      isBusy.current = false;
      return dialogs.alert('Order failed', extractCreateOrderError(error));
    }
    setSale(started?.sale ?? null);
    const refusal = await started?.answered;
    if (opening.current !== shownIn) return;
    isBusy.current = false;
    setSale(null);
    if (refusal) setStockError(refusal.stockError);
    else close.current();
  }

  /** Taxes the order in the cart, or doesn't. */
  function switchGst(isTaxed: boolean): void {
    // The office may have switched GST on since the sheet opened: only with the new settings can the order be taxed.
    const isTaxable = billingSettingsFromUser(taxedFor).gstMode !== 'no_tax';
    if (isTaxed && !isTaxable) setTaxedFor(useAuthStore.getState().user);
    useCartStore.getState().setGstEnabledOverride(isTaxed ? null : false);
  }

  return { sale, stockError, sell, switchGst, billingOf: (cart: Cart) => billingOfCart(cart, taxedFor) };
}

const REMEDIES = {
  preOrderSetup: { cancel: 'Cancel', confirm: 'Set up' },
  customer: { cancel: 'Cancel', confirm: 'Edit customer' },
};

async function explain({ title, message, remedy }: SaleObstacle, onRemedy: Sheet['onRemedy']): Promise<void> {
  if (!remedy) return dialogs.alert(title, message);
  if (await userConfirms(title, message, REMEDIES[remedy])) onRemedy(remedy);
}
