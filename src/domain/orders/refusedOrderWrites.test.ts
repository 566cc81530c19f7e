import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import { sandbox } from '@/platform/sandbox';
import { tellRefusedOrderWrite } from './refusedOrderWrites';

const refused = (body: object) => {
  const config = { data: JSON.stringify(body) } as InternalAxiosRequestConfig;
  const response = { status: 409, data: { message: 'The order was cancelled.' } } as AxiosResponse;
  return new AxiosError('409', 'ERR_BAD_REQUEST', config, null, response);
};

test.each([
  [
    'a payment',
    '/orders/1/mark-paid',
    { paymentMethod: 'cash' },
    /^Payment not recorded The order was cancelled/,
  ],
  ['an acceptance', '/orders/1/status', { status: 'confirmed' }, /^Could not accept The order was cancelled/],
  ['an acceptance in Online Orders', '/online-orders/1/accept', {}, /^Could not accept The order/],
  ['a cook’s step', '/orders/1/status', { status: 'ready' }, /^$/],
  ['another write', '/menu/items/1', {}, /^$/],
])('what is told of %s that was refused long after its tap', (_what, url, body, words) => {
  sandbox.reset();
  tellRefusedOrderWrite(url, refused(body));
  const told = sandbox.calls.filter(({ name }) => name.startsWith('dialogs.')).flatMap(({ args }) => args);
  expect(told.join(' ')).toMatch(words);
});
