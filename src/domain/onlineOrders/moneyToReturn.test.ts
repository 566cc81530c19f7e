import type { PosOrder } from '@/domain/orders/types';
import { dialogs } from '@/platform/dialogs';
import { tellMoneyToReturn } from './moneyToReturn';

test('staff are told once for each order how much to give back', () => {
  const alert = jest.spyOn(dialogs, 'alert').mockResolvedValue(undefined);
  for (const _id of ['a', 'b']) {
    const shown: PosOrder = { _id, status: 'confirmed', totalAmount: 588 };
    const ended: PosOrder = { ...shown, status: 'cancelled', isPaid: true };
    // The reply to the cancellation brings the paid order, and so does the search after a lost one.
    tellMoneyToReturn(shown, ended);
    tellMoneyToReturn(shown, ended);
  }
  expect(alert.mock.calls.map(([, text]) => text)).toEqual(Array(2).fill('₹588 is paid: give it back'));
});
