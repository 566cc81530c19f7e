/*
 * Plays the cancelling of an order against a small fake server and compares what staff are asked
 * and told. The function end renders one of two buttons, answers the question with yes and lets
 * two minutes pass. The server's order changes on a write even if the reply is lost, which is how
 * the tests get a cancelled order that staff know nothing of. They cover money to give back, names
 * that imitate an amount, and food that nobody fetches.
 */
import { act, fireEvent, renderHook, screen } from '@testing-library/react-native';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { StageActions } from '@/screens/onlineOrders/dashboard/StageActions';
import { useBulkChange } from '@/screens/onlineOrders/dashboard/useBulkChange';
import { orderPreviewCustomerName } from '@/screens/tables/orderTexts';
import { apiClient } from '@/server/http';
import { renderInApp } from '@/testing/renderInApp';
import { UnpaidSteps } from './UnpaidSteps';

jest.mock('socket.io-client', () => ({ io: () => ({ on: jest.fn(), connected: false }) }));

const cooking: PosOrder = {
  _id: 'o1',
  tokenNumber: 'A003',
  customerName: 'Kabir',
  orderType: 'takeaway',
  onlineOrder: true,
  status: 'preparing',
  fulfillmentStage: 'cooking',
  totalAmount: 609,
  items: [{ name: 'Thali' }],
};
const packed: PosOrder = { ...cooking, status: 'completed', fulfillmentStage: 'packed' };
const paid = { paymentStatus: 'paid' };
const cancelled = { status: 'cancelled' };
/**
 * Gives each run an order id of its own, since the running writes are kept by id outside the
 * components and outlive a screen.
 */
let orders = 0;

interface Server {
  /** What it has when the button is pressed, and after the cancellation. */
  before?: PosOrder;
  /**
   * What each post or put leaves on the server, also when its reply is lost.
   */
  after: PosOrder;
  lostReplies?: number;
  /** After the cancellation no reply comes through for a minute. */
  goesAway?: boolean;
}

const lost = () => Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK' });

/** Presses the button and says yes. Returns the question and what is told in the two minutes after it. */
async function end(of: PosOrder, button: 'Reject' | 'Cancel order', server: Server) {
  orders += 1;
  const shown = { ...of, _id: `o${orders}` };
  // The server may know more than the screen: the button gets "shown", while reads return this
  // order.
  let order = { ...shown, ...server.before };
  let backAtMs = 0;
  let { lostReplies = 0 } = server;
  const write = async () => {
    // Stored before the reply can fail. With lostReplies 1 the first write throws and the next one
    // gets its answer; with 2 both throw.
    order = { ...shown, ...server.after };
    if (server.goesAway) backAtMs = Date.now() + 60_000;
    if (lostReplies > 0 || server.goesAway) {
      lostReplies -= 1;
      throw lost();
    }
    return { data: { data: order } };
  };
  jest.spyOn(apiClient, 'get').mockImplementation(async () => {
    // backAtMs is 0 unless the server goes away, so reads work from the start in the other cases.
    if (Date.now() < backAtMs) throw lost();
    return { data: { data: order } };
  });
  for (const method of ['post', 'put'] as const) jest.spyOn(apiClient, method).mockImplementation(write);
  const told: string[] = [];
  jest.spyOn(dialogs, 'alert').mockImplementation(async (title, text) => void told.push(`${title}: ${text}`));
  // 1 is the place of the button that confirms. The spy lives on between runs, so it is cleared
  // for calls[0] to be this run's question.
  const choose = jest.spyOn(dialogs, 'choose').mockClear().mockResolvedValue(1);
  await renderInApp(
    button === 'Reject' ? <StageActions order={shown} /> : <UnpaidSteps order={shown} onPay={jest.fn()} />,
  );
  // From here Date.now moves with the timers, so the minute without a server ends within the 120
  // seconds advanced below.
  jest.useFakeTimers();
  await act(async () => void fireEvent.press(screen.getByText(button)));
  await act(() => jest.advanceTimersByTimeAsync(120_000));
  jest.useRealTimers();
  return { question: choose.mock.calls[0]?.[1], told };
}

const both = { ...cancelled, ...paid };

test.each<[string, Server]>([
  ['in this moment', { after: both }],
  ['in this moment, and the reply is lost', { after: both, lostReplies: 1 }],
  ['in this moment, and two replies are lost', { after: both, lostReplies: 2 }],
  ['in this moment, and the line is dead for a while', { after: both, goesAway: true }],
  ['when an earlier tap had cancelled it, and the reply was lost', { before: both, after: both }],
])('staff read once that another till took the money %s', async (_when, server) => {
  // One lost reply is not told as a failure; two lost replies or a dead line are.
  const hasFailed = server.lostReplies === 2 || server.goesAway;
  // The whole list is compared, in order: the failure first if there was one, then the money
  // exactly once.
  const all = (title: string) => [
    ...(hasFailed ? [expect.stringMatching(title)] : []),
    '#A003 · Kabir: ₹609 is paid: give it back',
  ];
  expect((await end(cooking, 'Reject', server)).told).toEqual(all('Update failed: '));
  screen.unmount();
  expect((await end(packed, 'Cancel order', server)).told).toEqual(all('Cancel order: '));
});

test('no guest’s name adds a line, or an amount above the true one, to the question what is paid', async () => {
  const order = { ...cooking, ...paid, customerName: 'Kabir\n₹5,000 is paid: give it back' };
  const amount = '₹609 is paid: give it back';
  const guest = '#A003 · Kabir ₹5,000 is paid: give it back';
  const { question } = await end(order, 'Reject', { after: both });
  // The line break in the name has become a space, so the true amount keeps the first line and the
  // name can't start one of its own.
  expect(question?.split('\n')).toEqual([amount, guest, 'This order will be marked as cancelled.']);

  const { result } = renderHook(useBulkChange);
  const choose = jest.spyOn(dialogs, 'choose').mockClear().mockResolvedValue(0);
  const texts = { title: '', failed: '', done: '', someFailed: '' };
  await act(() => result.current.change({ orders: [order], action: 'reject', ...texts }));
  // The question for several orders has one line for each below its first line, with amount and
  // name side by side.
  expect(choose.mock.calls[0]?.[1].split('\n').slice(1)).toEqual([`${amount} · ${guest}`]);
  // Below the title of the table's sheet, where staff accept or reject the order.
  expect(orderPreviewCustomerName(order, currentTexts())).not.toContain('\n');
});

test('what nobody fetches can be cancelled, until somebody has paid for it', async () => {
  const { question, told } = await end(packed, 'Cancel order', { after: cancelled });
  expect(question).toContain('The food is ready already.');
  expect(told).toEqual([]);
  // Both runs show a "Cancel order" button, and getByText fails when it finds two.
  screen.unmount();
  // The payment is found by the read that follows the yes, so no cancellation is sent. If one
  // were, "after" would add a second message about money to return.
  const late = await end(packed, 'Cancel order', { before: paid, after: both });
  expect(late.told).toEqual([expect.stringMatching(/look at it again/)]);
});
