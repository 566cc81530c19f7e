import { isAmount } from '@/paper/amounts';
import { Composer, type Ticket } from '@/paper/composer';
import { encodePng } from '@/paper/png';
import { base64Encode } from '@/platform/base64';
import { events } from '@/platform/events';
import { parseTcpPrinterAddress, uniformPrinterAddress } from '@/platform/printer/address';
import { requireBluetoothPermission } from './bluetoothPermission';
import { loadTypesetter } from './loadTypesetter';
import { loadLogo } from './logo';
import { PrintQueue, untilTaken } from './queue';
import { transport } from './transport';
import type { BillPreviewParams, PreviewResult, PrinterModule, PrintItem, PrintResult } from './types';
import { printWorker } from './worker';

export type * from './types';
export { type PrintWorkerHooks, setWorkerHooks } from './worker';

const composer = new Composer(loadTypesetter);
const queue = new PrintQueue((status) => events.emit('TavolPrinterQueueStatus', status));

const DEFAULT_LOGO_DOTS = 288;

async function checkAddress(address: string): Promise<void> {
  if (!address) throw new Error('No printer chosen');
  if (!parseTcpPrinterAddress(address)) await requireBluetoothPermission('link');
}

function requireItems(items: readonly PrintItem[]): void {
  if (items.length === 0) throw new Error('There is nothing on the ticket');
}

/** The ticket takes its place in the queue at once and is laid out while it waits. */
async function print(savedAddress: string, ticket: Promise<Ticket>): Promise<PrintResult> {
  const address = uniformPrinterAddress(savedAddress);
  const encoding = ticket.then((ready) => composer.encode(ready));
  encoding.catch(() => {
    // A failure is reported when it is the ticket's turn to print.
  });
  await queue.print(address, async () => {
    await checkAddress(address);
    const bytes = await encoding;
    await untilTaken(() => transport.send(address, bytes));
  });
  return { success: true };
}

async function preview(compose: () => Promise<Ticket>): Promise<PreviewResult> {
  const start = performance.now();
  const picture = await composer.picture(await compose());
  const pngBase64 = base64Encode(encodePng(picture));
  return { pngBase64, width: picture.width, height: picture.height, renderMs: performance.now() - start };
}

async function composeBill(bill: BillPreviewParams): Promise<Ticket> {
  const logo = bill.logoUrl ? await loadLogo(bill.logoUrl, bill.logoMaxWidthDots ?? DEFAULT_LOGO_DOTS) : null;
  return composer.bill(bill, logo);
}

export const TavolexPrinter: PrinterModule = {
  isBluetoothEnabled: () => transport.bluetoothState(),
  openBluetoothSettings: () =>
    transport.openBluetoothSettings().then(
      () => ({ opened: true }),
      () => ({ opened: false }),
    ),
  async getPairedDevices() {
    await requireBluetoothPermission('link');
    return { devices: await transport.pairedDevices() };
  },
  async discoverDevices() {
    await requireBluetoothPermission('scan');
    return { devices: await transport.nearbyDevices() };
  },

  async connect(savedAddress) {
    const address = uniformPrinterAddress(savedAddress);
    await checkAddress(address);
    // Waits for the printer's turn: the bytes that test the connection would garble a ticket that is being printed.
    await queue.inTurn(address, () => untilTaken(() => transport.connect(address)));
  },
  async disconnect(savedAddress) {
    const address = savedAddress && uniformPrinterAddress(savedAddress);
    const addresses = address === null ? transport.openLinks() : [address];
    // A ticket that is being sent is finished first.
    await Promise.all(addresses.map((each) => queue.inTurn(each, async () => {})));
    await transport.disconnect(address);
  },
  async getPoolStatus() {
    const connections = transport.openLinks();
    const { busy, outstanding } = queue.status();
    return { connections, poolSize: connections.length, queueOutstanding: outstanding, queueBusy: busy };
  },

  printSimpleTest: async ({ address, paperWidth }) =>
    print(address, Promise.resolve(composer.test(paperWidth))),
  async printBill(bill) {
    requireItems(bill.items);
    if (!isAmount(bill.totalAmount)) throw new Error('The bill has no total');
    return print(bill.address, composeBill(bill));
  },
  async printKOT(kot) {
    requireItems(kot.items);
    return print(kot.address, composer.kot(kot, new Date()));
  },
  async printMultiKOT({ jobs }) {
    let succeeded = 0;
    for (const job of jobs) {
      const isPrinted = await TavolexPrinter.printKOT(job).then(
        ({ success }) => success,
        () => false,
      );
      if (isPrinted) succeeded += 1;
    }
    const failed = jobs.length - succeeded;
    return { success: jobs.length > 0 && failed === 0, total: jobs.length, succeeded, failed };
  },

  previewBill: (bill) => preview(() => composeBill(bill)),
  previewKOT: (kot) => preview(() => composer.kot(kot, new Date())),

  ...printWorker,
};
