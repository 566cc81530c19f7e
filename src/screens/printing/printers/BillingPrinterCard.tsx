/*
 * Shows the stored printer for bills with its connection state and offers the one link action that
 * suits that state. State and actions come from the shared `setUp` object, so this card follows
 * scans and connections started by other cards. A switch for warning popups and a scan button
 * complete it. The scan's results appear here when the scan was started from this card.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { addressOfPrinter } from '@/domain/printers/printerPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { StatePill } from '@/screens/printing/StatePill';
import { Colors, FontWeight, IconSize, PosIcons, Space, Type } from '@/theme';
import { FoundPrinters } from './FoundPrinters';
import type { PrinterSetUp } from './usePrinterSetUp';

/** The printer for bills, and the search for another one. */
export function BillingPrinterCard({ setUp }: { setUp: PrinterSetUp }) {
  // `billingPrinter` is the stored choice and `isConnected` the live link. They are separate: a
  // printer can be stored without being connected, and that is the case in which Reconnect is
  // offered.
  const { billingPrinter, isConnected, isConnecting, isScanning, linkJob, queue } = setUp;
  // The warning switch belongs to the settings store, not to `setUp`, so flipping it touches
  // neither the printer nor its connection.
  const { printerWarnings, setPrinterWarnings } = usePosSettingsStore();
  // The three footer conditions exclude one another. No stored printer gives Bluetooth settings, a
  // stored one without a link gives Reconnect, and a connected one gives Disconnect. Keep it so
  // when adding a state, or two actions will show at once. The scan passes 'card' as its origin,
  // and the same word decides whether the results are listed here; the easy connect card uses
  // 'top', so one scan doesn't fill both lists.
  return (
    <View style={styles.section}>
      <ListCard
        title="Billing printer"
        icon={PosIcons.print}
        meta={billingPrinter?.name ?? 'No printer paired'}
        badge={<ConnectionPill isConnecting={isConnecting} isConnected={isConnected} />}
        footer={
          <View style={styles.buttons}>
            {!billingPrinter && (
              <Button
                fullWidth
                variant="ghost"
                label="Bluetooth settings"
                leftIcon={<Icon name="bluetooth-outline" size={IconSize.sm} color={Colors.textPrimary} />}
                onPress={setUp.openBluetoothSettings}
              />
            )}
            {billingPrinter && !isConnected && (
              <Button
                fullWidth
                variant="secondary"
                label="Reconnect"
                loading={isConnecting}
                onPress={setUp.reconnect}
              />
            )}
            {billingPrinter && isConnected && (
              <Button
                fullWidth
                variant="ghost"
                label="Disconnect"
                loading={linkJob === 'disconnect'}
                disabled={isConnecting}
                onPress={setUp.disconnect}
              />
            )}
          </View>
        }
      >
        {billingPrinter ? (
          <Text style={styles.address}>{addressOfPrinter(billingPrinter)}</Text>
        ) : (
          <Text style={styles.hint}>
            No printer selected yet. Pair your printer in the phone’s Bluetooth settings first, then scan
            here.
          </Text>
        )}
        {queue.busy && <Text style={styles.hint}>● Printer queue active…</Text>}
      </ListCard>
      <RowGroup>
        <SwitchRow
          label="Show printer warning popups"
          hint="Turn off to keep billing and kitchen send moving when a printer is unavailable"
          value={printerWarnings}
          onValueChange={setPrinterWarnings}
        />
      </RowGroup>
      {setUp.scannedFrom === 'card' && <FoundPrinters setUp={setUp} />}
      <Button
        fullWidth
        variant="secondary"
        label={isScanning ? 'Scanning…' : 'Scan for printers'}
        loading={isScanning}
        leftIcon={<Icon name={PosIcons.search} size={IconSize.sm} color={Colors.primary} />}
        onPress={() => void setUp.scan('card')}
        style={styles.scan}
      />
    </View>
  );
}

/**
 * Reduces the two flags to one label for the card's corner.
 */
function ConnectionPill({ isConnecting, isConnected }: { isConnecting: boolean; isConnected: boolean }) {
  // Tested first, so a running attempt shows as connecting whatever `isConnected` says at that
  // moment.
  if (isConnecting) return <StatePill label="Connecting…" tone="warning" />;
  // Also covers the case of no stored printer: without a link, the pill reads Not connected and
  // the card's meta text tells that none is paired.
  return isConnected ? (
    <StatePill label="Connected" tone="success" />
  ) : (
    <StatePill label="Not connected" tone="error" />
  );
}

const styles = StyleSheet.create({
  section: { gap: Space[3] },
  buttons: { flex: 1, gap: Space[2] },
  address: { ...Type.label, fontFamily: 'monospace', color: Colors.textSecondary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  scan: { borderStyle: 'dashed' },
});
