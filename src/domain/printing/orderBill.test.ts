import type { PosOrder } from '@/domain/orders/types';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { sandbox } from '@/platform/sandbox';
import * as params from './billPrintParams';
import { printOrderBill } from './orderBill';
import * as flow from './printFlow';

const order: PosOrder = {
  _id: 'o1',
  tokenNumber: 12,
  customerName: 'Walk-in',
  totalAmount: 118,
  subtotal: 100,
  taxAmount: 18,
  cgstAmount: 9,
  sgstAmount: 9,
  items: [
    { name: 'Tea', qty: 2, price: 50 },
    { name: 'Cake', quantity: 0, price: 80 },
    { name: 'Bun', quantity: 1, price: 30, awaitingGuestQrAddonAccept: true },
  ],
};

test('a bill is printed again as it was sold', async () => {
  sandbox.reset();
  expect(await printOrderBill(order, null)).toMatchObject({
    message: expect.stringMatching(/Choose a printer/),
  });
  const printer = { id: 'p', address: 'p', name: 'Bills' };
  usePrinterPrefsStore.setState({ billingPrinter: printer });
  expect(await printOrderBill({ ...order, items: [] }, null)).toMatchObject({
    message: 'No line items to print for this order.',
  });

  const build = jest.spyOn(params, 'buildBillPrintParams').mockResolvedValue({} as never);
  const print = jest.spyOn(flow, 'printBill').mockResolvedValue('printed');
  expect(await printOrderBill(order, null)).toEqual({ ok: true });
  expect(build.mock.calls[0]?.[0]).toMatchObject({
    orderNumber: '12',
    isReprint: true,
    customerName: '',
    items: [{ name: 'Tea', quantity: 2, price: 50 }],
    billing: { grandTotal: 118, gstBreakdown: { taxable: 100, totalGst: 18 } },
  });
  const states = [
    { ...order, isPaid: true },
    { ...order, isPaid: true, status: 'cancelled' },
    { ...order, orderType: 'pre-order', scheduledAt: new Date(2027, 2, 5, 17, 30).toISOString() },
    { ...order, table: 't5' },
  ];
  for (const one of states) await printOrderBill(one, null);
  expect(build.mock.calls.slice(1).map(([{ state, dueAt }]) => [state, dueAt])).toEqual([
    ['PAID', ''],
    ['CANCELLED', ''],
    ['NOT PAID YET', 'Fri, 5 Mar, 5:30 pm'],
    [undefined, ''],
  ]);
  // Whoever skips a failed copy has been told enough.
  print.mockResolvedValue('told');
  expect(await printOrderBill(order, null)).toEqual({ ok: false, message: undefined });
});
