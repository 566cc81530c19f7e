/*
 * Draws one purchase order: vendor, number, value, expected delivery and how much has been
 * received. `receiving` decides the footer: an order open for receiving gets the receive button,
 * any other a link to its details. The card holds no state and makes no requests; it hands the
 * order back through its callbacks. Body and footer are siblings, so receiving or sharing doesn't
 * also open the order.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { poDisplayAmount } from '@/domain/procurement/amounts';
import { formatPoDateShort } from '@/domain/procurement/dates';
import {
  formatPoNumber,
  poDeliveryExpectation,
  purchaseValueDisplay,
  receivingStatusMeta,
} from '@/domain/procurement/orderLabels';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { vendorDisplayName } from '@/domain/procurement/vendorNames';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { ReceiveProgress } from '../kit/ReceiveProgress';
import { hubCard } from './hubCardStyles';
import { OpenLink } from './OpenLink';
import { PaperButton } from './PaperButton';
import { SupplierHead } from './SupplierHead';

/**
 * `receiving` and `refusal` are independent: a refusal shows in any of the three states, below the
 * waiting note if both are there.
 */
interface Props {
  order: PurchaseOrder;
  /** See `useReceiveButton`. */
  receiving: 'open' | 'waits' | 'closed';
  /** Why the server has refused the last delivery. */
  refusal: string | null;
  /**
   * Turns off the document button only. Receiving and opening stay possible while a document is
   * being prepared.
   */
  isBusy: boolean;
  onOpen: (order: PurchaseOrder) => void;
  onReceive: (order: PurchaseOrder) => void;
  onDocument: (order: PurchaseOrder) => void;
}

export function ReceivingOrderCard(props: Props) {
  const { order, receiving, refusal, isBusy, onOpen, onReceive, onDocument } = props;
  const { t } = useTranslation();
  const vendor = vendorDisplayName(order.vendor);
  // Read out with the footer's controls, so that equal labels on many cards can be told apart.
  const name = `${vendor}, ${formatPoNumber(order)}`;
  // The amount arrives as finished text, with a label saying which value it is. A lone dash stands
  // for no amount and gets the quieter `noAmount` style; the comparison below is by exact
  // character, so it must stay the same dash that `purchaseValueDisplay` returns.
  const { amount, label } = purchaseValueDisplay(poDisplayAmount(order), order);
  // "View details" appears once in each state. When receiving is open, the button takes the
  // footer's main place, so the words move into the pressable body as plain text; otherwise they
  // are the footer's link. 'waits' adds a note that a delivery is waiting, and 'closed' adds
  // nothing.
  return (
    <View style={hubCard.card}>
      <Pressable
        accessibilityRole="button"
        onPress={() => onOpen(order)}
        style={({ pressed }) => [hubCard.body, pressed && hubCard.pressed]}
      >
        <SupplierHead
          supplier={vendor}
          about={`${formatPoNumber(order)}\nCreated ${formatPoDateShort(order.createdAt)}`}
          status={receivingStatusMeta(order, Colors)}
        />
        <View>
          <Text style={amount === '—' ? hubCard.noAmount : hubCard.amount}>{amount}</Text>
          <Text style={hubCard.meta}>{label}</Text>
        </View>
        <View style={styles.line}>
          <Text style={[hubCard.meta, styles.count]}>{`${order.items.length} ${t.poItemsLabel}`}</Text>
          <Text style={styles.expected}>{poDeliveryExpectation(order)}</Text>
        </View>
        <ReceiveProgress
          order={order}
          caption={(received, total) => `${received} / ${total} ${t.poItemsLabel.toLowerCase()} received`}
        />
        {receiving === 'open' && <Text style={hubCard.link}>{`${t.poViewDetails} →`}</Text>}
      </Pressable>
      {receiving === 'waits' && <Text style={styles.waits}>{t.poDeliveryWaits}</Text>}
      {refusal && <Text style={[styles.waits, styles.refusal]}>{refusal}</Text>}
      <View style={hubCard.footer}>
        {receiving === 'open' ? (
          <Button
            label={t.peReceiveStock}
            aria-valuetext={name}
            leftIcon={<Icon name="cube-outline" size={IconSize.sm} color={Colors.textInverse} />}
            style={styles.receive}
            onPress={() => onReceive(order)}
          />
        ) : (
          <OpenLink label={t.poViewDetails} of={name} onPress={() => onOpen(order)} />
        )}
        <PaperButton
          icon="document-text-outline"
          label="Document"
          of={name}
          disabled={isBusy}
          onPress={() => onDocument(order)}
        />
      </View>
    </View>
  );
}

/**
 * `refusal` is laid over `waits`, so it must come second in the style array: it keeps the padding
 * and type and changes just the colour from warning to error. `line` wraps, so the expected
 * delivery can drop below the item count when both don't fit on one row.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[3] },
  count: { flexGrow: 1 },
  expected: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
  receive: { flexGrow: 1 },
  waits: {
    ...Type.label,
    paddingHorizontal: Space[4],
    paddingBottom: Space[3],
    color: Colors.badge.warning.text,
  },
  refusal: { color: Colors.badge.error.text },
});
