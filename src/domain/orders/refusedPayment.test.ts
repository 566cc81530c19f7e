import { sandbox } from '@/platform/sandbox';
import { tellRefusedPayment } from './refusedPayment';

test('a payment that was refused after its guest had gone is told, other writes aren’t', () => {
  const told = () => sandbox.calls.filter(({ name }) => name.startsWith('dialogs.')).map(({ args }) => args);
  const error = { response: { status: 409, data: { message: 'The order was cancelled.' } } };
  tellRefusedPayment('/orders/1/status', error);
  expect(told()).toEqual([]);
  tellRefusedPayment('/orders/1/mark-paid', error);
  expect(JSON.stringify(told())).toMatch(
    /Payment not recorded.*The order was cancelled\. Check the orders list/,
  );
});
