import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { useWrite } from '@/components/useWrite';
import { isOnlyAdditionWaiting, type NextAction, nextActions } from '@/domain/onlineOrders/actions';
import { changeOnlineOrder } from '@/domain/onlineOrders/changes';
import { orderMessengerCustomerName, orderMessengerDisplayId } from '@/domain/orders/orderMessenger';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { Space } from '@/theme';

/** After a slow change the next stage's button comes under the finger of whoever taps once more. */
const SETTLED_MS = 500;

function askToReject(order: PosOrder): Promise<number> {
  const t = currentTexts();
  const isAddition = isOnlyAdditionWaiting(order);
  // A new order moves the cards: the finger may have met another one's button than it was meant for.
  const which = [orderMessengerDisplayId(order), orderMessengerCustomerName(order)]
    .filter(Boolean)
    .join(' · ');
  const what = isAddition ? t.onlineRejectAdditionBody : 'This order will be marked as cancelled.';
  return dialogs.choose(isAddition ? t.onlineRejectAdditionTitle : 'Reject order?', `${which}\n${what}`, [
    { text: 'Keep order', style: 'cancel' },
    { text: 'Reject', style: 'destructive' },
  ]);
}

/** The one step that an order has ahead of it, or the answer that its guest waits for. */
export function StageActions({ order }: { order: PosOrder }) {
  const { busy, write } = useWrite();
  const [sent, setSent] = useState<NextAction['action']>();
  const isTaken = useRef(false);
  const actions = nextActions(order);
  if (actions.length === 0) return null;

  const run = async (action: NextAction['action']) => {
    if (isTaken.current || isSecondTap()) return;
    isTaken.current = true;
    if (action !== 'reject' || (await askToReject(order)) === 1) {
      setSent(action);
      await write({
        body: action,
        send: (_action, key) => changeOnlineOrder(order, action, `online-${key}`),
        title: 'Update failed',
        failed: 'Could not update this order.',
      });
    }
    setTimeout(() => {
      isTaken.current = false;
    }, SETTLED_MS);
  };
  return (
    <View style={styles.buttons}>
      {actions.map(({ label, action, tone }) => (
        <Button
          key={action}
          label={label}
          variant={tone === 'danger' ? 'destructive' : 'primary'}
          loading={busy && action === sent}
          disabled={busy}
          onPress={() => void run(action)}
          style={styles.button}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  button: { flex: 1 },
});
