/*
 * Gathers the state of this device's printers and the actions on them into one object for the
 * screens. Saved printers come from the preferences store, the state of the connection from
 * useAskedPrinter, and permission and Bluetooth from usePrinterPermission. Each action runs in a
 * job slot, and the slots also supply the busy flags that are returned. Scan results live in local
 * state here, so they are gone when the component that uses the hook is unmounted.
 */
import { useState } from 'react';
import { useOneJob } from '@/components/useOneJob';
import { showToastDone } from '@/domain/notifications/toastStore';
import {
  connectBillingPrinter,
  disconnectBillingPrinter,
  forgetSavedPrinters,
  reconnectBillingPrinter,
  scanForPrinters,
} from '@/domain/printers/billingPrinter';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { type NetworkPrinterForm, saveNetworkPrinter } from '@/domain/printers/networkPrinter';
import { addressOfPrinter, usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { PrinterDevice } from '@/domain/printers/types';
import { useAskedPrinter } from '@/domain/printers/useAskedPrinter';
import { usePrinterPermission } from '@/domain/printers/usePrinterPermission';
import { useQueueStatus } from '@/domain/printers/useQueueStatus';
import { runThermalTest } from '@/domain/printing/testPrints';
import { dialogs } from '@/platform/dialogs';
import { once } from '@/platform/secondTap';

/**
 * The start value of the scan results, and what they return to after the saved printers are
 * forgotten. Updates must copy it, as the spreads in `scan` do, because this one object is used
 * again.
 */
const NOTHING_FOUND = { paired: [] as PrinterDevice[], nearby: [] as PrinterDevice[], error: '' };

/** One at a time: of two connections the slower one would win. */
type LinkJob = 'connect' | 'reconnect' | 'disconnect' | 'network';

/** Where the scan was started: its results show below that button, not further down the screen. */
type ScanPlace = 'top' | 'card';

/** This device's printers, and everything that can be done with them. */
export function usePrinterSetUp() {
  const access = usePrinterPermission();
  const billingPrinter = usePrinterPrefsStore((prefs) => prefs.billingPrinter);
  const kitchenPrinter = usePrinterPrefsStore((prefs) => prefs.kitchenPrinter);
  const { isReached, isAwaited } = useAskedPrinter(addressOfPrinter(billingPrinter));
  const queue = useQueueStatus();
  // Connecting, disconnecting, saving a network printer and forgetting share the `link` slot.
  // Scan, test print and permission question have their own slots, so their busy states do not mix
  // with that of the connection.
  const link = useOneJob<LinkJob>();
  const search = useOneJob<'scan'>();
  const test = useOneJob<'test'>();
  const permission = useOneJob<'ask'>();
  const [found, setFound] = useState(NOTHING_FOUND);
  const [scannedFrom, setScannedFrom] = useState<ScanPlace>('card');

  const isAllowed = access.status === 'granted';
  const isBlocked = access.status === 'blocked';
  // Being reached is not enough: without a saved billing printer this is false.
  const isConnected = Boolean(billingPrinter) && isReached;
  // Saving a network printer counts as connecting as well. Disconnecting is left out, or the
  // screen would show a connection being made while one is being ended.
  const isConnecting = isAwaited || (link.job !== null && link.job !== 'disconnect');

  const askForAccess = async () => {
    // When access is blocked the settings are opened at once, without asking for the permission
    // first.
    if (isBlocked) return access.openSettings();
    const status = await access.grantAccess();
    if (status === 'granted') {
      showToastDone({ title: 'Printer access granted', subtitle: 'You can scan and connect printers now.' });
    } else if (status === 'blocked') {
      await dialogs.alert(
        'Printer permission blocked',
        'Enable nearby device access in Settings to use printer features.',
        [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Open Settings', onPress: () => void access.openSettings() },
        ],
      );
    } else {
      await dialogs.alert(
        'Printer access denied',
        'Printing is unavailable until nearby device access is granted.',
      );
    }
  };
  const requestAccess = () => permission.run('ask', askForAccess);
  const scan = (from: ScanPlace) =>
    search.run('scan', async () => {
      setScannedFrom(from);
      // Only the error is cleared here. The devices of the last scan stay in the list until the
      // new result replaces them.
      setFound((last) => ({ ...last, error: '' }));
      const result = await scanForPrinters();
      setFound((last) => ({ ...last, ...result }));
      // The scan may have asked for the permission.
      await access.refresh();
    });
  // After the tap another button stands in the same place. A second tap on "Reconnect" must not press "Disconnect".
  const reconnect = once(() => link.run('reconnect', reconnectBillingPrinter));
  const openBluetoothSettings = once(PrinterBridge.openBluetoothSettings);

  /** The next step that is needed, for the one large button. */
  const nextStep = (): { label: string; take: () => unknown } => {
    // The order matters, as each step needs the one before it. With no permission and Bluetooth
    // off, the button first offers "Allow printer access", then "Turn on Bluetooth", and only
    // after that "Reconnect printer" or a scan.
    if (!isAllowed)
      return { label: isBlocked ? 'Open Settings' : 'Allow printer access', take: requestAccess };
    if (!access.btEnabled) return { label: 'Turn on Bluetooth', take: openBluetoothSettings };
    if (billingPrinter && !isConnected) return { label: 'Reconnect printer', take: reconnect };
    return {
      label: billingPrinter ? 'Change / scan printer' : 'Scan & connect printer',
      take: once(() => scan('top')),
    };
  };

  return {
    isNative: isNativeAvailable(),
    queue,
    billingPrinter,
    kitchenPrinter,
    isConnected,
    isConnecting,
    isAllowed,
    isBlocked,
    isBluetoothOn: access.btEnabled,
    requestAccess,
    nextStep: nextStep(),

    found,
    scannedFrom,
    isScanning: search.job !== null,
    scan,

    linkJob: link.job,
    connect: (device: PrinterDevice) => link.run('connect', () => connectBillingPrinter(device)),
    reconnect,
    disconnect: once(() => link.run('disconnect', disconnectBillingPrinter)),
    openBluetoothSettings,
    saveNetwork: (form: NetworkPrinterForm) => link.run('network', () => saveNetworkPrinter(form)),
    test: () => test.run('test', runThermalTest),
    // Runs under the name 'disconnect', so isConnecting does not turn true because of it. The scan
    // results are emptied only if forgetSavedPrinters reports success; otherwise the list stays as
    // it was.
    forget: () =>
      link.run('disconnect', async () => {
        if (await forgetSavedPrinters()) setFound(NOTHING_FOUND);
      }),
  };
}

/**
 * Taken from the hook itself, so a field added to or removed from its result changes this type
 * too.
 */
export type PrinterSetUp = ReturnType<typeof usePrinterSetUp>;
