/*
 * Draws the kitchen's printer settings and runs the way from a scan to a connection. `scan` checks
 * for the printer module and the permission, then puts what it finds into `devices`, and a tap on
 * one of those rows runs `connect` through `link`. The found devices live in this component's
 * state, while the connected printer and the auto print switch are read from the printer
 * preferences store. `isAllowed` talks to the user when the permission is missing.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Card } from '@/components/Card';
import { Icon } from '@/components/Icon';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { useOneJob } from '@/components/useOneJob';
import { isKitchenVoiceOn } from '@/domain/kitchen/newTickets';
import {
  connectKitchenPrinter,
  disconnectKitchenPrinter,
  hasPrinterModule,
  scanForPrinters,
  testKitchenPrinter,
} from '@/domain/kitchen/printerSetup';
import { setKitchenVoice } from '@/domain/kitchen/settings';
import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { useNotificationMuteStatus } from '@/domain/notifications/useNotificationMuteStatus';
import { getPermissionStatus } from '@/domain/printers/permission';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { PrinterDevice } from '@/domain/printers/types';
import { usePaperAddresses } from '@/domain/printers/usePaperAddresses';
import { usePrinterPermission } from '@/domain/printers/usePrinterPermission';
import { useLanguage } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { PaperWidthField } from '@/screens/printing/PaperWidthField';
import { Colors, IconSize, Layout, Space, Type } from '@/theme';
import { TabTitle } from './TabTitle';

/** The kitchen's printer, and what the device does by itself when an order comes. */
export function PrinterTab() {
  const access = usePrinterPermission();
  const prefs = usePrinterPrefsStore();
  // Serves the hint alone: with no kitchen printer but an address here, the hint says that tickets
  // come out of the bill printer.
  const { kitchen: ticketAddress } = usePaperAddresses();
  const preferences = useNotificationPreferencesStore();
  const { isMuted } = useNotificationMuteStatus();
  const { language } = useLanguage();
  // Empty until a scan has found something, and gone when the tab is unmounted.
  const [devices, setDevices] = useState<readonly PrinterDevice[]>([]);
  const search = useOneJob<'scan'>();
  const test = useOneJob<'test'>();
  /** By the printer's id. One at a time: of two connections, the slower one would win, whichever was tapped last. */
  const link = useOneJob<string>();

  const scan = async () => {
    // The module is asked about first, so without it the permission is not asked for. A `false`
    // from `isAllowed` ends the scan, and the next one takes another tap.
    if (!(await hasPrinterModule()) || !(await isAllowed(access))) return;
    const found = await scanForPrinters();
    // An empty list counts as found and clears the rows, but a missing result leaves the rows of
    // the scan before.
    if (found) setDevices(found);
  };
  const connect = async (device: PrinterDevice) => {
    // Rows come from a scan that has passed `isAllowed`, so `ensure` is asked here without the
    // dialog.
    if (await access.ensure()) await connectKitchenPrinter(device);
  };

  const { kitchenPrinter, kitchenAutoPrint, setKitchenAutoPrint } = prefs;
  // Muted notifications win over the voice setting: the switch shows off while `isMuted` is true,
  // whatever `isKitchenVoiceOn` says. `link.job` is compared with the row's id, so the spinner
  // turns in the row whose connection is running.
  return (
    <Page>
      <TabTitle title="Bluetooth Printer" />
      <RowGroup>
        <Row
          label="Connected Printer"
          value={kitchenPrinter?.name || 'No printer connected'}
          hint={[
            !kitchenPrinter && ticketAddress && 'Tickets come out of the bill printer',
            `Permission: ${access.status}${access.btEnabled ? '' : ' • Bluetooth off'}`,
          ]
            .filter(Boolean)
            .join('\n')}
        />
        <SwitchRow label="Auto Print" value={kitchenAutoPrint} onValueChange={setKitchenAutoPrint} />
        <SwitchRow
          label="Voice Notification"
          value={!isMuted && isKitchenVoiceOn(prefs, preferences)}
          onValueChange={(isOn) => setKitchenVoice(isOn, language)}
        />
      </RowGroup>
      <View style={styles.buttons}>
        <Button label="Scan Printers" {...search.buttonOf('scan', scan)} style={styles.button} />
        <Button
          label="Test Print"
          variant="secondary"
          {...test.buttonOf('test', testKitchenPrinter)}
          style={styles.button}
        />
      </View>
      <Card>
        <PaperWidthField />
      </Card>
      {kitchenPrinter && (
        <Button
          label="Disconnect"
          variant="destructive"
          fullWidth
          onPress={() => void disconnectKitchenPrinter()}
        />
      )}
      <RowGroup>
        {devices.map((device) => (
          <DeviceRow
            key={device.id}
            device={device}
            isConnecting={device.id === link.job}
            onPress={() => void link.run(device.id, () => connect(device))}
          />
        ))}
      </RowGroup>
    </Page>
  );
}

async function isAllowed({ ensure, grantAccess, openSettings }: ReturnType<typeof usePrinterPermission>) {
  if (await ensure()) return true;
  // Read after `ensure` has failed, because a blocked permission takes another way: the button
  // says 'Open settings' and leads there, while with any other status it says 'Allow' and
  // `grantAccess` runs.
  const isBlocked = (await getPermissionStatus()) === 'blocked';
  const isWanted = await userConfirms(
    'Printer permission required',
    'Allow nearby devices permission to connect the kitchen printer.',
    { cancel: 'Cancel', confirm: isBlocked ? 'Open settings' : 'Allow' },
  );
  if (isWanted) await (isBlocked ? openSettings() : grantAccess());
  // False also after a granted permission, because the outcome of `grantAccess` or of the visit to
  // the settings isn't looked at here.
  return false;
}

interface DeviceRowProps {
  device: PrinterDevice;
  isConnecting: boolean;
  onPress: () => void;
}

function DeviceRow({ device: { name, address }, isConnecting, onPress }: DeviceRowProps) {
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={styles.device}>
      <View style={styles.deviceTexts}>
        <Text style={[Type.bodyMd, { color: Colors.textPrimary }]}>{name}</Text>
        <Text style={[Type.label, { color: Colors.textSecondary }]}>{address}</Text>
      </View>
      {isConnecting ? (
        <ActivityIndicator size="small" color={Colors.primary} />
      ) : (
        <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textHint} />
      )}
    </Pressable>
  );
}

/**
 * `deviceTexts` takes the free width, which pushes the arrow or the spinner to the end of the row.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[3] },
  button: { flex: 1 },
  device: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[2.5],
  },
  deviceTexts: { flex: 1 },
});
