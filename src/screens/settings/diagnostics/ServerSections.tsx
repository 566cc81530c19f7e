/*
 * Draws the two sections whose content comes from the server: print jobs that are stuck, and the
 * restaurant's devices. Both go through the same three steps: no data yet, data but an empty list,
 * and a list with one row for each entry. The first step is handed to NotTold, which shows either
 * a loading row or a retry. Data is undefined while nothing has been told, and that must stay
 * different from an empty array.
 */
import type { ComponentProps } from 'react';
import type { Load } from '@/components/Load';
import { RetryState } from '@/components/RetryState';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { StatusRow } from '@/components/StatusRow';
import { type DiagnosticsReportInput, fmtAgoSeconds, fmtWaiting } from '@/domain/devices/diagnosticsReport';
import type { RestaurantDeviceStatus, StuckPrintJob } from '@/domain/devices/printProblems';
import { useTranslation } from '@/i18n';

/** Shown while the server's answer is missing. An empty list would read as "no problems". */
function NotTold({ load, loading }: { load: Pick<Load<unknown>, 'isError' | 'refetch'>; loading: string }) {
  const { t } = useTranslation();
  // No data and no error means that the answer is still on its way. Only an error offers the
  // retry.
  if (!load.isError) return <Row label={loading} />;
  return <RetryState title={t.loadFailed} onRetry={() => void load.refetch()} />;
}

interface ProblemsProps {
  facts: DiagnosticsReportInput;
  /**
   * Carries no data. The jobs and counts come through `facts`, the same values that the report
   * prints.
   */
  load: Pick<Load<unknown>, 'isError' | 'refetch'>;
}

export function PrintProblems({ facts: { stuck, pendingCount, failedCount }, load }: ProblemsProps) {
  // The three values come from two requests, so one can be there without the other. An empty
  // `stuck` with unknown counts still counts as not told. Once all are there, no stuck jobs with 2
  // pending and 1 failed gives "No stuck jobs · 2 pending · 1 failed".
  const isTold = stuck !== undefined && pendingCount !== undefined && failedCount !== undefined;
  return (
    <RowGroup title="PRINT PROBLEMS">
      {!isTold ? (
        <NotTold load={load} loading="Loading print jobs…" />
      ) : stuck.length === 0 ? (
        <Row
          icon="checkmark-circle-outline"
          label={
            pendingCount + failedCount > 0
              ? `No stuck jobs · ${pendingCount} pending · ${failedCount} failed`
              : 'No stuck jobs'
          }
        />
      ) : (
        stuck.map((job) => <StuckJob key={job.id} job={job} />)
      )}
    </RowGroup>
  );
}

/**
 * An empty table name becomes "Table", and an empty order number adds nothing. Table T4 with order
 * 1043 reads "T4 · #1043".
 */
const StuckJob = ({ job }: { job: StuckPrintJob }) => (
  <StatusRow
    label={`${job.tableName || 'Table'}${job.orderNumber && ` · #${job.orderNumber}`}`}
    hint={`Waiting ${fmtWaiting(job.waitingSeconds)} · ${job.status}`}
    badges={[{ label: job.kotType || 'KOT', variant: 'danger' }]}
  />
);

/**
 * Looks at the data before the error, so a list that is already there stays on screen even when
 * `isError` is set.
 */
export function RestaurantDevices({ load }: { load: Load<readonly RestaurantDeviceStatus[]> }) {
  return (
    <RowGroup title="RESTAURANT DEVICES">
      {load.data === undefined ? (
        <NotTold load={load} loading="Loading devices…" />
      ) : load.data.length === 0 ? (
        <Row label="No devices have reported in yet. Open the app on the kitchen device to register it." />
      ) : (
        load.data.map((device) => <Device key={device.deviceId} device={device} />)
      )}
    </RowGroup>
  );
}

/**
 * Shows the last six characters of the device ID, enough to tell devices apart in a short label.
 * The auto-print badge is left out when off, while the other three have a text for both states.
 */
function Device({ device }: { device: RestaurantDeviceStatus }) {
  const badges: ComponentProps<typeof StatusRow>['badges'] = [
    device.online ? { label: 'Online', variant: 'success' } : { label: 'Offline', variant: 'danger' },
    device.printerConnected
      ? { label: 'Printer ✓', variant: 'success' }
      : { label: 'No printer', variant: 'warning' },
    device.fcmRegistered ? { label: 'FCM ✓', variant: 'success' } : { label: 'No FCM', variant: 'warning' },
    ...(device.kotAutoPrintEnabled ? [{ label: 'Auto-print', variant: 'info' } as const] : []),
  ];
  return (
    <StatusRow
      label={`${device.platform} · ${device.deviceId.slice(-6)}`}
      hint={fmtAgoSeconds(device.secondsSinceLastSeen)}
      badges={badges}
    />
  );
}
