/*
 * Holds the jobs behind the "Test print" and "Reconnect" buttons. Both check that the native
 * service is there before they touch the printer, and both end in a dialog that tells the outcome.
 */
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { paperWidthCharsOf, printersForKitchen, resolveKitchenAddress } from '@/domain/printers/choice';
import { askPrinter } from '@/domain/printers/connection';
import { dialogs } from '@/platform/dialogs';
import { describeError } from '@/server/http/errors';

export async function testKitchenPrinter(): Promise<void> {
  const address = resolveKitchenAddress();
  // An address is needed as well, since the test is sent straight to it.
  if (!isNativeAvailable() || !address) {
    return dialogs.alert('Test print', 'Connect a kitchen printer first (Settings → Printing & billing).');
  }
  try {
    const [printer] = printersForKitchen(null);
    // There are two ways to fail: the bridge can answer without success, or it can throw. The
    // first gets the hint about Bluetooth and paper, the second the described error.
    const { success } = await PrinterBridge.printSimpleTest({
      address,
      paperWidth: paperWidthCharsOf(printer),
    });
    await dialogs.alert(
      'Test print',
      success
        ? 'Test sent — check the kitchen printer output.'
        : 'The printer did not accept the job. Check Bluetooth and paper.',
    );
  } catch (error) {
    await dialogs.alert('Test print failed', describeError(error));
  }
}

export async function reconnectKitchenPrinter(): Promise<void> {
  if (!isNativeAvailable()) {
    return dialogs.alert('Reconnect', 'Native printer service is not available on this device.');
  }
  // With no address the printer is asked for an empty one, and the answer alone picks the message.
  const isReached = await askPrinter(resolveKitchenAddress() ?? '');
  await dialogs.alert(
    'Reconnect',
    isReached ? 'Kitchen printer connected.' : 'Could not connect. Check the printer is on and in range.',
  );
}
