/*
 * Shows the current order for a last look, lets it be changed and starts the sale. Until then the
 * order is read from the cart store; once `useCheckoutSale` has a sale, that takes the cart's
 * place and everything that could change it is locked. Lines and sections are drawn piece by
 * piece, as far as `useDrawnPieces` allows. Side panels, text prompts and the draft print have
 * their state here, and `orderActions` gets the setters so that menu entries and rows can open
 * them. Payment and print choices are kept apart from the cart and handed to `sell` at the end.
 */
import { useEffect, useState } from 'react';
import { Keyboard, Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { RoundButton } from '@/components/RoundButton';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { useCartStore } from '@/domain/cart/cartStore';
import { refreshNextBillNumber } from '@/domain/checkout/billNumbers';
import { tableWords } from '@/domain/checkout/saleRecord';
import { useCheckoutSale } from '@/domain/checkout/useCheckoutSale';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { countOfItems, countUnits, dineInLineKey } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { useWhatsAppEntitlementsStore } from '@/domain/receipts/settings';
import { refreshRestaurantBillingFromApi } from '@/domain/restaurant/billing';
import { useTranslation } from '@/i18n';
import { noteUncovered } from '@/platform/secondTap';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { CheckoutBar } from './CheckoutBar';
import { clearAll } from './cartSteps';
import { type LineActions, OrderItemRow } from './OrderItemRow';
import { ORDER_SECTIONS, OrderSection, type ReviewedOrder } from './OrderSections';
import { OrderStockErrorPanel } from './OrderStockErrorPanel';
import { orderActions } from './orderActions';
import { type Panel, ReviewPanels } from './ReviewPanels';
import { TextPromptModal, type TextPromptRequest } from './TextPromptModal';
import { useDrawnPieces } from './useDrawnPieces';
import { useSaleChoices } from './useSaleChoices';
import { orderTypeWords } from './words';

/** Requests wait until the sheet has slid in: on a cheap tablet each would make the movement stutter. */
const SLIDES_IN_MS = 250;

function askServer(): void {
  // The three requests run side by side and nobody waits for them. The sheet is usable meanwhile
  // and shows what the stores hold.
  void refreshRestaurantBillingFromApi();
  void refreshNextBillNumber();
  void useWhatsAppEntitlementsStore.getState().refresh();
}

interface Props {
  visible: boolean;
  onClose: () => void;
}

/** The counter's order before it is paid: all that can still change of it, and the button that sells it. */
export const ReviewOrderModal = ({ visible, onClose }: Props) => (
  <SheetFor subject={visible}>{(_, sheet) => <ReviewOrder {...sheet} onClose={onClose} />}</SheetFor>
);

function ReviewOrder({ open, onClose, onClosed }: Omit<Props, 'visible'> & SheetState) {
  const { language } = useTranslation();
  const cart = useCartStore();
  const [panel, setPanel] = useState<Panel | null>(null);
  const [prompt, setPrompt] = useState<TextPromptRequest | null>(null);
  const [isDraftPrinting, setDraftPrinting] = useState(false);
  const [choices, choose] = useSaleChoices(cart.orderType);
  // The hook can close the sheet by itself through `onClose`, and can open a panel through
  // `onRemedy`.
  const { sale, stockError, sell, switchGst, billingOf } = useCheckoutSale({
    isOpen: open,
    onClose,
    onRemedy: setPanel,
  });
  const actions = orderActions({ open: setPanel, ask: setPrompt, onDraftPrint: setDraftPrinting });
  const { height } = useWindowDimensions();

  useEffect(() => {
    // Runs once for each mounting. If the sheet is taken down within the 250 ms, the timer is
    // cleared and no request goes out.
    const timer = setTimeout(askServer, SLIDES_IN_MS);
    return () => clearTimeout(timer);
  }, []);

  const isPlaced = sale !== null;
  // A sale brings its own lines and billing, so the sheet goes on showing what was sold even when
  // the cart changes. For a cart the bill is worked out anew on each drawing.
  const order: ReviewedOrder = sale ?? { ...cart, lines: cart.items, billing: billingOf(cart) };
  const count = countUnits(order.lines);
  // Lines and sections count as one row of pieces, lines first. With 3 lines and the 4 sections
  // there are 7: if 5 are drawn, all lines and the sections "customer" and "note" are there. With
  // 2 drawn the difference is -1, and `slice(0, -1)` would bring three sections too early, hence
  // the `Math.max` below.
  const drawn = useDrawnPieces(order.lines.length + ORDER_SECTIONS.length);
  // Keeps a pre-order from being sold before its setup is complete. Other order types ignore the
  // flag.
  const isIncomplete = order.orderType === 'pre-order' && !cart.preOrderSetupComplete;
  const nameOf = (line: CartLine) => displayMenuItemName(line.menuItem, language);
  const { updateQty, removeItem } = cart;
  const lineActions: LineActions = {
    // Minus at quantity 1 arrives here as 0. That counts as the line going away, so it is followed
    // by `noteUncovered`, just like `remove`.
    changeQuantity: (line, quantity) =>
      tapped(() => {
        updateQty(line, quantity);
        if (quantity <= 0) noteUncovered();
      }),
    remove: (line) =>
      tapped(() => {
        removeItem(line);
        noteUncovered();
      }),
    // The name is passed along in the chosen language, so the prompt can use the same words as the
    // row.
    editNotes: (line) => tapped(() => actions.editNotes(line, nameOf(line))),
  };
  // For closing by the user, with a light tap to feel. The checkout hook gets the bare `onClose`,
  // so a sheet that closes after a sale does not tap.
  const closeByHand = () => tapped(onClose);

  return (
    <>
      <BottomSheet
        ownScroll
        tabletSide
        maxHeight={0.94}
        isFinishing={isPlaced}
        open={open}
        onClose={closeByHand}
        onClosed={onClosed}
        title="Review order"
        subtitle={[
          countOfItems(count),
          orderTypeWords(order.orderType).label,
          tableWords(order.selectedTable),
          'Ready to collect',
        ]
          .filter(Boolean)
          .join(' · ')}
        action={
          <RoundButton
            icon="ellipsis-horizontal"
            label="More actions"
            disabled={isPlaced}
            onPress={() => setPanel('actions')}
          />
        }
        footer={
          <CheckoutBar
            variant={order.orderType === 'pre-order' ? 'preorder' : 'default'}
            onSelect={(paymentMethod) => tapped(() => choose({ paymentMethod }))}
            method={choices.paymentMethod}
            total={order.billing.grandTotal}
            loading={isPlaced}
            disabled={order.lines.length === 0 || isIncomplete}
            onPress={() => {
              // The order is final now. With the keyboard open, somebody could go on typing into it.
              Keyboard.dismiss();
              // Sells with the choices of this drawing. The promise is not awaited: the result
              // shows through `sale` and `stockError`.
              void sell(choices);
            }}
          />
        }
      >
        <ScrollView
          keyboardShouldPersistTaps="handled"
          // The sheet's full height from the start. Otherwise it would grow with each part that is drawn.
          style={{ height }}
          contentContainerStyle={styles.content}
        >
          {stockError && <OrderStockErrorPanel error={stockError} />}
          <LinesHead count={count} disabled={isPlaced} />
          {order.lines.slice(0, drawn).map((line) => (
            <OrderItemRow
              key={dineInLineKey(line)}
              line={line}
              name={nameOf(line)}
              actions={isPlaced ? null : lineActions}
            />
          ))}
          {ORDER_SECTIONS.slice(0, Math.max(0, drawn - order.lines.length)).map((name) => (
            <OrderSection
              key={name}
              name={name}
              order={order}
              isPlaced={isPlaced}
              choices={choices}
              onChoose={(part) => tapped(() => choose(part))}
              isDraftPrinting={isDraftPrinting}
              onOpen={setPanel}
              onSwitchGst={switchGst}
              onApplyDiscount={() => actions.run('apply_discount')}
            />
          ))}
        </ScrollView>
      </BottomSheet>
      {/* Left out of the first drawing, so that the sheet shows sooner. Nobody can have opened a panel by then. */}
      {drawn > 1 && (
        <ReviewPanels
          open={open ? panel : null}
          onClose={() => setPanel(null)}
          getLineName={nameOf}
          onAction={actions.run}
          onLeave={closeByHand}
        />
      )}
      <TextPromptModal request={open ? prompt : null} onClose={() => setPrompt(null)} />
    </>
  );
}

/**
 * The haptic is started but not awaited, so the action runs at once and does not depend on how the
 * tap turns out.
 */
function tapped(action: () => void): void {
  void triggerHaptic('light');
  action();
}

/**
 * `count` is the number of units, not of lines, and matches the one in the sheet's subtitle.
 * `disabled` locks only "Clear all", so the count stays readable while the order is being placed.
 */
function LinesHead({ count, disabled }: { count: number; disabled: boolean }) {
  return (
    <View style={styles.linesHead}>
      <Text style={[styles.count, { color: Colors.textPrimary }]}>{countOfItems(count)}</Text>
      <Pressable
        accessibilityRole="button"
        disabled={disabled}
        onPress={() => void clearAll()}
        style={({ pressed }) => [styles.clear, (pressed || disabled) && styles.disabled]}
      >
        <Text style={[styles.count, { color: Colors.badge.error.text }]}>Clear all</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: Space[5], paddingBottom: Space[4] },
  disabled: { opacity: 0.45 },
  linesHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  count: { ...Type.label, fontWeight: FontWeight.bold },
  clear: { justifyContent: 'center', minHeight: 44, paddingLeft: Space[4] },
});
