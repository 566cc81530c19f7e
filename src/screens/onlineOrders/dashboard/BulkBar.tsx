/*
 * Shows how many online orders are selected and offers four status changes for all of them at
 * once. A press hands the orders, the action and the messages to useBulkChange, which does the
 * work and says whether it is busy. The bar never touches the selection itself: the parent owns it
 * and learns through onDone which orders failed, so that those can be tried again.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from '@/components/Button';
import type { OnlineOrderAction } from '@/domain/onlineOrders/actions';
import type { PosOrder } from '@/domain/orders/types';
import { useTranslation } from '@/i18n';
import { useArrival } from '@/platform/secondTap';
import { Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { useBulkChange } from './useBulkChange';

interface Props {
  orders: readonly PosOrder[];
  /** Gets the orders that could not be changed: they stay selected. */
  onDone: (failedIds: readonly string[]) => void;
}

/**
 * One action per button, with the action also serving as the React key, so it must not occur
 * twice. Only "reject" is drawn as destructive.
 */
const BUTTONS: readonly { label: string; action: OnlineOrderAction }[] = [
  { label: 'Accept', action: 'accept' },
  { label: 'Reject', action: 'reject' },
  { label: 'Start Cooking', action: 'start-cooking' },
  { label: 'Packed', action: 'packed' },
];

/** Changes all selected orders. It stays in view below the list, because orders are selected all the way down. */
export function BulkBar({ orders, onDone }: Props) {
  const { t } = useTranslation();
  // The inset is added to the bar's own padding, which keeps the buttons clear of the system's
  // gesture area at the bottom edge.
  const { bottom } = useSafeAreaInsets();
  // A single busy flag disables all four buttons, so a second action can't be started on the same
  // orders while the first is still running.
  const { busy, change } = useBulkChange();
  // The first tap on an order opens this bar, perhaps under the finger: a second tap must not press its buttons.
  useArrival(true);
  const run = (action: OnlineOrderAction) => {
    // The result is dropped on purpose with `void`: the outcome arrives through the messages and
    // onDone. Partial failure has its own text, apart from total failure.
    void change({
      orders,
      action,
      title: 'Bulk update failed',
      failed: 'Could not update selected orders.',
      done: 'Bulk update done',
      someFailed: t.onlineBulkSomeFailed,
      onDone,
    });
  };
  return (
    <View style={[styles.bar, { paddingBottom: Space[3] + bottom }]}>
      <Text accessibilityLiveRegion="polite" style={styles.count}>
        {orders.length} selected
      </Text>
      <View style={styles.buttons}>
        {BUTTONS.map(({ label, action }) => (
          <Button
            key={action}
            size="sm"
            label={label}
            variant={action === 'reject' ? 'destructive' : 'secondary'}
            disabled={busy}
            onPress={() => run(action)}
            style={styles.button}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: Space[2],
    paddingTop: Space[3],
    paddingHorizontal: Layout.screenPaddingH,
    borderTopWidth: Layout.divider,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  count: { ...Type.bodyMd, fontWeight: FontWeight.bold, marginRight: Space[3], color: Colors.textPrimary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2], flexGrow: 1, flexShrink: 1 },
  button: { flexGrow: 1, minHeight: Layout.minTapTarget, paddingHorizontal: Space[2] },
});
