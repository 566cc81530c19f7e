/*
 * Shows four figures on receiving as tiles, each with a value and a hint. Until all pages of
 * orders are loaded the figures cover only part of them, so both value and hint take `isComplete`
 * into account.
 */
import { StatTiles } from '@/components/StatTiles';
import { exactNumber } from '@/domain/inventory/quantities';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import type { ReceivingStats } from '@/domain/procurement/receivingList';
import { soFar } from '@/screens/inventory/kit/soFar';
import { Colors } from '@/theme';

/**
 * Words for a figure of 0. With 0 pending and pages still to come the hint is "Reading…"; it turns
 * into "All clear" only once all are loaded.
 */
const clear = (text: string, isComplete: boolean) => (isComplete ? text : 'Reading…');

/**
 * `filterCounts` is left out because the filter bar shows those, not the tiles.
 */
interface Props extends Omit<ReceivingStats, 'filterCounts'> {
  /** Whether all orders are loaded. Before that, 0 doesn't mean that there are none. */
  isComplete: boolean;
}

/**
 * A figure above 0 gets its hint at once, even while loading, since finding one order is enough to
 * say that action is needed. The money and item figures also pass `soFar` their own formatted
 * text; the two plain counts don't.
 */
export const ReceivingAnalyticsRow = ({
  pending,
  receivedToday,
  incomingValue,
  awaitingItems,
  isComplete,
}: Props) => (
  <StatTiles
    tileWidth={132}
    stats={[
      {
        label: 'Pending',
        value: soFar(pending, isComplete),
        hint: pending > 0 ? 'Needs action' : clear('All clear', isComplete),
        icon: 'time-outline',
        color: Colors.badge.warning.text,
      },
      {
        label: 'Received today',
        value: soFar(receivedToday, isComplete),
        hint: receivedToday > 0 ? 'Updated today' : clear('No receipts yet', isComplete),
        icon: 'checkmark-done',
        color: Colors.badge.success.text,
      },
      {
        label: 'Incoming value',
        value: soFar(incomingValue, isComplete, formatCompactInr(incomingValue)),
        hint: incomingValue > 0 ? 'On open orders' : clear('No pending value', isComplete),
        icon: 'wallet-outline',
        color: Colors.primary,
      },
      {
        label: 'Awaiting check',
        value: soFar(awaitingItems, isComplete, exactNumber(awaitingItems)),
        hint: awaitingItems > 0 ? 'Verify on receipt' : clear('Nothing to verify', isComplete),
        icon: 'cube-outline',
        color: Colors.textMutedStrong,
      },
    ]}
  />
);
