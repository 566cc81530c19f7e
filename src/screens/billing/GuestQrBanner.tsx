/*
 * Picks the guest QR orders that still wait to be accepted, splits them into those at tables and
 * the rest, writes both numbers to the UI store and draws one banner. Orders at tables come first:
 * while there is one, the text counts only those and a tap opens the table picker. Otherwise the
 * text counts the rest and a tap opens the online orders screen.
 */
import { useEffect } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon } from '@/components/Icon';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { openScreen } from '@/domain/notifications/openScreen';
import { shortTableLabels } from '@/domain/orders/orderMessenger';
import { isCustomerQrPendingAccept, waitsAtTable } from '@/domain/orders/rules/acceptance';
import { useOrdersTabBundle } from '@/domain/orders/useOrderLists';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors } from '@/theme';

/** Guests' orders that wait for staff, those at tables first. It also stores their number for the badges. */
export function GuestQrBanner() {
  const { t } = useTranslation();
  const { data } = useOrdersTabBundle(24);
  const setPendingCount = usePosUiStore((ui) => ui.setGuestQrPendingCount);
  const openTablePicker = usePosUiStore((ui) => ui.openTablePicker);
  // No data yet and no orders both give an empty list here. `isKnown` tells the two apart for the
  // effect below.
  const pending = (data?.orders ?? []).filter(isCustomerQrPendingAccept);
  const atTables = pending.filter(waitsAtTable);
  const count = atTables.length;
  // Of 5 waiting orders with 2 at tables, `count` is 2 and `elsewhere` is 3.
  const elsewhere = pending.length - count;
  const isKnown = data !== undefined;
  // Stands before the early return, as hooks must run on every render, and so that the stored
  // numbers also go back to 0 when the last order is accepted.
  useEffect(() => {
    // Until the server has answered, don't overwrite the count: live events may have raised it already.
    if (isKnown) setPendingCount(count, elsewhere);
  }, [isKnown, count, elsewhere, setPendingCount]);
  if (pending.length === 0) return null;

  const isAtTable = count > 0;
  const labels = shortTableLabels(atTables);
  // Two labels T1 and T4 give " · T1, T4". Without labels the separator goes too.
  const tables = labels.length > 0 ? ` · ${labels.join(', ')}` : '';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={isAtTable ? 'Open tables for new customer QR orders' : undefined}
      onPress={isAtTable ? openTablePicker : () => openScreen('OnlineOrdersDashboard')}
      style={({ pressed }) => [styles.banner, pressed && styles.pressed]}
    >
      <Icon name="qr-code-outline" size={20} color={Colors.badge.warning.text} />
      <Text numberOfLines={2} style={styles.text}>
        {isAtTable
          ? formatMsg(t.billingQrQueueBanner, { count, tables })
          : formatMsg(t.billingQrOnlineBanner, { count: elsewhere })}
      </Text>
      <Icon name="chevron-forward" size={16} color={Colors.badge.warning.text} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  banner: {
    // Fills the row's height, so that the menu doesn't move when the banner appears.
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    marginTop: 8,
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderWidth: 1,
    borderColor: '#fde68a',
    borderRadius: 12,
    backgroundColor: Colors.warningBg,
  },
  pressed: { opacity: 0.8 },
  text: { flex: 1, fontSize: 13, lineHeight: 18, fontWeight: '600', color: Colors.badge.warning.text },
});
