/*
 * Draws one order as a card: a coloured edge, a title with badges and total, the dishes, and the
 * buttons for the next steps. `OrderCard` has `orderFace` turn the order into lines and details,
 * then hands these to small parts that only draw. The card holds no state for sheets: a button
 * calls `onOpen` with the order and the sheet's name, and the owner of the card does the rest.
 * Passing time doesn't change `order`, so the edge alone has a clock.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Badge } from '@/components/Badge';
import { useNow } from '@/components/useNow';
import { orderMessengerDisplayId } from '@/domain/orders/orderMessenger';
import type { PosOrder } from '@/domain/orders/types';
import { useTranslation } from '@/i18n';
import { timeWords } from '@/i18n/timeWords';
import { serverNow } from '@/server/session/serverClock';
import { BorderRadius, Box, Colors, FontWeight, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { formatDuration } from '@/utils/timeFormatter';
import { UnpaidSteps } from '../steps/UnpaidSteps';
import { GuestButtons } from './GuestButtons';
import {
  badgesOf,
  type CardLine,
  type Detail,
  detailsOf,
  linesOf,
  minutesWaited,
  orderUrgency,
  summaryOf,
  totalOf,
} from './orderFace';
import { PaperButtons } from './PaperButtons';

/**
 * What a card can ask its owner to open: the paper buttons ask for "details", the guest buttons
 * for "chat" and the unpaid steps for "payment".
 */
export type OrderSheet = 'details' | 'chat' | 'payment';

interface Props {
  order: PosOrder;
  /** From `useOrderSheets`. Sheets can't be part of the card, which goes when another device ends the order. */
  onOpen: (order: PosOrder, sheet: OrderSheet) => void;
  /** Further buttons below the usual ones. */
  children?: ReactNode;
}

/** From this width on the parts of a card stand side by side. */
const WIDE = 900;

/**
 * An order with the buttons for its next steps. It is drawn again only when `order` is another object, so lists keep
 * the same object until something changes.
 */
export const OrderCard = memo(function OrderCard({ order, onOpen, children }: Props) {
  // This is the width of the window, not of the card, so all cards on a screen switch their layout
  // together. A width of exactly 900 counts as wide.
  const { width } = useWindowDimensions();
  const isWide = width >= WIDE;
  // On a narrow window this is `false`, which React Native skips in a list of styles.
  const part = isWide && styles.column;
  // Worked out once for both the list and the count in the summary, so the two can't disagree.
  const lines = linesOf(order);
  const details = detailsOf(order);
  return (
    <View style={[styles.card, isWide && styles.wide]}>
      <UrgencyEdge order={order} />
      <View style={[styles.about, part]}>
        <View style={styles.head}>
          <Title order={order} />
          <Text style={[Type.label, { color: Colors.textMutedStrong }]}>{summaryOf(order, lines)}</Text>
        </View>
        {details.length > 0 && <Details details={details} />}
      </View>
      <View style={part}>
        <Lines lines={lines} />
      </View>
      <View style={[styles.buttons, part]}>
        <PaperButtons order={order} onDetails={() => onOpen(order, 'details')} />
        <GuestButtons order={order} onChat={() => onOpen(order, 'chat')} />
        <UnpaidSteps order={order} onPay={() => onOpen(order, 'payment')} />
        {children}
      </View>
    </View>
  );
});

/**
 * The period given to `useNow`, in milliseconds. It is a third of a minute, the unit in which
 * `orderUrgency` has its limits.
 */
const LOOK_MS = 20_000;

/** Its colour shows how long the order has waited. It needs a clock of its own: nothing else redraws the card. */
function UrgencyEdge({ order }: { order: PosOrder }) {
  const { language } = useTranslation();
  const nowMs = useNow(LOOK_MS, serverNow);
  // Each `Urgency` needs a colour here; a new one without an entry would leave the edge without a
  // background.
  const color = { urgent: Colors.error, warning: Colors.warning, normal: Colors.success }[
    orderUrgency(order, nowMs)
  ];
  // An unknown wait becomes 0. That, the first minute, and the negative wait of a pre-order whose
  // time is still to come all leave the edge without a spoken label. From one minute on the wait
  // is read out: 13 minutes go to `formatDuration` as 780,000 ms.
  const minutes = minutesWaited(order, nowMs) ?? 0;
  return (
    <View
      accessible={minutes >= 1}
      accessibilityLabel={
        minutes >= 1 ? formatDuration(minutes * 60_000, { strings: timeWords[language] }) : undefined
      }
      style={[styles.edge, { backgroundColor: color }]}
    />
  );
}

/**
 * The label can serve as a badge's key because `badgesOf` drops a second badge with the same
 * label. Badges wrap within the space that the total leaves.
 */
