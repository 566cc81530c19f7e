/*
 * Chooses what the user sees for a period, in a fixed order: a problem with the period itself,
 * then the report, then a failed load, then the loading state. Data comes before the failure, so a
 * report that is already there stays readable when a reload fails, with a line and a retry button
 * above it.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { LoadingState } from '@/components/LoadingState';
import { RetryState } from '@/components/RetryState';
import { useOneJob } from '@/components/useOneJob';
import { useTranslation } from '@/i18n';
import { Colors, Space, Type } from '@/theme';
import type { HourlyView } from './HourlySection';
import { Report } from './Report';
import type { ReportsState } from './useReportsScreenStateNative';

interface Props extends ReportsState {
  hourlyView: HourlyView;
  onHourlyView: (view: HourlyView) => void;
}

/** The report of the chosen period, or a message why there is none. */
export function PeriodReport(props: Props) {
  const { t } = useTranslation();
  const { dash, summary, dashError, asked, refetch } = props;
  // Keeps the answer from the first render. Data that was there from the start shows its revenue
  // at once, and data that arrives later lets it count up from 0.
  const [wasKnown] = useState(Boolean(dash));
  const { job, run } = useOneJob<'retry'>();
  const retry = () => void run('retry', refetch);
  if (asked.problem) return <Text style={styles.hint}>{t[asked.problem]}</Text>;
  if (dash && summary) {
    return (
      <>
        {dashError && (
          <View style={styles.failed}>
            <Text style={styles.failure}>{t.reportLoadFailed}</Text>
            <Button
              size="sm"
              variant="secondary"
              label={t.tableRetry}
              loading={job !== null}
              onPress={retry}
            />
          </View>
        )}
        <Report {...props} dash={dash} summary={summary} countFrom={wasKnown ? summary.totalRevenue : 0} />
      </>
    );
  }
  // Reached without a complete report to show, so the failure takes the whole place.
  if (dashError) return <RetryState title={t.reportLoadFailed} onRetry={retry} />;
  return (
    <LoadingState embedded scene="loading-analytics" title={t.reportPreparing} subtitle={t.reportLoading} />
  );
}

const styles = StyleSheet.create({
  hint: { ...Type.body, paddingVertical: Space[6], textAlign: 'center', color: Colors.textSecondary },
  failed: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  failure: { ...Type.body, flex: 1, color: Colors.badge.error.text },
});
