/*
 * Draws the parts of the review sheet below the order's lines: customer, kitchen note, totals, and
 * printing with the receipt. `OrderSection` looks up the part by name and passes it the shared
 * props, from which each takes what it needs. What is shown comes from `order`, while changes go
 * to the cart steps, the cart store or the callbacks of the sheet. That split lets the same parts
 * show either the cart or a sale that was made of it. `isPlaced` dims a section and stops touches
 * for all of it at once.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { KotNoteField } from '@/components/KotNoteField';
import { ReceiptDeliveryCard } from '@/components/ReceiptDeliveryCard';
import { canToggleCheckoutGst } from '@/domain/billing/billingSettings';
import type { OrderBilling } from '@/domain/billing/orderBilling';
import { useCartStore } from '@/domain/cart/cartStore';
import type { CartOrderType, CartTable, CheckoutCustomer } from '@/domain/cart/types';
import type { SaleChoices } from '@/domain/checkout/types';
import { showToastDone } from '@/domain/notifications/toastStore';
import type { CartLine } from '@/domain/orders/types';
import { kotQuickTextsFromUser } from '@/domain/restaurant/kotQuickTexts';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { PreorderReviewBanner } from '@/screens/preorders/PreorderReviewBanner';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, IconSize, Space } from '@/theme';
import { CompactOrderSummary } from './CompactOrderSummary';
import { CustomerDetailsCard } from './CustomerDetailsCard';
import { hold, ifInCart, keepCustomer } from './cartSteps';
import { PrintSection } from './PrintSection';
import type { Panel } from './ReviewPanels';
import { useKeptText } from './useKeptText';
import { orderTypeWords } from './words';

/** The order that the sheet shows: the cart, or, while the server is asked, the sale that was made of it. */
export interface ReviewedOrder {
  lines: readonly CartLine[];
  orderType: CartOrderType;
  customer: CheckoutCustomer | null;
  orderNotes: string;
  selectedTable?: CartTable | null;
  billing: OrderBilling;
}

interface Props {
  order: ReviewedOrder;
  /** The sale has been sent to the server: nothing can be changed any more. */
  isPlaced: boolean;
  choices: SaleChoices;
  onChoose: (part: Partial<SaleChoices>) => void;
  isDraftPrinting: boolean;
  onOpen: (panel: Panel) => void;
  onSwitchGst: (isTaxed: boolean) => void;
  onApplyDiscount: () => void;
}

/** The parts of the sheet below the order's lines. They are separate so that the visible ones can be drawn first. */
export const ORDER_SECTIONS = ['customer', 'note', 'total', 'afterwards'] as const;

export function OrderSection({ name, ...props }: Props & { name: (typeof ORDER_SECTIONS)[number] }) {
  // The capital letter is needed: JSX takes a lower-case name for a built-in element, not for a
  // variable.
  const Section = SECTIONS[name];
  return (
    <View style={[styles.section, props.isPlaced && styles.placed]}>
      <Section {...props} />
    </View>
  );
}

/**
 * Needs an entry for each name in `ORDER_SECTIONS`, or the lookup above no longer compiles. The
 * order on the screen comes from that array, not from this object.
 */
const SECTIONS = { customer: Customer, note: KotNote, total: Total, afterwards: Afterwards };

/**
 * A pre-order gets a banner that leads to its setup panel, and other order types get the name and
 * phone fields. The card wants strings, so a missing customer becomes two empty ones.
 */
function Customer({ order: { orderType, customer }, isPlaced, onOpen }: Props) {
  if (orderType === 'pre-order') {
    return <PreOrder customer={customer} isPlaced={isPlaced} onEdit={() => onOpen('preOrderSetup')} />;
  }
  return (
    <CustomerDetailsCard
      name={customer?.name ?? ''}
      phone={customer?.phone ?? ''}
      onSaveToCart={keepCustomer}
    />
  );
}

