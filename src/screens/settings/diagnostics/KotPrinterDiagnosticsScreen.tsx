/*
 * Draws the chain from settings to printer as rows of badges, with buttons to copy, refresh, test
 * and reconnect. The values come from useDiagnostics as one `facts` object, which feeds the rows
 * and the copied report alike, so the two can't tell different stories. Pulling the page down and
 * pressing "Refresh status" run the same refresh. The sections filled by the server get their load
 * state as well, so that they can tell a missing answer from an empty one.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Page } from '@/components/Page';
import { RowGroup } from '@/components/RowGroup';
import { StatusRow } from '@/components/StatusRow';
import { useNow } from '@/components/useNow';
import { buildDiagnosticsReport, fmtAgo } from '@/domain/devices/diagnosticsReport';
import { clipboard } from '@/platform/clipboard';
import { dialogs } from '@/platform/dialogs';
import { describeError } from '@/server/http/errors';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { JobButton } from './JobButton';
import { reconnectKitchenPrinter, testKitchenPrinter } from './printerJobs';
import { PrintProblems, RestaurantDevices } from './ServerSections';
import { useDiagnostics } from './useDiagnostics';

/** One step on the way from an order to its printed ticket. The first red dot shows where the way is interrupted. */
const Link = ({
  label,
  isGood,
  good,
  bad,
}: {
  label: string;
  /**
   * Picks text and colour together, so a label for the bad case can't turn up in green.
   */
  isGood: boolean;
  good: string;
  bad: string;
}) => (
  <StatusRow
    label={label}
    badges={[isGood ? { label: good, variant: 'success' } : { label: bad, variant: 'danger' }]}
  />
);

/** Helps to find out why a kitchen ticket wasn't printed. */
export function KotPrinterDiagnosticsScreen() {
  // `problems` and `devices` carry the load state for the server sections. `isPrinterAwaited`
  // keeps the printer row on a neutral "Checking…" until there is an answer, as a red dot at that
  // moment would blame a printer that may be fine.
  const { facts, isOwner, hasKitchenPrinter, isPrinterAwaited, problems, devices, refresh } =
    useDiagnostics();
  // The ages of the last print and the last heartbeat are counted from this moment. It has to move
  // on by itself, or "ago" texts would stand still while no fact changes.
  const now = useNow(10_000);
  // Both switches must be on. With autoPrintKot on and qrAutoPrint off, "Auto print" reads Off and
  // the status below it asks to check the settings.
  const isAutomatic = facts.autoPrintKot && facts.qrAutoPrint;
  // Covers the automation section only. Printer, push, Bluetooth and network have rows of their
  // own, so "Healthy" can stand here while the kitchen printer's row is red.
  const isHealthy = facts.kotEnabled && isAutomatic && facts.pollingActive && facts.heartbeatActive;

  // Runs as the job of a JobButton. A failed copy is told in a dialog and not thrown on to the
  // button.
  const copy = async () => {
    try {
      // Uses the facts of the render in which the button was pressed. The report doesn't ask the
      // printer or the server again; that takes a refresh first.
      await clipboard.setText(buildDiagnosticsReport(facts));
    } catch (error) {
      // Leaves here, so that "Copied" can't follow a failed copy.
      return dialogs.alert('Copy failed', describeError(error));
    }
    await dialogs.alert(
      'Copied',
      'Diagnostics copied to clipboard. Paste in WhatsApp or email to Tavolex support, or send a screenshot of this screen.',
    );
  };

  // Name and address are shown only where a kitchen printer is chosen; otherwise the bad label is
  // "Not selected" instead of "Disconnected". Without the native service the count of outstanding
  // jobs is a dash, since a 0 would look like a real answer. The list of devices is mounted for
  // owners only, which fits the hook, where the devices are passed on as a fact for owners only.
  return (
    <Page onRefresh={refresh}>
      <Text style={styles.hint}>
        If a restaurant reports “KOT nahi nikla”, scan the dots below — a red dot pinpoints where the chain is
        broken.
      </Text>
      <View style={styles.buttons}>
        <JobButton label="Copy diagnostics" job={copy} />
        <JobButton label="Refresh status" variant="ghost" job={refresh} />
      </View>

      <RowGroup title="PRINTER STATUS">
        {isPrinterAwaited ? (
          <StatusRow label="Kitchen printer" badges={[{ label: 'Checking…' }]} />
        ) : (
          <Link
            label="Kitchen printer"
            isGood={facts.printerConnected}
            good="Connected"
            bad={hasKitchenPrinter ? 'Disconnected' : 'Not selected'}
          />
        )}
        {hasKitchenPrinter && <StatusRow label="Printer" value={facts.kitchenPrinterName || '—'} />}
        {hasKitchenPrinter && <StatusRow label="Address" value={facts.kitchenPrinterAddress || '—'} />}
        <StatusRow label="Last print" value={fmtAgo(facts.lastPrintedAt, now)} />
      </RowGroup>
      <View style={styles.buttons}>
        <JobButton label="Test print" variant="secondary" job={testKitchenPrinter} />
        <JobButton label="Reconnect" variant="ghost" job={reconnectKitchenPrinter} />
      </View>

      <RowGroup title="KOT AUTOMATION">
        <Link label="KOT printing" isGood={facts.kotEnabled} good="On" bad="Off" />
        <Link label="Auto print" isGood={isAutomatic} good="On" bad="Off" />
        <StatusRow label="Copies" value={String(facts.kotCopies)} />
        <Link label="Polling (30s)" isGood={facts.pollingActive} good="Active" bad="Stopped" />
        <Link label="Heartbeat (60s)" isGood={facts.heartbeatActive} good="Active" bad="Stopped" />
        <StatusRow
          label="Status"
          badges={[
            isHealthy
              ? { label: 'Healthy', variant: 'success' }
              : { label: 'Check settings', variant: 'warning' },
          ]}
        />
      </RowGroup>

      <RowGroup title="PRINT QUEUE">
        <StatusRow
          label="Outstanding jobs"
          value={facts.nativeReady ? String(facts.queueOutstanding) : '—'}
        />
        <StatusRow
          label="Currently printing"
          badges={[
            facts.queueBusy ? { label: 'Yes', variant: 'danger' } : { label: 'No', variant: 'neutral' },
          ]}
        />
        <StatusRow
          label="Queue"
          badges={[
            facts.queueOutstanding === 0
              ? { label: 'Healthy', variant: 'success' }
              : { label: 'Working', variant: 'info' },
          ]}
        />
      </RowGroup>

      <RowGroup title="DEVICE HEALTH">
        <Link label="Push (FCM)" isGood={facts.fcmLocal} good="Registered" bad="Not registered" />
        <StatusRow
          label="Last heartbeat"
          value={facts.lastHeartbeatAt === null ? 'not sent yet' : fmtAgo(facts.lastHeartbeatAt, now)}
        />
        <Link label="Internet" isGood={facts.internetOnline} good="Online" bad="Offline" />
        <Link label="Bluetooth" isGood={facts.btEnabled} good="Enabled" bad="Disabled" />
        <Link label="Print service" isGood={facts.nativeReady} good="Ready" bad="Not linked" />
        <StatusRow label="Device ID" value={facts.deviceId || '—'} />
      </RowGroup>

      <PrintProblems facts={facts} load={problems} />
      {isOwner && <RestaurantDevices load={devices} />}
      <Text style={styles.hint}>Auto-refreshes every 30s while open.</Text>
    </Page>
  );
}

const styles = StyleSheet.create({
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
});
