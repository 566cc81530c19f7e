/*
 * Gathers settings, printer, queue, device and server state into the one `facts` object used by
 * the diagnostics screen and its report. The stores and hooks keep feeding it while the screen is
 * open, and `refresh` asks for news on demand. Server values stay undefined until they have been
 * told, so that nobody takes a missing answer for zero problems.
 */
import type { DiagnosticsReportInput } from '@/domain/devices/diagnosticsReport';
import { sendDeviceHeartbeat } from '@/domain/devices/heartbeat';
import { useRestaurantDevices, useStuckPrintJobs, useUnprintedCounts } from '@/domain/devices/printProblems';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { askPrinter } from '@/domain/printers/connection';
import { addressOfPrinter, usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { useAskedPrinter } from '@/domain/printers/useAskedPrinter';
import { usePrinterPermission } from '@/domain/printers/usePrinterPermission';
import { useQueueStatus } from '@/domain/printers/useQueueStatus';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { usePendingSyncSummary } from '@/domain/sync/usePendingSyncSummary';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { isRestaurantOwner } from '@/server/session/roles';
import { readText } from '@/utils/serverValues';
import { useDeviceFacts } from './useDeviceFacts';

/** Everything on which a kitchen ticket depends. The screen and its report both show these `facts`. */
export function useDiagnostics() {
  const user = useAuthStore((store) => store.user);
  const isOwner = isRestaurantOwner(user);
  const { kotEnabled, autoPrintKot, kotCopies } = usePosSettingsStore();
  // If there is no kitchen printer, the printer for bills prints the tickets too.
  const kitchenPrinter = usePrinterPrefsStore((prefs) => prefs.kitchenPrinter);
  const billingPrinter = usePrinterPrefsStore((prefs) => prefs.billingPrinter);
  // `||` and not `??`, so that an empty address also falls through to the billing printer.
  const printer = useAskedPrinter(addressOfPrinter(kitchenPrinter) || addressOfPrinter(billingPrinter));
  const { online } = usePendingSyncSummary();
  const { btEnabled, refresh: readBluetooth } = usePrinterPermission();
  const queue = useQueueStatus();
  // `read` is a function and `lastHeartbeat` is split into two facts below, so both are taken out
  // before the rest is spread into `facts`.
  const { read, lastHeartbeat, ...device } = useDeviceFacts();
  const stuck = useStuckPrintJobs();
  const unprinted = useUnprintedCounts();
  const devices = useRestaurantDevices(isOwner);

  // Copies are at least 1: a setting of 3 stays 3, while 0, a negative number or text that is no
  // number gives 1. The printer's name and address are those of the kitchen printer alone, even
  // when `printerConnected` speaks of the billing printer. `fleet` stays undefined for anyone but
  // an owner.
  const facts: DiagnosticsReportInput = {
    ...device,
    userName: readText(user?.name),
    userEmail: readText(user?.email),
    restaurantName: readText(restaurantOf(user)?.name),
    nativeReady: isNativeAvailable(),
    printerConnected: printer.isReached,
    kitchenPrinterName: readText(kitchenPrinter?.name),
    kitchenPrinterAddress: addressOfPrinter(kitchenPrinter),
    kotEnabled,
    autoPrintKot,
    kotCopies: Math.max(1, Number(kotCopies) || 1),
    queueOutstanding: queue.outstanding,
    queueBusy: queue.busy,
    lastHeartbeatAt: lastHeartbeat.at,
    lastHeartbeatOk: lastHeartbeat.ok,
    internetOnline: online,
    btEnabled,
    pendingCount: unprinted.data?.pending,
    failedCount: unprinted.data?.failed,
    stuck: stuck.data,
    fleet: isOwner ? devices.data : undefined,
  };

  // Stuck jobs and counts share one section, so a retry asks for both, whichever of them failed.
  const refetchProblems = () => Promise.all([stuck.refetch(), unprinted.refetch()]);
  const refresh = async () => {
    // The order matters. The printer is asked first, so that the heartbeat can report its present
    // state; the device facts are read after the beat, so that they include it.
    await askPrinter(resolveKitchenAddress() ?? '');
    await sendDeviceHeartbeat('diagnostics_refresh');
    // For others than owners the last entry is just `false`, which Promise.all accepts as done, so
    // no request for devices goes out.
    await Promise.all([read(), readBluetooth(), refetchProblems(), isOwner && devices.refetch()]);
  };

  // `hasKitchenPrinter` looks at the kitchen's own choice only. It is false when tickets go to the
  // billing printer, though that printer may be connected. One failed request of the two is enough
  // to mark `problems` as an error.
  return {
    facts,
    isOwner,
    hasKitchenPrinter: kitchenPrinter !== null,
    isPrinterAwaited: printer.isAwaited,
    problems: { isError: stuck.isError || unprinted.isError, refetch: refetchProblems },
    devices,
    refresh,
  };
}
