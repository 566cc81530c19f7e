import { sandbox } from '@/platform/sandbox';
import type { QrNotificationAction } from '@/platform/types';
import type { GuestOrderNotifier } from './types';

/*
 * A browser test finds the notifications among `__device.calls` and taps one with
 * `__device.set('qrAction', {action: 'print_now', orderId, printJobId, kotPayload, tableName})`. An action that is set
 * before the app loads is the tap that opened it.
 */
const TAP = 'qrAction';

let openingAction = sandbox.read<QrNotificationAction | null>(TAP, null);
let tapCount = 0;

export const notifier: GuestOrderNotifier = {
  async show(notification) {
    sandbox.record('notifications.show', notification);
  },
  onTap(listener) {
    sandbox.watch<QrNotificationAction | null>(TAP, (action) => {
      tapCount += 1;
      if (action) listener({ notificationId: `${Date.now()}-${tapCount}`, action });
    });
  },
  readTap: () => null,
  takeLastTap() {
    const action = openingAction;
    openingAction = null;
    return action && { notificationId: `${action.orderId}-${action.printJobId}`, action };
  },
};
