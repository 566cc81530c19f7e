import type { ReactNode } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import type { IconName } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { Page } from '@/components/Page';
import { SectionTitle } from '@/components/SectionTitle';
import { SteadyList, useSteadyTaps } from '@/components/SteadyTaps';
import { useOneJob } from '@/components/useOneJob';
import { useOfflineStore, useOwnOfflineOrders } from '@/domain/checkout/offlineStore';
import { useOwnDeliveries } from '@/domain/procurement/useDeliveries';
import { runOnlineRecovery } from '@/domain/sync/connectivityRecovery';
import { dismissRefusedChange, retryRefusedChanges, useRefusedChanges } from '@/domain/sync/refusals';
import { usePendingSyncSummary } from '@/domain/sync/usePendingSyncSummary';
import { timeWords, useTranslation } from '@/i18n';
import { formatMsg } from '@/i18n/formatMsg';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { listPendingMutations } from '@/server/offline/offlineMutationQueue';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { Colors, Space, Type } from '@/theme';
import { formatAbsolute } from '@/utils/timeFormatter';
import { deliveryTitle, mutationTitle, orderTitle, refusalTitle } from './rowTexts';

const NONE: readonly OfflineMutation[] = [];

/** What this device still owes the server, and what the server doesn't want. */
export function PendingSyncScreen() {
  const { t, language } = useTranslation();
  const { online, isSyncing, recoveryPhase, totalCount, hasPending } = usePendingSyncSummary();
  const orders = useOwnOfflineOrders();
  const dismissFailed = useOfflineStore((store) => store.dismissFailed);
  const requests = useQueueValue(listPendingMutations, NONE);
  const refused = useRefusedChanges();
  const deliveries = useOwnDeliveries().filter((delivery) => delivery.refused === null);
  const { job, run } = useOneJob<'sync'>();

  const timeOf = (ms: number) => formatAbsolute(ms, { includeTime: true, strings: timeWords[language] });
  const waiting = orders.filter(({ status }) => status === 'pending');
  const failed = orders.filter(({ status }) => status === 'failed');
  const isRunning = isSyncing || job !== null || (hasPending && recoveryPhase === 'syncing');
  const syncNow = async () => {
    await retryRefusedChanges().catch(() => undefined);
    await runOnlineRecovery();
  };

  // What goes away lets others come up under the finger.
  const ids = [...waiting, ...deliveries, ...requests, ...failed, ...refused].map(({ id }) => id);

  return (
    <Page>
      <ListCard
        icon={online ? 'cloud-done-outline' : 'cloud-offline-outline'}
        iconColor={online ? Colors.success : Colors.warning}
        title={online ? t.pendingSyncOnline : t.pendingSyncOffline}
        meta={
          isRunning
            ? t.pendingSyncSyncing
            : hasPending
              ? formatMsg(t.pendingSyncCount, { count: totalCount })
              : t.pendingSyncAllCaughtUp
        }
        footer={
          hasPending && (
            <Button
              label={t.pendingSyncNow}
              disabled={!online}
              loading={job !== null}
              onPress={() => run('sync', syncNow)}
            />
          )
        }
      />
      {!hasPending && (
        <ListCard
          icon="checkmark-circle-outline"
          iconColor={Colors.success}
          title={t.pendingSyncEmptyTitle}
          meta={t.pendingSyncEmptySub}
        />
      )}

      <Section title={t.pendingSyncOrdersSection} count={waiting.length}>
        {waiting.map((entry) => (
          <Waiting
            key={entry.id}
            icon="receipt-outline"
            title={orderTitle(entry)}
            meta={`${timeOf(entry.timestamp)}${entry.retries > 0 ? ` · retry ${entry.retries}` : ''}`}
          />
        ))}
      </Section>
      <Section title={t.pendingSyncApiSection} count={requests.length + deliveries.length}>
        {deliveries.map((delivery) => (
          <Waiting
            key={delivery.id}
            icon="cube-outline"
            title={deliveryTitle(delivery, t)}
            meta={timeOf(delivery.savedAt)}
          />
        ))}
        {requests.map((request) => (
          <Waiting
            key={request.id}
            icon="swap-vertical-outline"
            title={mutationTitle(request)}
            meta={timeOf(request.enqueuedAt)}
          />
        ))}
      </Section>
      <SteadyList columns={[ids]}>
        <Section title={t.pendingSyncFailedSection} count={failed.length + refused.length}>
          {failed.map((entry) => (
            <Failed
              key={entry.id}
              id={entry.id}
              title={orderTitle(entry)}
              meta={timeOf(entry.timestamp)}
              reason={entry.lastError || t.pendingSyncFailedGeneric}
              onDismiss={() => dismissFailed(entry.id)}
            />
          ))}
          {refused.map((change) => (
            <Failed
              key={change.id}
              id={change.id}
              title={refusalTitle(change, t)}
              meta={[timeOf(change.atMs), change.kind === 'request' && change.write.userName]
                .filter(Boolean)
                .join(' · ')}
              reason={change.reason || t.pendingSyncFailedGeneric}
              onDismiss={() => dismissRefusedChange(change)}
            />
          ))}
        </Section>
      </SteadyList>
    </Page>
  );
}

function Section({ title, count, children }: { title: string; count: number; children: ReactNode }) {
  if (count === 0) return null;
  return (
    <View style={styles.section}>
      <SectionTitle>{`${title.toUpperCase()} (${count})`}</SectionTitle>
      {children}
    </View>
  );
}

const Waiting = (record: { icon: IconName; title: string; meta: string }) => (
  <ListCard {...record} iconColor={Colors.warning} />
);

interface FailedProps {
  id: string;
  title: string;
  meta: string;
  reason: string;
  onDismiss: () => Promise<void>;
}

function Failed({ id, title, meta, reason, onDismiss }: FailedProps) {
  const { t } = useTranslation();
  const { job, run } = useOneJob<'dismiss'>();
  const steady = useSteadyTaps('dismiss', id);
  return (
    <ListCard
      icon="alert-circle-outline"
      iconColor={Colors.error}
      title={title}
      meta={meta}
      footer={
        <Animated.View style={steady.look}>
          <Button
            label={t.pendingSyncDismiss}
            variant="destructive"
            size="sm"
            loading={job !== null}
            onPress={steady(() => run('dismiss', onDismiss))}
          />
        </Animated.View>
      }
    >
      <Text style={styles.reason}>{reason}</Text>
    </ListCard>
  );
}

const styles = StyleSheet.create({
  section: { gap: Space[2] },
  reason: { ...Type.body, color: Colors.badge.error.text },
});
