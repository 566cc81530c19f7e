import { showToastDone } from '@/domain/notifications/toastStore';
import { PrinterBridge } from '@/domain/printers/bridge';
import { paperWidthChars, resolveBillingAddress, resolveKitchenAddress } from '@/domain/printers/choice';
import { ensurePermission, needsPermission } from '@/domain/printers/permission';
import { dialogs } from '@/platform/dialogs';
import { describeError } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import { buildBillPrintParams } from './billPrintParams';
import { printBill } from './printFlow';
import { kotPrintParams } from './printItems';

/* Papers that show where bills and tickets come out, and how they look. */

interface TestPrint {
  title: string;
  address: string | null;
  /** Resolves with whether it is on paper; null when the user knows already that it isn't. */
  print: (address: string) => Promise<boolean | null>;
  done: string;
  notTaken: string;
}

async function run({ title, address, print, done, notTaken }: TestPrint): Promise<void> {
  if (!address || (needsPermission(address) && !(await ensurePermission()))) return;
  try {
    const isPrinted = await print(address);
    if (isPrinted) showToastDone({ title: `${title} sent`, subtitle: done });
    else if (isPrinted === false) await dialogs.alert(title, notTaken);
  } catch (error) {
    await dialogs.alert(`${title} failed`, describeError(error));
  }
}

export const runThermalTest = () =>
  run({
    title: 'Thermal test',
    address: resolveBillingAddress(),
    async print(address) {
      return (await PrinterBridge.printSimpleTest({ address, paperWidth: paperWidthChars() })).success;
    },
    done: 'Check your printer output.',
    notTaken: 'The printer did not accept the test job. Check connection and paper.',
  });

export const runTestBill = () =>
  run({
    title: 'Test bill',
    address: resolveBillingAddress(),
    async print(address) {
      const bill = await buildBillPrintParams({
        user: useAuthStore.getState().user,
        address,
        orderNumber: 'TEST-001',
        orderType: 'counter',
        totalAmount: 105,
        items: [{ name: 'Test line item', quantity: 1, price: 105, notes: '' }],
      });
      const outcome = await printBill(bill, true);
      return outcome === 'told' ? null : outcome === 'printed';
    },
    done: 'Check your billing printer.',
    notTaken: 'Print was not acknowledged. Check the printer.',
  });

export const runTestKot = () =>
  run({
    title: 'Test KOT',
    address: resolveKitchenAddress(),
    async print(address) {
      const ticket = kotPrintParams({
        address,
        paperWidth: paperWidthChars(),
        orderLabel: 'TEST-KOT',
        tableName: 'T-1',
        tokenNumber: '1',
        items: [{ name: 'KOT test line', quantity: 1, price: 0, notes: '' }],
      });
      return (await PrinterBridge.printKOT(ticket)).success;
    },
    done: 'Check your kitchen printer.',
    notTaken: 'Print was not acknowledged. Check the kitchen printer.',
  });
