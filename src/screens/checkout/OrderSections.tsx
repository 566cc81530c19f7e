import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Icon, KotNoteField, ReceiptDeliveryCard } from '@/components';
import { billingSettingsFromUser, canToggleCheckoutGst } from '@/domain/billing/billingSettings';
import type { OrderBilling } from '@/domain/billing/orderBilling';
import { useCartStore } from '@/domain/cart/cartStore';
import type { CartOrderType, CheckoutCustomer } from '@/domain/cart/types';
import { refreshNextBillNumber } from '@/domain/checkout/billNumbers';
import type { SaleChoices } from '@/domain/checkout/types';
import { showToastSuccess } from '@/domain/notifications/toastStore';
import type { CartLine } from '@/domain/orders/types';
import { useWhatsAppEntitlementsStore } from '@/domain/receipts/settings';
import { refreshRestaurantBillingFromApi } from '@/domain/restaurant/billing';
import { kotQuickTextsFromUser } from '@/domain/restaurant/kotQuickTexts';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { PreorderReviewBanner } from '@/screens/preorders/PreorderReviewBanner';
import { useAuthStore } from '@/server/session/authStore';
import { IconSize, Space, useThemeColors } from '@/theme';
import { CompactOrderSummary } from './CompactOrderSummary';
import { CustomerDetailsCard } from './CustomerDetailsCard';
import { hold, ifInCart, keepCustomer } from './cartSteps';
import { PrintSection } from './PrintSection';
import type { Panel } from './ReviewPanels';
import { useKeptText } from './useKeptText';
import { orderTypeWords } from './words';

/** What the sheet shows: the cart, or the sale that was made of it while the server is asked. */
export interface ReviewedOrder {
  lines: readonly CartLine[];
  orderType: CartOrderType;
  customer: CheckoutCustomer | null;
  orderNotes: string;
  billing: OrderBilling;
}

interface Props {
  order: ReviewedOrder;
  /** The server is asked: nothing changes any more. */
  isPlaced: boolean;
  choices: SaleChoices;
  onChoose: (part: Partial<SaleChoices>) => void;
  isDraftPrinting: boolean;
  onOpen: (panel: Panel) => void;
  onApplyDiscount: () => void;
}

/** Everything about the order but its lines. */
export function OrderSections(props: Props) {
  const { order, isPlaced, choices, onChoose, isDraftPrinting, onOpen, onApplyDiscount } = props;
  const colors = useThemeColors();
  const user = useAuthStore((session) => session.user);
  const offersReceipt = usePosSettingsStore((settings) => settings.whatsappReceiptEnabled);
  const { customer, orderType, billing } = order;
  useEffect(() => {
    void refreshRestaurantBillingFromApi();
    void refreshNextBillNumber();
    void useWhatsAppEntitlementsStore.getState().refresh();
  }, []);
  return (
    <View style={[styles.sections, isPlaced && styles.placed]}>
      {orderType === 'pre-order' ? (
        <PreOrder customer={customer} isPlaced={isPlaced} onEdit={() => onOpen('preOrderSetup')} />
      ) : (
        <CustomerDetailsCard
          name={customer?.name ?? ''}
          phone={customer?.phone ?? ''}
          onSaveToCart={keepCustomer}
        />
      )}
      <KotNote orderType={orderType} kept={order.orderNotes} />
      <CompactOrderSummary
        billing={billing}
        canToggleGst={canToggleCheckoutGst(user?.role)}
        onToggleGst={() => {
          const isWanted = !billing.gstEnabled;
          const isUsual = isWanted === billingSettingsFromUser(user).gstEnabled;
          ifInCart(({ setGstEnabledOverride }) => setGstEnabledOverride(isUsual ? null : isWanted));
        }}
        onApplyDiscount={onApplyDiscount}
        onClearDiscount={() => {
          useCartStore.getState().setOrderDiscountAmount(0);
          showToastSuccess({ title: 'Discount removed', subtitle: 'Bill total updated.' });
        }}
      />
      <PrintSection
        choices={choices}
        onChange={onChoose}
        isDraftPrinting={isDraftPrinting}
        onAdvancedPress={() => onOpen('printing')}
      />
      {offersReceipt && (
        <ReceiptDeliveryCard
          enabled={choices.sendReceipt}
          onEnabledChange={(sendReceipt) => {
            onChoose({ sendReceipt });
            if (sendReceipt && !customer?.phone) onOpen('customer');
          }}
          customerPhone={customer?.phone ?? ''}
          customerName={customer?.name}
          onEditCustomer={() => onOpen('customer')}
          deliveryMode={choices.deliveryMode}
          onDeliveryModeChange={(deliveryMode) => {
            onChoose({ deliveryMode });
            usePosSettingsStore.getState().setWhatsappDeliveryMode(deliveryMode);
          }}
        />
      )}
      <Button
        variant="ghost"
        label="Hold order"
        leftIcon={<Icon name="pause-circle-outline" size={IconSize.sm} color={colors.textMutedStrong} />}
        onPress={hold}
      />
    </View>
  );
}

interface PreOrderProps {
  customer: CheckoutCustomer | null;
  isPlaced: boolean;
  onEdit: () => void;
}

function PreOrder({ customer, isPlaced, onEdit }: PreOrderProps) {
  const cart = useCartStore();
  // A placed order has left the cart, and is still to be seen as it was.
  const [preOrder, setPreOrder] = useState(cart);
  if (!isPlaced && preOrder !== cart) setPreOrder(cart);
  return <PreorderReviewBanner preOrder={preOrder} customer={customer} onEdit={onEdit} />;
}

function KotNote({ orderType, kept }: { orderType: CartOrderType; kept: string }) {
  const user = useAuthStore((session) => session.user);
  const [note, type] = useKeptText(kept);
  return (
    <KotNoteField
      label={orderTypeWords(orderType).kotNote}
      quickTexts={kotQuickTextsFromUser(user)}
      value={note}
      onChange={(text) => {
        type(text);
        ifInCart(({ setOrderNotes }) => setOrderNotes(text));
      }}
    />
  );
}

const styles = StyleSheet.create({
  sections: { gap: Space[3] },
  placed: { opacity: 0.6, pointerEvents: 'none' },
});
