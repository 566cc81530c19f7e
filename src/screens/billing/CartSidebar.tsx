import { type ReactNode, useDeferredValue, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { countOfItems, dineInLineKey, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import {
  getRawTableOrderRow,
  normalizeTableOrderRow,
  useDineInStore,
} from '@/domain/tables/dineIn/dineInStore';
import { useLineNames } from '@/domain/tables/useLineNames';
import { useTranslation } from '@/i18n';
import { Colors, PosBilling } from '@/theme';
import { formatRupees } from '@/utils/money';
import { cartLinesFromStore, isOnMenu, stepCartLine, stepTableLine } from './CartSidebarLines';
import { CartSidebarRow } from './CartSidebarRow';

export const BILLING_CART_SIDEBAR_WIDTH = 300;

/**
 * The present order, beside a wide tablet's menu. After a tap count and total change at once, the lines a moment
 * later.
 */
export function BillingCartSidebar({ onReview }: { onReview: () => void }) {
  const isDineIn = useCartStore(({ orderType }) => orderType === 'dine-in');
  const tableId = useDineInStore((tables) => tables.activeTableId);
  // The key makes a new view for each table. Otherwise the lines, which follow late, would for a moment be those of
  // the last table.
  return isDineIn ? <TableOrder key={tableId} /> : <CartOrder onReview={onReview} />;
}

function CartOrder({ onReview }: { onReview: () => void }) {
  const { language } = useTranslation();
  const items = useDeferredValue(useCartStore((cart) => cart.items));
  const count = useCartStore((cart) => cart.getItemCount());
  const total = useCartStore((cart) => cart.getTotal());
  return (
    <Panel count={count} total={total} onReview={onReview}>
      {cartLinesFromStore(items, ({ menuItem }) => displayMenuItemName(menuItem, language)).map((row) => (
        <CartSidebarRow key={row.id} {...row} canAdd canTakeAway onStep={stepCartLine} />
      ))}
    </Panel>
  );
}

function TableOrder() {
  const nameOf = useLineNames();
  const tableId = useDineInStore((tables) => tables.activeTableId);
  const tableName = useDineInStore((tables) => tables.activeTableName).trim();
  const row = useDeferredValue(
    useDineInStore((tables) => getRawTableOrderRow(tables.tableOrders, tables.activeTableId)),
  );
  const count = useDineInStore((tables) => tables.getTotalItemCount());
  const total = useDineInStore((tables) => tables.getActiveTableTotal());
  const openDineInCart = usePosUiStore((ui) => ui.openDineInCart);

  const { items, sentItems, billGenerated } = normalizeTableOrderRow(row);
  const lines = mergeDineInCartLines(sentItems, items);
  const unsent = new Set(items.map(dineInLineKey));
  const onMenu = new Set(lines.filter(isOnMenu).map(dineInLineKey));
  return (
    <Panel
      subtitle={tableId ? tableName || 'Table' : undefined}
      count={count}
      total={total}
      onReview={() => openDineInCart('order')}
    >
      {cartLinesFromStore(lines, nameOf).map((line) => (
        <CartSidebarRow
          key={line.id}
          {...line}
          canAdd={!billGenerated && onMenu.has(line.id)}
          canTakeAway={!billGenerated && unsent.has(line.id)}
          onStep={stepTableLine}
        />
      ))}
    </Panel>
  );
}

interface PanelProps {
  subtitle?: string;
  count: number;
  total: number;
  onReview: () => void;
  children: ReactNode[];
}

function Panel({ subtitle, count, total, onReview, children }: PanelProps) {
  const isEmpty = count === 0;
  return (
    <View style={styles.panel}>
      <View style={styles.header}>
        <Icon name="cart-outline" size={22} color={PosBilling.headerBlue} />
        <View style={styles.titles}>
          <Text accessibilityRole="header" style={styles.title}>
            Current order
          </Text>
          {subtitle !== undefined && (
            <Text numberOfLines={1} style={styles.subtitle}>
              {subtitle}
            </Text>
          )}
        </View>
      </View>
      {isEmpty ? (
        <View style={styles.empty}>
          <Icon name="restaurant-outline" size={40} color={Colors.textHint} />
          <Text style={styles.emptyTitle}>No items yet</Text>
          <Text style={styles.emptyText}>Tap + on a dish to start billing</Text>
        </View>
      ) : (
        <Rows>{children}</Rows>
      )}
      <View style={styles.footer}>
        <View style={styles.sums}>
          <Text style={styles.count}>{countOfItems(count)}</Text>
          <Text style={styles.total}>{formatRupees(total)}</Text>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Review order and bill"
          disabled={isEmpty}
          onPress={onReview}
          style={({ pressed }) => [styles.review, isEmpty && styles.disabled, pressed && styles.pressed]}
        >
          <Text style={styles.reviewLabel}>Review & Bill</Text>
          <Icon name="chevron-forward" size={18} color={Colors.surface} />
        </Pressable>
      </View>
    </View>
  );
}

/** Scrolls to the end when a dish is added, because it is added last. */
function Rows({ children }: { children: ReactNode[] }) {
  const list = useRef<ScrollView>(null);
  const shownCount = useRef(children.length);
  return (
    <ScrollView
      ref={list}
      style={styles.list}
      contentContainerStyle={styles.rows}
      onContentSizeChange={() => {
        if (children.length > shownCount.current) list.current?.scrollToEnd();
        shownCount.current = children.length;
      }}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  panel: {
    width: BILLING_CART_SIDEBAR_WIDTH,
    flexShrink: 0,
    borderLeftWidth: 1,
    borderColor: Colors.border,
    backgroundColor: Colors.background,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 52,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderBottomWidth: 1,
    borderColor: Colors.divider,
    backgroundColor: Colors.surface,
  },
  titles: { flex: 1 },
  title: { fontSize: 16, lineHeight: 22, fontWeight: '700', color: Colors.textPrimary },
  subtitle: { fontSize: 13, lineHeight: 20, color: Colors.textSecondary },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 6, padding: 20 },
  emptyTitle: { marginTop: 6, fontSize: 15, fontWeight: '700', color: Colors.textPrimary },
  emptyText: { fontSize: 13, lineHeight: 19, textAlign: 'center', color: Colors.textSecondary },
  list: { flex: 1 },
  rows: { gap: 6, padding: 10 },
  footer: {
    gap: 10,
    padding: 12,
    borderTopWidth: 1,
    borderColor: Colors.divider,
    backgroundColor: Colors.surface,
  },
  sums: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 12 },
  count: { fontSize: 14, color: Colors.textSecondary },
  total: {
    marginLeft: 'auto',
    fontSize: 22,
    lineHeight: 28,
    fontWeight: '800',
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
  review: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 50,
    borderRadius: 14,
    backgroundColor: PosBilling.headerBlue,
  },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.85 },
  reviewLabel: { fontSize: 16, fontWeight: '700', color: Colors.textInverse },
});
