import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { countOfItems } from '@/domain/orders/rules/cartLines';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { useTranslation } from '@/i18n';
import { Colors, Layout, PosBilling, Type } from '@/theme';
import { formatRupees } from '@/utils/money';

/** In a narrower window the two buttons for a table would leave no room for its name. */
const NARROW = 420;

/** As long as most orders make it. */
const USUAL_LINE = '40 items · ₹4,000';

/**
 * The bar at the bottom: what the present order holds, and the button that leads to its bill. Its place is kept while
 * nothing is ordered. If the bar came up over the menu, a quick second dish would press it.
 */
export function BillingScreenFooter({ onOpenCartReview }: { onOpenCartReview: () => void }) {
  const isDineIn = useCartStore(({ orderType }) => orderType === 'dine-in');
  return (
    <View style={styles.place}>
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.room}>
        <ReviewBar title={isDineIn ? ' ' : undefined} line={USUAL_LINE} />
      </View>
      <View style={styles.shown}>{isDineIn ? <TableBar /> : <CartBar onPress={onOpenCartReview} />}</View>
    </View>
  );
}

/** Room for an amount of six figures. If large letters need more, the buttons move to a row of their own. */
const TEXTS_WIDTH = 90;

function BarTexts({ children }: { children: ReactNode }) {
  const { fontScale } = useWindowDimensions();
  return <View style={[styles.texts, { flexBasis: TEXTS_WIDTH * fontScale }]}>{children}</View>;
}

/** Lower on a phone on its side, to leave more room for the menu. */
const useBarStyle = () => (useIsLowWindow() ? [styles.bar, styles.lowBar] : styles.bar);

/** Without it the menu would seem cut off above an empty strip. `table`: whose order it will be; '' for none. */
function EmptyBar({ table = '' }: { table?: string }) {
  return (
    <View style={[useBarStyle(), styles.emptyBar]}>
      <Icon name="cart-outline" size={22} color={Colors.textHint} />
      <Text style={styles.hint}>{[table, 'No items yet'].filter(Boolean).join(' · ')}</Text>
    </View>
  );
}

function CartBar({ onPress }: { onPress: () => void }) {
  const count = useCartStore((cart) => cart.getItemCount());
  const total = useCartStore((cart) => cart.getTotal());
  if (count === 0) return <EmptyBar />;
  return (
    <ReviewBar
      label="Review order and bill"
      line={`${countOfItems(count)} · ${formatRupees(total)}`}
      onPress={onPress}
    />
  );
}

function TableBar() {
  const { t } = useTranslation();
  const activeTableId = useDineInStore((tables) => tables.activeTableId);
  const tableName = useDineInStore((tables) => tables.activeTableName).trim();
  const count = useDineInStore((tables) => tables.getTotalItemCount());
  const unsentCount = useDineInStore((tables) => tables.getNewItemCount());
  const total = useDineInStore((tables) => tables.getActiveTableTotal());
  const openDineInCart = usePosUiStore((ui) => ui.openDineInCart);
  const openTablePicker = usePosUiStore((ui) => ui.openTablePicker);
  const barStyle = useBarStyle();
  const isNarrow = useWindowDimensions().width < NARROW;
  if (!activeTableId) return <EmptyBar />;

  const name = tableName || t.dineTableDefault;
  if (count === 0) return <EmptyBar table={name} />;
  if (unsentCount > 0) {
    return (
      <ReviewBar
        title={name}
        label={`${name}. Review order and bill`}
        line={`${countOfItems(count)} · ${formatRupees(total)}`}
        onPress={() => openDineInCart('order')}
      />
    );
  }
  return (
    <View style={barStyle}>
      {!isNarrow && <Icon name="restaurant-outline" size={22} color={Colors.surface} />}
      <BarTexts>
        <Text style={styles.title}>{`${count} in kitchen · ${name}`}</Text>
        <Text style={styles.line}>{formatRupees(total)}</Text>
      </BarTexts>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Choose table"
        onPress={openTablePicker}
        style={styles.plainButton}
      >
        <Icon name="grid-outline" size={16} color={Colors.surface} />
        {!isNarrow && <Text style={styles.plainLabel}>Table</Text>}
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="View order"
        onPress={() => openDineInCart('order')}
        style={styles.review}
      >
        <Text style={styles.reviewLabel}>View order</Text>
      </Pressable>
    </View>
  );
}

interface ReviewBarProps {
  title?: string;
  line: string;
  label?: string;
  onPress?: () => void;
}

function ReviewBar({ title, line, label, onPress }: ReviewBarProps) {
  const barStyle = useBarStyle();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-valuetext={line}
      disabled={!onPress}
      focusable={!!onPress}
      onPress={onPress}
      style={({ pressed }) => [barStyle, pressed && styles.pressed]}
    >
      <Icon name="cart-outline" size={22} color={Colors.surface} />
      <BarTexts>
        {title !== undefined && <Text style={styles.line}>{title}</Text>}
        <Text style={styles.title}>{line}</Text>
      </BarTexts>
      <View style={styles.review}>
        <Text style={styles.reviewLabel}>Review & Bill</Text>
        <Icon name="chevron-forward" size={16} color={PosBilling.summaryReviewText} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  place: { flexDirection: 'row' },
  room: { width: '100%', flexShrink: 0, opacity: 0, pointerEvents: 'none' },
  // Lies over the room and is as high, or makes both higher.
  shown: { width: '100%', flexShrink: 0, marginLeft: '-100%', pointerEvents: 'box-none' },
  bar: {
    flexGrow: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    columnGap: 12,
    rowGap: 4,
    minHeight: 64,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: PosBilling.headerBlue,
  },
  emptyBar: {
    borderWidth: Layout.divider,
    borderBottomWidth: 0,
    borderColor: Colors.border,
    backgroundColor: Colors.surface,
  },
  hint: { ...Type.bodyMd, flexShrink: 1, color: Colors.textSecondary },
  lowBar: { minHeight: 48, paddingVertical: 2 },
  pressed: { opacity: 0.9 },
  texts: { flexGrow: 1, flexShrink: 1 },
  title: {
    fontSize: 16,
    lineHeight: 24,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    color: Colors.textInverse,
  },
  line: { fontSize: 13, lineHeight: 20, fontVariant: ['tabular-nums'], color: Colors.textInverse },
  review: {
    marginLeft: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    minHeight: 44,
    paddingHorizontal: 14,
    borderRadius: 22,
    backgroundColor: PosBilling.summaryReviewBg,
  },
  reviewLabel: { fontSize: 14, fontWeight: '700', color: PosBilling.summaryReviewText },
  plainButton: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 44,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.6)',
    borderRadius: 22,
  },
  plainLabel: { fontSize: 14, fontWeight: '700', color: Colors.textInverse },
});
