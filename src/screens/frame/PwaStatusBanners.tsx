import { useEffect, useEffectEvent, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { scheduleOnlineRecovery } from '@/domain/sync/connectivityRecovery';
import { usePendingSyncSummary } from '@/domain/sync/usePendingSyncSummary';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { listPendingMutations } from '@/server/offline/offlineMutationQueue';
import { useIsOnline } from '@/server/offline/useIsOnline';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';

/** Both wait a little, so that several calls at once start only one round of sending. */
function askForSync(dineInDelayMs: number) {
  scheduleOnlineRecovery();
  scheduleDineInBackgroundSync(dineInDelayMs);
}

/** Most gaps in the network are shorter. Each time the strip appears, it pushes down what somebody is about to tap. */
const TOLD_AFTER_MS = 3000;

/** Each tab has a strip of its own. Once one tab shows it, the others show theirs without the delay. */
let isTold = false;

function useLasts(isSo: boolean): boolean {
  const [lasts, setLasts] = useState(() => isSo && isTold);
  useEffect(() => {
    if (!isSo) {
      isTold = false;
      return;
    }
    const timer = setTimeout(() => {
      isTold = true;
      setLasts(true);
    }, TOLD_AFTER_MS);
    return () => {
      clearTimeout(timer);
      setLasts(false);
    };
  }, [isSo]);
  return isSo && lasts;
}

/** Says that the device is offline. When the network returns, it starts sending what waits on the device. */
export function PwaStatusBanners() {
  const { online, recoveryPhase, pendingOrderCount, failedOrderCount, hasPending } = usePendingSyncSummary();

  const hasNetwork = useIsOnline();
  const sendWhatWaits = useEffectEvent(async () => {
    const hasSales = pendingOrderCount + failedOrderCount > 0;
    if (hasSales || (await listPendingMutations().catch(() => [])).length > 0) askForSync(300);
  });
  // Depends on the network only: each round of sending changes the counts, and would start the next one.
  useEffect(() => {
    if (hasNetwork) void sendWhatWaits();
  }, [hasNetwork]);

  const isOffline = useLasts(!online || recoveryPhase === 'offline');
  if (!isOffline) return null;
  const ink = Colors.badge.warning.text;
  return (
    <View accessibilityLiveRegion="polite" style={styles.strip}>
      <Icon name="cloud-offline-outline" size={IconSize.sm} color={ink} />
      <Text style={[styles.text, { color: ink }]}>
        You’re offline — new orders queue locally until connection returns.
      </Text>
      {hasPending && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Retry sync now"
          hitSlop={8}
          onPress={() => askForSync(100)}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <Text style={[styles.buttonText, { color: ink }]}>Sync when online</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2.5],
    minHeight: 44,
    paddingVertical: Space[2],
    paddingHorizontal: Space[4],
    borderBottomWidth: StyleSheet.hairlineWidth,
    backgroundColor: Colors.warningBg,
    borderColor: Colors.border,
  },
  text: { ...Type.label, flex: 1 },
  button: {
    minHeight: 32,
    justifyContent: 'center',
    paddingHorizontal: Space[3],
    borderWidth: 1,
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.surface,
    borderColor: Colors.warning,
  },
  buttonText: { ...Type.caption, fontWeight: FontWeight.bold },
  pressed: { opacity: 0.7 },
});
