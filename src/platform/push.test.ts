/*
 * Checks the Android push module and its wake-up task with the Expo libraries replaced by fakes.
 * Messages go in through the function that the task file gave to `defineTask`, tokens through the
 * listener that `onToken` registered.
 */
import { defineTask } from 'expo-task-manager';
import { push } from './push.android';
import './pushTask.android';

let mockTokenListener: (token: { data: string }) => void;
const mockFetchToken = jest.fn();
jest.mock('expo-notifications', () => ({
  registerTaskAsync: async () => null,
  // The factory runs during the imports, before `mockFetchToken` has its value, so the arrow
  // function puts off reading it until the call.
  getDevicePushTokenAsync: () => mockFetchToken(),
  addPushTokenListener(listener: typeof mockTokenListener) {
    mockTokenListener = listener;
    return { remove() {} };
  },
}));
jest.mock('expo-task-manager', () => ({ defineTask: jest.fn() }));
jest.mock('./packedSettings', () => ({ pushIdentifiers: null }));
jest.mock('./appState', () => ({ appState: { current: () => 'background' } }));

test('the task that wakes the app hands over a message as it was sent, and taps on notifications', async () => {
  const heard: unknown[] = [];
  push.setWorker({
    onMessage: async (message) => void heard.push(message),
    onNotificationResponse: async (response) => void heard.push(response),
  });
  // Importing the task file defines the task, so the handler is the second argument of the first
  // call.
  const [, run] = jest.mocked(defineTask).mock.calls[0]!;
  const wake = (data: unknown) => run({ data, error: null, executionInfo: { taskName: '', eventId: '' } });
  const tap = { actionIdentifier: 'print_now', notification: {} };

  // Without `actionIdentifier` this counts as a message; `dataString` is taken out and the other
  // fields are handed over as text.
  await wake({ notification: null, data: { dataString: null, orderId: '7', kotPayload: '{"a":1}' } });
  await wake(tap);

  expect(heard).toEqual([{ data: { orderId: '7', kotPayload: '{"a":1}' } }, tap]);
});

test('only a replaced token is reported, not the one that was just fetched', async () => {
  const replaced: string[] = [];
  push.onToken((token) => replaced.push(token));
  mockFetchToken.mockResolvedValue({ data: 'first' });

  // Comes before `getToken` has stored anything, so `knownToken` is still null and nothing is
  // reported.
  mockTokenListener({ data: 'first' });
  expect(await push.getToken()).toBe('first');
  mockTokenListener({ data: 'first' });
  mockTokenListener({ data: 'second' });
  mockTokenListener({ data: 'second' });

  expect(replaced).toEqual(['second']);
});
