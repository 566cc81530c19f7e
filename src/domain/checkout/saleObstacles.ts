import { type Cart, readCart } from '@/domain/cart/cartStore';
import { isValidPreorderPhone } from '@/domain/preorders/fulfillment';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { isValidWhatsAppMobile } from '@/domain/support/whatsApp';
import { entityId } from '@/utils/ids';
import type { SaleChoices } from './types';

/** Why the order in the cart can't be sold yet, and what staff can open to mend it. */
export interface SaleObstacle {
  title: string;
  message: string;
  remedy?: 'preOrderSetup' | 'customer';
}

/** Null: go on. */
export function findSaleObstacle(choices: SaleChoices): SaleObstacle | null {
  const cart = readCart();
  if (!cart.items.some((line) => entityId(line.menuItem))) {
    return { title: 'Cart', message: 'Add at least one item.' };
  }
  if (cart.orderType === 'dine-in') {
    return { title: 'Dine-in', message: 'Use the dine-in flow for table orders.' };
  }
  return (
    (cart.orderType === 'pre-order' ? missingOfPreOrder(cart) : null) ?? missingForReceipt(cart, choices)
  );
}

function missingOfPreOrder(cart: Cart): SaleObstacle | null {
  const { customer, scheduledAtIso, preOrderFulfillmentType, preOrderFulfillmentDetails } = cart;
  if (!cart.preOrderSetupComplete) {
    return {
      title: 'Pre-order setup',
      message: 'Complete customer and schedule details before checkout.',
      remedy: 'preOrderSetup',
    };
  }
  if (!customer?.name?.trim()) {
    return { title: 'Customer name', message: 'Customer name is required for pre-orders.' };
  }
  if (!isValidPreorderPhone(customer.phone)) {
    return { title: 'Mobile number', message: 'A valid 10-digit mobile number is required.' };
  }
  if (!preOrderFulfillmentType) {
    return { title: 'Fulfillment type', message: 'Choose how this pre-order will be fulfilled.' };
  }
  if (!scheduledAtIso) return { title: 'Schedule', message: 'Set when this pre-order should be ready.' };
  if (preOrderFulfillmentType === 'delivery' && !preOrderFulfillmentDetails.deliveryAddress?.trim()) {
    return { title: 'Delivery address', message: 'Delivery address is required for delivery pre-orders.' };
  }
  return null;
}

function missingForReceipt({ customer }: Cart, { sendReceipt }: SaleChoices): SaleObstacle | null {
  const isWanted = sendReceipt && usePosSettingsStore.getState().whatsappReceiptEnabled;
  if (!isWanted || isValidWhatsAppMobile(customer?.phone)) return null;
  return {
    title: 'WhatsApp receipt',
    message:
      'Enter a valid 10-digit customer mobile number to send the WhatsApp receipt, or turn off Send via WhatsApp.',
    remedy: 'customer',
  };
}
