/*
 * Sends four messages through `deliverMessage` while the app state changes, and compares who heard
 * them, in order. Recipients that throw are among them, to show that the others still get their
 * message.
 */
import { deliverMessage, recipients } from './pushDelivery';
import type { AppStateName } from './types';

let mockState: AppStateName = 'active';
jest.mock('./appState', () => ({ appState: { current: () => mockState } }));

test('a message goes to the app in front, else to the print worker and then the background handler', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const heard: string[] = [];
  const broken = () => {
    throw new Error('broken');
  };
  // Registered first, so its error comes before the working listener has had its turn.
  recipients.onMessage(broken);
  const stop = recipients.onMessage(({ data }) => heard.push(`front ${data.orderId}`));
  recipients.setWorker({
    async onMessage({ data }) {
      heard.push(`worker ${data.orderId}`);
      broken();
    },
    onNotificationResponse: async () => {},
  });
  recipients.setBackgroundMessageHandler(async ({ data }) => {
    heard.push(`handler ${data.orderId}`);
  });

  await deliverMessage({ data: { orderId: '1' } });
  // Anything other than `active` counts as not in front.
  mockState = 'inactive';
  await deliverMessage({ data: { orderId: '2' } });
  mockState = 'background';
  await deliverMessage({ data: { orderId: '3' } });
  mockState = 'active';
  stop();
  // Nobody notes order 4: the listener is gone, and the worker and handler are passed over while
  // the app is active.
  await deliverMessage({ data: { orderId: '4' } });

  expect(heard).toEqual(['front 1', 'worker 2', 'handler 2', 'worker 3', 'handler 3']);
});