function Title({ order }: { order: PosOrder }) {
  const { t } = useTranslation();
  return (
    <View style={styles.title}>
      <View style={styles.badges}>
        <Text numberOfLines={1} style={styles.number}>
          {orderMessengerDisplayId(order)}
        </Text>
        {badgesOf(order, t.orderQrPendingBadge).map(({ label, variant }) => (
          <Badge key={label} label={label} variant={variant} />
        ))}
      </View>
      <Text style={styles.number}>{totalOf(order)}</Text>
    </View>
  );
}

/** Keeps "KOT-0031" from breaking at its hyphen. */
const unbroken = (text: string) => text.replace(/-(?=\d)/g, '-\u2060');

/**
 * Each detail is one text with its parts nested in it, so they flow on as a single paragraph of at
 * most three lines. The dot comes before every part but the first: ticket K-1 and a later payment
 * read "KOT K-1 · Payment Pay later". Parts must not be empty here; `detailsOf` has already taken
 * those out.
 */
function Details({ details }: { details: Detail[] }) {
  return (
    <View style={styles.details}>
      {details.map(({ parts, isNote }) => (
        <Text key={parts[0]?.title ?? ''} numberOfLines={3} style={[styles.detail, isNote && styles.note]}>
          {parts.map(({ title, text }, place) => (
            <Text key={title ?? text}>
              {place > 0 && ' · '}
              {title && <Text style={styles.detailTitle}>{title} </Text>}
              {unbroken(text)}
            </Text>
          ))}
        </Text>
      ))}
    </View>
  );
}

function Lines({ lines }: { lines: CardLine[] }) {
  // Reached also when the order has items but each has a quantity of 0, since `linesOf` leaves
  // these out.
  if (lines.length === 0) {
    return <Text style={[Type.label, styles.note, { color: Colors.textSecondary }]}>No line items</Text>;
  }
  return (
    <View style={styles.lines}>
      {lines.map((line) => (
        <Line key={line.key} line={line} />
      ))}
    </View>
  );
}

function Line({ line: { name, quantity, price, status, notes, waitsForStaff } }: { line: CardLine }) {
  const { t } = useTranslation();
  // Empty entries drop out before joining. Two ready dishes at 120 give "₹120 each · ready" and a
  // total of ₹240 at the right; a single one gives just "ready".
  const more = [
    // For a single dish this is the same as the line's total.
    price > 0 && quantity !== 1 && `${formatWholeRupees(price)} each`,
    status,
    notes,
  ].filter(Boolean);
  return (
    <View style={styles.line}>
      <Text style={styles.quantity}>×{quantity}</Text>
      <View style={styles.dish}>
        <Text numberOfLines={2} style={[Type.body, { color: Colors.textPrimary }]}>
          {name}
        </Text>
        {more.length > 0 && (
          <Text style={[Type.caption, { color: Colors.textSecondary }]}>{more.join(' · ')}</Text>
        )}
        {waitsForStaff && (
          <Text style={[Type.caption, { color: Colors.badge.warning.text }]}>{t.orderQrPendingBadge}</Text>
        )}
      </View>
      <Text style={[Type.body, { color: Colors.textPrimary }]}>{formatWholeRupees(quantity * price)}</Text>
    </View>
  );
}

/**
 * Used twice: for the edge itself, and added to the card's left padding so that the content
 * doesn't lie under the edge.
 */
const EDGE_WIDTH = 5;

/**
 * `wide` has to follow `card` in the list of styles, because its larger gap replaces the card's
 * own. The edge is taken out of the flow with an absolute position, so it stretches over the
 * card's full height and isn't one of the columns.
 */
const styles = StyleSheet.create({
  card: {
    ...Box.md,
    gap: Space[2.5],
    padding: Space[3],
    paddingLeft: Space[3] + EDGE_WIDTH,
    overflow: 'hidden',
  },
  wide: { flexDirection: 'row', gap: Space[6] },
  column: { flex: 1 },
  about: { gap: Space[2] },
  buttons: { gap: Space[2] },
  edge: { position: 'absolute', left: 0, top: 0, bottom: 0, width: EDGE_WIDTH },
  head: { gap: Space[0.5] },
  title: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[2] },
  badges: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[1.5] },
  number: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  details: {
    gap: Space[0.5],
    padding: Space[2],
    borderRadius: BorderRadius.sm,
    backgroundColor: Colors.surfaceMuted,
  },
  detail: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textMutedStrong },
  detailTitle: { fontWeight: FontWeight.bold },
  note: { fontStyle: 'italic' },
  lines: { gap: Space[1.5] },
  line: { flexDirection: 'row', gap: Space[2] },
  quantity: { ...Type.body, minWidth: 26, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  dish: { flex: 1 },
});
