/*
 * Follows toasts from the store to the screen and to the vibrations that the sandbox records,
 * under a fake clock. `show` and `pass` wrap the store and the clock in `act`, so React has
 * rendered before the next check. The store's queue and the recorded calls outlast a test, so they
 * are reset before each one.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import {
  showToastFailure,
  showToastSuccess,
  type ToastRequest,
  useToastStore,
} from '@/domain/notifications/toastStore';
import { sandbox } from '@/platform/sandbox';
import { renderInApp } from '@/testing/renderInApp';
import { ModalLayer } from './ModalLayer';
import { ToastHost } from './ToastHost';

/**
 * `request` is spread last, so a test can replace the high priority.
 */
const show = (request: ToastRequest) => act(() => showToastSuccess({ priority: 'high', ...request }));
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const buzzes = () => sandbox.calls.filter(({ name }) => name === 'haptics.notify').map(({ args }) => args[0]);

beforeEach(async () => {
  jest.useFakeTimers({ now: Date.now() + 600_000 });
  useToastStore.setState({ queue: [] });
  useNotificationPreferencesStore.getState().setVibrations(true);
  await renderInApp(<ToastHost />);
  // Comes after rendering, so that `buzzes` counts nothing from the mounting.
  sandbox.reset();
});
afterAll(() => jest.useRealTimers());

test('a toast stays for its time; a repeat counts up on the card and prolongs nothing', () => {
  show({ title: 'KOT sent' });
  pass(1_500);
  show({ title: 'KOT sent' });
  expect(screen.getByText('KOT sent (2)')).toBeTruthy();
  expect(buzzes()).toEqual(['success']);
  // 1,500 and 299 are 1 ms short of 1,800, counted from the first toast. Had the repeat started
  // the time anew, the card would still stand at the end, 600 ms after it.
  pass(299);
  expect(screen.getByText('KOT sent (2)')).toBeTruthy();
  pass(1);
  // The card takes a moment to leave once its time is up, hence the further 300 ms.
  pass(300);
  expect(screen.queryByText('KOT sent (2)')).toBeNull();
  expect(useToastStore.getState().queue).toEqual([]);
});

test('a newer toast takes over at once, and the old card does not take it away', () => {
  show({ title: 'First' });
  // Past the 1,800 ms, so the first card is already leaving when the second toast comes. The 1,000
  // ms below outlast that leaving, whose end must not remove the new toast.
  pass(1_850);
  show({ title: 'Second' });
  expect(screen.queryByText('First')).toBeNull();
  pass(1_000);
  expect(screen.getByText('Second')).toBeTruthy();
  expect(buzzes()).toHaveLength(2);
});

test('its action runs once and sends it away, but not for a finger that was on its way before', () => {
  const onAction = jest.fn();
  show({ title: 'New order', priority: 'critical', actionLabel: 'View', onAction });
  const view = screen.getByRole('button', { name: 'View' });
  pass(500);
  fireEvent.press(view);
  expect(onAction).not.toHaveBeenCalled();
  pass(100);
  // Both presses share one `act`, so the second comes before React has rendered the effect of the
  // first.
  act(() => {
    fireEvent.press(view);
    fireEvent.press(view);
  });
  expect(onAction).toHaveBeenCalledTimes(1);
  pass(300);
  expect(screen.queryByText('New order')).toBeNull();
});

test('a finger on its way to a card’s button finds that of the card which has taken its place', () => {
  const onAction = jest.fn();
  const order = { priority: 'critical', actionLabel: 'Open', onAction } as const;
  show({ title: 'Order 1', ...order });
  pass(2_000);
  show({ title: 'Order 2', ...order });
  // No time passes after the second toast: the pause that a toast on an empty screen needs doesn't
  // apply here.
  fireEvent.press(screen.getByRole('button', { name: 'Open' }));
  expect(onAction).toHaveBeenCalledTimes(1);
});

test('muting takes the vibration, not the toast', () => {
  useNotificationPreferencesStore.getState().muteForMinutes(30);
  act(() => showToastFailure({ title: 'Print failed' }));
  expect(screen.getByText('Print failed')).toBeTruthy();
  expect(buzzes()).toEqual([]);
  // The mute is kept in the store, so it is lifted for the tests that follow.
  useNotificationPreferencesStore.getState().unmuteAll();
});

test('it lies above an open sheet, and goes on where it was when the sheet closes', async () => {
  const app = (sheetOpen: boolean) => (
    <>
      <ToastHost />
      {sheetOpen && <ModalLayer onRequestClose={() => {}}>{null}</ModalLayer>}
    </>
  );
  await act(async () => screen.rerender(app(true)));
  show({ title: 'Order sent' });
  pass(1_000);
  // The host and the sheet's layer are both mounted, yet only one may draw the card.
  expect(screen.getAllByText('Order sent')).toHaveLength(1);
  await act(async () => screen.rerender(app(false)));
  expect(screen.getByText('Order sent')).toBeTruthy();
  expect(buzzes()).toHaveLength(1);
  // With the 1,000 ms under the sheet this makes 1,800: closing the sheet didn't start the time
  // anew.
  pass(800);
  pass(300);
  expect(screen.queryByText('Order sent')).toBeNull();
});
