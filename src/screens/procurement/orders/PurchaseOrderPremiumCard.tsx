/*
 * Draws one purchase order as a card: vendor, number and status at the top, value and delivery
 * facts below, then the receiving progress. It keeps no state and fetches nothing; the order and
 * its receiving state come in as props, and both presses go back to the parent with the whole
 * order. The part that opens the order and the button that receives it are siblings, not nested,
 * so pressing one does not set off the other.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Initials } from '@/components/Initials';
import { Pill } from '@/components/Pill';
import { poDisplayAmount } from '@/domain/procurement/amounts';
import { formatPoDate } from '@/domain/procurement/dates';
import {
  formatPoNumber,
  poExpectedDeliveryLabel,
  poPaymentLabel,
  poStatusTheme,
  purchaseValueDisplay,
} from '@/domain/procurement/orderLabels';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { vendorDisplayName } from '@/domain/procurement/vendorNames';
import { useTranslation } from '@/i18n';
import { Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { ReceiveProgress } from '../kit/ReceiveProgress';

/**
 * The parent decides whether goods can be received. With 'open' the card ends in a button, with
 * 'waits' in a line of text instead, and with 'closed' in neither.
 */
interface Props {
  order: PurchaseOrder;
  /** See `useReceiveButton`. */
  receiving: 'open' | 'waits' | 'closed';
  /**
   * Called for a press anywhere on the upper part, down to the "view details" line, which is plain
   * text and no button of its own.
   */
  onOpen: (order: PurchaseOrder) => void;
  /**
   * Reached only while receiving is 'open', as the button is not rendered otherwise.
   */
  onReceive: (order: PurchaseOrder) => void;
}

export function PurchaseOrderPremiumCard({ order, receiving, onOpen, onReceive }: Props) {
  const { t } = useTranslation();
  const { status, items, createdAt } = order;
  // One theme colours the top edge, the initials and the status pill, so the three always agree.
  // Colours for a status are therefore changed in poStatusTheme, not in the styles below.
  const theme = poStatusTheme(status, Colors);
  // Its first letter, in upper case, fills the badge; if the name yields no letter, a plain "V"
  // stands there so that the badge is never blank.
  const vendor = vendorDisplayName(order.vendor);
  // The amount arrives as finished text, with a label that says which value it is. A lone "—"
  // means there is no amount, and the card compares with exactly that character to pick the paler
  // style; another dash in purchaseValueDisplay would be shown in bold like a real sum.
  const { amount, label } = purchaseValueDisplay(poDisplayAmount(order), order);
  return (
    <View style={[styles.card, { borderTopColor: theme.fg }]}>
      <Pressable
        accessibilityRole="button"
        onPress={() => onOpen(order)}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <View style={styles.head}>
          <Initials letters={firstLetters(vendor, 1).toUpperCase() || 'V'} look={theme} />
          <View style={styles.names}>
            <Text numberOfLines={2} style={styles.vendor}>
              {vendor}
            </Text>
            <Text style={styles.meta}>{`${formatPoNumber(order)}\nCreated ${formatPoDate(createdAt)}`}</Text>
          </View>
          <Pill label={theme.label} look={theme} />
        </View>
        <View style={styles.figures}>
          <View style={styles.value}>
            <Text style={amount === '—' ? styles.noAmount : styles.amount}>{amount}</Text>
            <Text style={styles.caption}>{label.toUpperCase()}</Text>
          </View>
          <Text style={[styles.meta, styles.end]}>
            {`${items.length} ${t.poItemsLabel}\n${poExpectedDeliveryLabel(order)}\n${poPaymentLabel(status).toUpperCase()}`}
          </Text>
        </View>
        <ReceiveProgress
          order={order}
          caption={(received, total) => `Received ${received}/${total} ${t.poItemsLabel.toLowerCase()}`}
        />
        <Text style={styles.more}>{`${t.poViewDetails} →`}</Text>
      </Pressable>
      {receiving === 'open' && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.peMarkReceived}, ${formatPoNumber(order)}`}
          onPress={() => onReceive(order)}
          style={({ pressed }) => [styles.receive, pressed && styles.pressed]}
        >
          <Icon name="checkmark-done" size={IconSize.sm} color={Colors.badge.success.text} />
          <Text style={styles.receiveText}>{t.peMarkReceived}</Text>
        </Pressable>
      )}
      {receiving === 'waits' && <Text style={styles.waits}>{t.poDeliveryWaits}</Text>}
    </View>
  );
}

/**
 * The hidden overflow keeps the pressed background of both press areas inside the card's outline.
 * In figures, the value and the facts beside it may grow, shrink and wrap, so a long amount moves
 * the facts to a row of their own instead of squeezing them. The style named end is laid over meta
 * and only adds the alignment and the stretching.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, borderTopWidth: 3, overflow: 'hidden' },
  body: { gap: Space[3], padding: Layout.cardPadding },
  pressed: { backgroundColor: Colors.surfaceMuted },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[3] },
  names: { flex: 1 },
  vendor: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  meta: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  figures: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: Space[3],
    paddingTop: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  value: { flexGrow: 1, flexShrink: 1 },
  amount: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  noAmount: { ...Type.bodyMd, color: Colors.textSecondary },
  caption: { ...Type.caption, color: Colors.textSecondary },
  end: { flexGrow: 1, flexShrink: 1, textAlign: 'right' },
  more: { ...Type.label, color: Colors.primary },
  receive: {
    flexDirection: 'row',
    gap: Space[2],
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: Layout.minTapTarget,
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  receiveText: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.badge.success.text },
  waits: {
    ...Type.label,
    padding: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
    color: Colors.badge.warning.text,
  },
});
