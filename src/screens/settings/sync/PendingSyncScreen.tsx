/*
 * Shows what this device still owes the server, read from `owed`, which keeps a waiting and a
 * refused list for each outbox. Waiting rows become plain cards in two sections, while refused
 * rows go to a last section where each card can be dismissed. The sync button first runs the
 * outboxes' own retries and then the online recovery. Entries of colleagues appear only as a
 * number, without rows.
 */
import type { ReactNode } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import type { IconName } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { Page } from '@/components/Page';
import { SectionTitle } from '@/components/SectionTitle';
import { SteadyList, useSteadyTaps } from '@/components/SteadyTaps';
import { useOneJob } from '@/components/useOneJob';
import { runOnlineRecovery } from '@/domain/sync/connectivityRecovery';
import { countForColleagues, OUTBOXES, type Row } from '@/domain/sync/outboxes';
import { usePendingSyncSummary } from '@/domain/sync/usePendingSyncSummary';
import { timeWords, useTranslation } from '@/i18n';
import { formatMsg } from '@/i18n/formatMsg';
import { useIsOnline } from '@/server/offline/useIsOnline';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { formatAbsolute } from '@/utils/timeFormatter';

/**
 * Partial, because an outbox may have no icon: its cards then get `undefined` as their icon.
 */
const ICONS: Partial<Record<keyof typeof OUTBOXES, IconName>> = {
  sales: 'receipt-outline',
  tables: 'receipt-outline',
  deliveries: 'cube-outline',
  changes: 'swap-vertical-outline',
};

/**
 * `Object.keys` is typed as plain strings, so the cast gives back the union of outbox names that
 * `rowsOf` and `syncNow` index with.
 */
const names = Object.keys(OUTBOXES) as (keyof typeof OUTBOXES)[];

/** What waits on this device to be sent, and what the server has refused. */
export function PendingSyncScreen() {
  const { t, language } = useTranslation();
  const { online, isSyncing, recoveryPhase, owed, totalCount, hasPending } = usePendingSyncSummary();
  // Decides only whether the sync button can be pressed. The icon and title of the top card follow
  // `online` from the summary instead.
  const hasNetwork = useIsOnline();
  // Starts at 0 until the queue has been read. With nothing pending here but a count of 3, the
  // card has no meta line and its body shows the 3; the "caught up" text and the empty card both
  // need this to be 0.
  const colleaguesCount = useQueueValue(countForColleagues, 0);
  const { job, run } = useOneJob<'sync'>();

  // A row without a note shows the time alone, because empty parts are dropped before joining and
  // leave no stray separator.
  const metaOf = ({ atMs, note }: Row) =>
    [formatAbsolute(atMs, { includeTime: true, strings: timeWords[language] }), note]
      .filter(Boolean)
      .join(' · ');
  // Rows follow the order in which the boxes are named, not their time: two sales and one table
  // entry give sales, sales, table. Each row also gets its `box`, since the icon and the dismissal
  // must find the outbox again once the lists are merged.
  const rowsOf = (kind: 'waiting' | 'refused', ...boxes: typeof names) =>
    boxes.flatMap((box) => owed[box][kind].map((row) => ({ ...row, box })));
  // Boxes are named by hand here and in `sections`, so a new outbox stays invisible until it is
  // added in both places.
  const refused = rowsOf('refused', 'sales', 'deliveries', 'changes', 'tables');
  const sections = [
    { title: t.pendingSyncOrdersSection, rows: rowsOf('waiting', 'sales', 'tables') },
    { title: t.pendingSyncApiSection, rows: rowsOf('waiting', 'deliveries', 'changes') },
  ];
  // Recovery counts as running only while something is pending, so a recovery with nothing to send
  // doesn't replace the "caught up" text. This drives the meta line alone; the button's spinner
  // follows `job`.
  const isRunning = isSyncing || job !== null || (hasPending && recoveryPhase === 'syncing');
  const syncNow = async () => {
    // `allSettled` lets one outbox's rejected retry pass without stopping the others or the
    // recovery below. An outbox without `retry` yields `undefined`, which counts as settled at
    // once.
    await Promise.allSettled(names.map((box) => OUTBOXES[box].retry?.()));
    await runOnlineRecovery();
  };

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
              : colleaguesCount > 0
                ? undefined
                : t.pendingSyncAllCaughtUp
        }
        footer={
          hasPending && (
            <Button
              label={t.pendingSyncNow}
              disabled={!hasNetwork}
              loading={job !== null}
              onPress={() => run('sync', syncNow)}
            />
          )
        }
      >
        {colleaguesCount > 0 && (
          <Text style={styles.colleagues}>
            {formatMsg(t.pendingSyncColleagues, { count: colleaguesCount })}
          </Text>
        )}
      </ListCard>
      {!hasPending && colleaguesCount === 0 && (
        <ListCard
          icon="checkmark-circle-outline"
          iconColor={Colors.success}
          title={t.pendingSyncEmptyTitle}
          meta={t.pendingSyncEmptySub}
        />
      )}

      {sections.map(({ title, rows }) => (
        <Section key={title} title={title} count={rows.length}>
          {rows.map((row) => (
            <ListCard
              key={row.id}
              icon={ICONS[row.box]}
              iconColor={Colors.warning}
              title={row.title}
              meta={metaOf(row)}
            />
          ))}
        </Section>
      ))}
      {/* When an entry goes, the ones below it move up, perhaps under a finger. */}
      <SteadyList columns={[[...sections.flatMap(({ rows }) => rows), ...refused].map(({ id }) => id)]}>
        <Section title={t.pendingSyncFailedSection} count={refused.length}>
          {refused.map((row) => (
            <Failed
              key={row.id}
              id={row.id}
              title={row.title}
              meta={metaOf(row)}
              reason={row.reason || t.pendingSyncFailedGeneric}
              onDismiss={() => OUTBOXES[row.box].dismiss(row.id)}
            />
          ))}
        </Section>
      </SteadyList>
    </Page>
  );
}

/**
 * The caller passes the count because the children can't be counted reliably from here. Zero
 * renders nothing, so no heading stands without rows; a title "Orders" with 3 rows reads "ORDERS
 * (3)".
 */
function Section({ title, count, children }: { title: string; count: number; children: ReactNode }) {
  if (count === 0) return null;
  return (
    <View style={styles.section}>
      <SectionTitle>{`${title.toUpperCase()} (${count})`}</SectionTitle>
      {children}
    </View>
  );
}

interface FailedProps {
  /**
   * Must be the same id that the screen lists in the `columns` of `SteadyList`. That list also
   * holds the waiting rows, because a waiting entry that goes moves the refused cards below it.
   */
  id: string;
  title: string;
  meta: string;
  reason: string;
  /**
   * The promise goes to `run`, so that the button can show its spinner while the dismissal is
   * under way.
   */
  onDismiss: () => Promise<void>;
}

/**
 * A component of its own so that each card has its own job and its own steady taps: dismissing one
 * entry doesn't put a spinner on the others, and hooks couldn't be called inside the screen's
 * `map`.
 */
function Failed({ id, title, meta, reason, onDismiss }: FailedProps) {
  const { t } = useTranslation();
  const { job, run } = useOneJob<'dismiss'>();
  // Used in two ways: called, it wraps the press handler; its `look` styles the view around the
  // button, which therefore has to be an `Animated.View`.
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
  colleagues: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  reason: { ...Type.body, color: Colors.badge.error.text },
});