function Total({ order: { billing }, onSwitchGst, onApplyDiscount }: Props) {
  // Only the user is picked from the session, so other changes there do not draw this part again.
  const user = useAuthStore((session) => session.user);
  return (
    <CompactOrderSummary
      billing={billing}
      canToggleGst={canToggleCheckoutGst(user?.role)}
      onToggleGst={() => {
        void triggerHaptic('light');
        // The new value is the opposite of what the bill on the screen says, so the switch follows
        // what the user sees.
        ifInCart(() => onSwitchGst(!billing.gstEnabled));
      }}
      onApplyDiscount={onApplyDiscount}
      onClearDiscount={() => {
        // Removing a discount means an amount of 0. It goes straight to the cart store, and the
        // new total comes back through `order.billing`.
        useCartStore.getState().setOrderDiscountAmount(0);
        showToastDone({ title: 'Discount removed', subtitle: 'Bill total updated.' });
      }}
    />
  );
}

/** What happens after the sale: printing and the receipt. */
function Afterwards({ order: { customer }, choices, onChoose, isDraftPrinting, onOpen }: Props) {
  const offersReceipt = usePosSettingsStore((settings) => settings.whatsappReceiptEnabled);
  return (
    <>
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
            // The choice is stored first and stays on even if the customer panel is then closed
            // without a number. The panel opens only when the receipt is switched on and no phone
            // is known; switching it off opens nothing.
            onChoose({ sendReceipt });
            if (sendReceipt && !customer?.phone) onOpen('customer');
          }}
          customerPhone={customer?.phone ?? ''}
          customerName={customer?.name}
          onEditCustomer={() => onOpen('customer')}
          deliveryMode={choices.deliveryMode}
          onDeliveryModeChange={(deliveryMode) => {
            // The mode goes to two places: to the choices for this sale, and to the settings
            // store, which outlives the sheet.
            onChoose({ deliveryMode });
            usePosSettingsStore.getState().setWhatsappDeliveryMode(deliveryMode);
          }}
        />
      )}
      <Button
        variant="ghost"
        label="Hold order"
        leftIcon={<Icon name="pause-circle-outline" size={IconSize.sm} color={Colors.textMutedStrong} />}
        onPress={hold}
      />
    </>
  );
}

interface PreOrderProps {
  customer: CheckoutCustomer | null;
  isPlaced: boolean;
  onEdit: () => void;
}

function PreOrder({ customer, isPlaced, onEdit }: PreOrderProps) {
  const cart = useCartStore();
  // The cart is emptied once the order is placed. Until the sheet closes it goes on showing the pre-order as it was.
  const [preOrder, setPreOrder] = useState(cart);
  // Setting state while drawing makes React start this component again before the banner is drawn,
  // so no outdated pre-order flashes up. The comparison ends the loop: on the second run both are
  // the same object. Once `isPlaced` is true the copy is no longer touched.
  if (!isPlaced && preOrder !== cart) setPreOrder(cart);
  return <PreorderReviewBanner preOrder={preOrder} customer={customer} onEdit={onEdit} />;
}

function KotNote({ order: { orderType, orderNotes } }: Props) {
  const user = useAuthStore((session) => session.user);
  const [note, type] = useKeptText(orderNotes);
  return (
    <KotNoteField
      label={orderTypeWords(orderType).kotNote}
      quickTexts={kotQuickTextsFromUser(user)}
      value={note}
      onChange={(text) => {
        // The field shows `note`, so the text has to be handed to `type` as well as to the cart.
        // Leaving out the first would take the field's own text away from it; leaving out the
        // second would keep the note from the order.
        type(text);
        ifInCart(({ setOrderNotes }) => setOrderNotes(text));
      }}
    />
  );
}

const styles = StyleSheet.create({
  section: { gap: Space[3], marginBottom: Space[3] },
  placed: { opacity: 0.6, pointerEvents: 'none' },
});
