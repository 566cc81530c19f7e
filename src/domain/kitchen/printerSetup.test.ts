import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { dialogs } from '@/platform/dialogs';
import { sandbox } from '@/platform/sandbox';
import { testKitchenPrinter } from './printerSetup';

test('a kitchen printer in the network can be tested without the permission for Bluetooth', async () => {
  const alert = jest.spyOn(dialogs, 'alert').mockResolvedValue(undefined);
  sandbox.set('permissions.BLUETOOTH_CONNECT', 'denied');
  const address = 'tcp://192.168.1.50:9100';
  usePrinterPrefsStore.getState().setKitchenPrinter({ id: address, address, name: 'Kitchen' });
  await testKitchenPrinter();
  expect(sandbox.calls).toContainEqual(expect.objectContaining({ name: 'printer.printSimpleTest' }));
  expect(alert).not.toHaveBeenCalled();
});
