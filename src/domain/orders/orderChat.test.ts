/*
 * Sends typed chat messages through the real draft store and a real query cache; only the API call
 * is stubbed. Each test types into the draft of order o1, lets the stub fail or answer, then looks
 * at the draft, the cached messages and the keys passed along. Store, cache and stub are shared,
 * so each test starts by setting them back.
 */
import { QueryClient } from '@tanstack/react-query';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { orderAPI } from './api';
import { sendTypedMessage, typeMessage } from './orderChat';
import { type OrderChatMessage, orderMessagesKey, useOrderChatStore } from './orderChatStore';

/**
 * With an infinite gcTime no removal timer is started for messages that nothing observes.
 */
const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const send = jest.spyOn(orderAPI, 'sendOrderMessage');
const reply = (message: string) => ({ data: { data: { _id: 'm1', sender: 'staff', message } } }) as never;
const typed = () => useOrderChatStore.getState().drafts.o1?.text;
const keys = () => send.mock.calls.map(([, , key]) => key);

beforeEach(() => {
  attachQueryClient(client);
  // A sent message is only added to a list that is already cached, so the chat has to exist, if
  // empty.
  client.setQueryData(orderMessagesKey('o1'), []);
  useOrderChatStore.getState().resetAll();
  send.mockReset();
});
afterAll(() => client.clear());

test('what could not be sent stays typed, and sent again is the same message', async () => {
  send.mockRejectedValueOnce(new Error('Network Error')).mockRejectedValueOnce(new Error('Network Error'));
  typeMessage('o1', ' Coming ');
  expect(await sendTypedMessage('o1')).toBe(false);
  expect(typed()).toBe(' Coming ');
  await sendTypedMessage('o1');
  typeMessage('o1', 'Coming soon');
  send.mockResolvedValueOnce(reply('Coming soon'));
  expect(await sendTypedMessage('o1')).toBe(true);
  expect(typed()).toBe('');

  expect(send.mock.calls.map(([, message]) => message)).toEqual(['Coming', 'Coming', 'Coming soon']);
  const [first, second, third] = keys();
  expect(second).toBe(first);
  expect(third).not.toBe(first);
});

test('two taps send once, and the event that comes first adds no second copy', async () => {
  typeMessage('o1', 'Coming');
  send.mockImplementationOnce(async () => {
    client.setQueryData(orderMessagesKey('o1'), [{ _id: 'm1', sender: 'staff', message: 'Coming' }]);
    return reply('Coming');
  });
  // The first call marks the draft as sending before it awaits anything, so the second returns at
  // once.
  const sent = [sendTypedMessage('o1'), sendTypedMessage('o1')];
  typeMessage('o1', 'Coming, one minute');
  await Promise.all(sent);
  expect(send).toHaveBeenCalledTimes(1);
  expect(client.getQueryData<OrderChatMessage[]>(orderMessagesKey('o1'))).toHaveLength(1);
  expect(typed()).toBe(', one minute');
});
