/*
 * Shows the kitchen's orders at normal size under a head with their counts and the state of the
 * printer. The counts are worked out on each render from the cards of the shared kitchen board,
 * while the user and the printer come from their own stores. In a low window the head shrinks to
 * wrapping lines of text, to leave more room for the orders.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { StatTiles } from '@/components/StatTiles';
import { useIsLowWindow, useTabletLayout } from '@/components/useTabletLayout';
import { isWaiting } from '@/domain/kitchen/board';
import { useKitchenBoard } from '@/domain/kitchen/boardStore';
import { kitchenNameOf } from '@/domain/kitchen/orderEvent';
import type { KitchenOrderCard } from '@/domain/kitchen/types';
import { statusOf } from '@/domain/orders/rules/fields';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { useAuthStore } from '@/server/session/authStore';
import { BorderRadius, FontWeight, Space, Type } from '@/theme';
import { KitchenColors } from './colors';
import { restaurantNameOf } from './restaurantName';
import { TicketBoard } from './TicketBoard';

/**
 * The same board as in the KDS tab, but with a fuller head and smaller tickets.
 */
export const OrdersTab = () => (
  <TicketBoard size="normal" head={<OrdersHead />} empty="No pending kitchen orders" />
);

function OrdersHead() {
  const user = useAuthStore((store) => store.user);
  // The cards are undefined until they are first loaded, which is not the same as an empty board:
  // that gives counts of 0 instead of dashes.
  const { cards, isLoading } = useKitchenBoard();
  const printer = usePrinterPrefsStore(({ kitchenPrinter }) => kitchenPrinter);
  const { isTablet } = useTabletLayout();
  const isLow = useIsLowWindow();
  // A dash until the orders are loaded.
  const count = (isCounted: (card: KitchenOrderCard) => boolean) => cards?.filter(isCounted).length ?? '–';
  // Cards with the statuses preparing, preparing and ready give 2 for Preparing, 1 for Ready and 3
  // for the last figure, which counts each card on the board whatever its status.
  const stats = [
    { label: 'Pending Orders', value: count(isWaiting) },
    { label: 'Preparing', value: count((card) => statusOf(card) === 'preparing') },
    { label: 'Ready', value: count((card) => statusOf(card) === 'ready') },
    { label: "Today's Orders", value: count(() => true) },
  ];
  // Goes by whether a kitchen printer is set in the preferences.
  const printerText = `Printer Status: ${printer ? `Connected • ${printer.name}` : 'Not connected'}`;
  // This return has to stay below all the hooks above: turning the device can change isLow, and
  // React needs the same hooks in the same order on each render. The names and the loading spinner
  // are left out here.
  if (isLow) {
    return (
      <View style={styles.low}>
        {stats.map(({ label, value }) => (
          <Text key={label} style={styles.figure}>
            <Text style={styles.number}>{value}</Text> {label}
          </Text>
        ))}
        <Text style={styles.figure}>{printerText}</Text>
      </View>
    );
  }
  // Four tiles fit in one row on a tablet; elsewhere they form two rows of two. The spinner sits
  // in the printer's row but tells that the orders are loading.
  return (
    <>
      <View>
        <Text style={styles.kitchen}>{kitchenNameOf(user)}</Text>
        <Text style={styles.restaurant}>{restaurantNameOf(user)}</Text>
      </View>
      <StatTiles stats={stats} perRow={isTablet ? 4 : 2} />
      <View style={styles.printer}>
        <Text style={styles.printerText}>{printerText}</Text>
        {isLoading && <ActivityIndicator size="small" color={KitchenColors.text} />}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  kitchen: {
    ...Type.h3,
    fontSize: 28,
    lineHeight: 40,
    fontWeight: FontWeight.bold,
    color: KitchenColors.text,
  },
  restaurant: { ...Type.bodyLg, color: KitchenColors.mutedText },
  low: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[4] },
  figure: { ...Type.label, color: KitchenColors.mutedText },
  number: { fontWeight: FontWeight.bold, color: KitchenColors.text },
  printer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: 44,
    paddingHorizontal: Space[3],
    paddingVertical: Space[2],
    borderRadius: BorderRadius.md,
    backgroundColor: KitchenColors.bar,
  },
  printerText: { ...Type.bodyMd, flex: 1, color: KitchenColors.text },
});
