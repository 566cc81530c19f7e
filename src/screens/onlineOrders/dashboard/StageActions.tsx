/*
 * Turns the next actions of an order into buttons and sends the one that is pressed. A press
 * passes the steady-tap guard, then `useOneJob`, then for a rejection the question to the user,
 * and only then `useWrite`.
 */
import { useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { Button } from '@/components/Button';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useOneJob } from '@/components/useOneJob';
import { useWrite } from '@/components/useWrite';
import { isOnlyAdditionWaiting, type NextAction, nextActions } from '@/domain/onlineOrders/actions';
import { changeOnlineOrder } from '@/domain/onlineOrders/changes';
import { followCancellation, tellMoneyToReturn } from '@/domain/onlineOrders/moneyToReturn';
import type { PosOrder } from '@/domain/orders/types';
import { askToReject } from '@/screens/orders/steps/askToEnd';
import { Space } from '@/theme';
import { entityId } from '@/utils/ids';

/** The buttons for the order's next step, or for answering what its guest has asked. */
export function StageActions({ order }: { order: PosOrder }) {
  const { busy, write } = useWrite();
  const { run } = useOneJob();
  // Tells which button shows the spinner. It isn't cleared afterwards, because the spinner needs
  // `busy` as well.
  const [sent, setSent] = useState<NextAction['action']>();
  const actions = nextActions(order);
  // Reads for example "accept,reject false". The last word changes when only an addition waits,
  // since the same buttons then answer something else.
  const meaning = `${actions.map(({ action }) => action)} ${isOnlyAdditionWaiting(order)}`;
  const steady = useSteadyTaps(meaning, entityId(order));
  // Has to stay below the hooks, which React must meet in the same order at each render.
  if (actions.length === 0) return null;

  const change = async (action: NextAction['action']) => {
    // Asked before anything is marked as sent, so a "no" leaves the buttons as they were.
    if (action === 'reject' && !(await askToReject(order))) return;
    setSent(action);
    const outcome = await write({
      body: action,
      // The money is dealt with only once the change has returned; if that throws, this step is
      // skipped.
      send: async (_action, key) =>
        tellMoneyToReturn(order, await changeOnlineOrder(order, action, `online-${key}`)),
      title: 'Update failed',
      failed: 'Could not update this order.',
    });
    if (action === 'reject' && outcome === 'failed') void followCancellation(order);
  };
  return (
    <Animated.View style={[styles.buttons, steady.look]}>
      {actions.map(({ label, action, tone }) => (
        <Button
          key={action}
          label={label}
          variant={tone === 'danger' ? 'destructive' : 'primary'}
          loading={busy && action === sent}
          disabled={busy}
          onPress={steady(() => void run(action, () => change(action)))}
          style={styles.button}
        />
      ))}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  button: { flex: 1 },
});
