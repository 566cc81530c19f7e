/*
 * Settles what an earlier delivery means for receiving an order now, and shows it. closedBecause
 * yields a reason or null; a reason is meant for Closed, which stands in place of the form, while
 * a refused delivery leaves the form open with Refused above it. Taking back and dismissing both
 * go through the run function that is passed in, so they share one job with the workspace.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import type { useOneJob } from '@/components/useOneJob';
import {
  canTakeBack,
  type Delivery,
  dismissDelivery,
  takeBackDelivery,
} from '@/domain/procurement/deliveries';
import { purchaseOrderShortId } from '@/domain/procurement/orderLabels';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { formatMsg, type TranslationTable, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { BorderRadius, Colors, Space, Type } from '@/theme';

/* What an earlier delivery of the order means for the one that is being received. */

/** The workspace's own: nothing is saved while a delivery is given up or taken back. */
type Run = ReturnType<typeof useOneJob<string>>['run'];

/** Why nothing can be received now; null if it can. */
export function closedBecause(
  { status }: PurchaseOrder,
  delivery: Delivery | undefined,
  t: TranslationTable,
): string | null {
  // Asked first, since such a delivery gets its own message and, in Closed, a button to take it
  // back. The test there is the same, so message and button appear together. Three faults put 3
  // into the text; a missing number counts as 0.
  if (delivery && canTakeBack(delivery)) {
    return formatMsg(t.poDeliveryFaults, { count: delivery.faults ?? 0 });
  }
  // Any remaining delivery decides here, before the order's status is looked at. If nothing was
  // refused it is still waiting, and receiving again would enter the same goods twice; if it was
  // refused, null opens the form for another try.
  if (delivery) return delivery.refused === null ? t.poDeliveryWaits : null;
  // From here on there is no earlier delivery, so the status alone decides: cancelled and received
  // are closed, every other status is open.
  if (status === 'cancelled') return t.poOrderCancelled;
  return status === 'received' ? t.poAlreadyReceived : null;
}

interface ClosedProps {
  reason: string;
  delivery: Delivery | undefined;
  run: Run;
  /**
   * Runs after a delivery has been taken back, so that the order on the screen is up to date
   * again.
   */
  refetch: () => Promise<unknown>;
}

/** In place of the form. */
export function Closed({ reason, delivery, run, refetch }: ClosedProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Refetches only after success. The error handler is the second argument of the same then, so it
  // reports a failed take back and not a failed refetch.
  const takeBack = (taken: Delivery) =>
    run('take back', () =>
      takeBackDelivery(taken).then(refetch, (error) =>
        dialogs.alert(t.menuAlertTitle, sanitizeUserFacingError(error, t.poReceiveFailed)),
      ),
    );
  return (
    <View style={styles.closed}>
      <Text style={styles.reason}>{reason}</Text>
      {delivery && canTakeBack(delivery) && (
        <Button label={t.poDeliveryTakeBack} onPress={() => void takeBack(delivery)} />
      )}
      <Button label={t.cancel} variant="ghost" onPress={() => navigation.goBack()} />
    </View>
  );
}

/** Above the form, which shows again what the server has refused. Often a colleague has saved these very goods. */
export function Refused({ delivery: { id, orderId, refused }, run }: { delivery: Delivery; run: Run }) {
  const { t } = useTranslation();
  // Asks first, showing the refusal once more, and removes the delivery only on a yes. A failure
  // while removing is swallowed, so the job still ends normally.
  const dismiss = async () => {
    const title = formatMsg(t.poDeliveryTitle, { number: purchaseOrderShortId(orderId) });
    const answers = { cancel: t.cancel, destructive: t.pendingSyncDismiss };
    if (await userConfirms(title, refused ?? '', answers)) await dismissDelivery(id).catch(() => undefined);
  };
  return (
    <View style={styles.refused}>
      <Text accessibilityLiveRegion="polite" style={styles.refusal}>
        {refused}
      </Text>
      <Button
        label={t.pendingSyncDismiss}
        variant="ghost"
        size="sm"
        onPress={() => void run('dismiss', dismiss)}
      />
    </View>
  );
}

/**
 * The refusal starts from a width of 200 and takes the room that is left; where the button no
 * longer fits beside it, the button wraps below, to the right.
 */
const styles = StyleSheet.create({
  closed: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: Space[4], padding: Space[6] },
  reason: { ...Type.bodyLg, textAlign: 'center', color: Colors.textPrimary },
  refused: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: Space[2],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.errorBg,
  },
  refusal: { ...Type.body, flexGrow: 1, flexBasis: 200, flexShrink: 1, color: Colors.badge.error.text },
});
