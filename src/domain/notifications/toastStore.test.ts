import { currentTexts } from '@/i18n/currentTexts';
import { type NotificationMode, useNotificationPreferencesStore } from './notificationPreferencesStore';
import {
  showToastDone,
  showToastFailure,
  showToastQueued,
  showToastSuccess,
  type ToastRequest,
  useToastStore,
} from './toastStore';

const SECOND = 1_000;
const MINUTE = 60 * SECOND;

const enqueue = (request: ToastRequest) => useToastStore.getState().enqueue(request);
const onScreen = () => useToastStore.getState().queue[0];
const setMode = (mode: NotificationMode) => useNotificationPreferencesStore.getState().setMode(mode);

beforeEach(() => {
  // Far enough from the test before that no repeat is remembered.
  jest.useFakeTimers({ now: Date.now() + 10 * MINUTE });
  useToastStore.setState({ queue: [] });
  setMode('important');
});
afterAll(() => jest.useRealTimers());

test.each<[string, string | undefined, string, string, NotificationMode | null]>([
  // title, subtitle, priority, category, the quietest mode in which it shows
  ['Customer added', undefined, 'low', 'staff_events', null],
  ['Vendor removed', undefined, 'low', 'inventory_events', null],
  ['Test KOT sent', undefined, 'high', 'kot_events', 'important'],
  ['Kitchen', 'Ticket was sent', 'high', 'kot_events', 'important'],
  ['किचन में भेजा गया', '2 आइटम · टेबल 4', 'high', 'kot_events', 'important'],
  ['Kitchen', 'Ticket\nwas sent', 'medium', 'kot_events', 'full'],
  ['Waiter call', undefined, 'high', 'staff_events', 'important'],
  ['New dine-in guest', undefined, 'high', 'staff_events', 'important'],
  ['Test bill sent', 'Check your billing printer.', 'medium', 'billing_events', 'full'],
  ['Printer not connected', undefined, 'medium', 'kot_events', 'full'],
  ['QR code copied', undefined, 'critical', 'qr_orders', 'silent'],
  ['Table 4 order changed', undefined, 'critical', 'qr_orders', 'silent'],
  ['Payment failed', undefined, 'critical', 'payment_events', 'silent'],
])(
  '"%s" (%s) counts as %s, %s and shows down to mode %s',
  (title, subtitle, priority, category, quietest) => {
    const shownIn = (['full', 'important', 'silent'] as const).filter((mode) => {
      jest.advanceTimersByTime(10 * MINUTE);
      useToastStore.setState({ queue: [] });
      setMode(mode);
      expect(enqueue({ title, subtitle })).not.toBe('');
      if (onScreen()) expect(onScreen()).toMatchObject({ priority, category, count: 1 });
      return onScreen();
    });
    expect(shownIn.at(-1) ?? null).toBe(quietest);
  },
);

test.each<[string, ToastRequest, boolean]>([
  ['only spaces', { title: '  ', priority: 'critical' }, false],
  ['routine news', { title: 'Profile updated', priority: 'critical' }, false],
  ['"ready" inside "already"', { title: 'Printer', subtitle: 'If already paired', priority: 'high' }, false],
  ['routine news with an action', { title: 'Menu saved', priority: 'high', onAction: () => {} }, true],
])('%s: %o', (_what, request, shown) => {
  expect(Boolean(enqueue(request))).toBe(shown);
  expect(Boolean(onScreen())).toBe(shown);
});

test('an unknown priority never shows and is remembered all the same', () => {
  const request = { title: 'Hello', priority: 'normal' } as unknown as ToastRequest;
  const id = enqueue(request);
  expect(id).toMatch(/^toast-/);
  expect(enqueue(request)).toBe(id);
  expect(onScreen()).toBeUndefined();
});

test.each<[string, ToastRequest, number]>([
  ['by default', { title: 'Call', priority: 'high' }, 1_800],
  ['critical by default', { title: 'Call', priority: 'critical' }, 2_600],
  ['left open', { title: 'Call', priority: 'critical', durationMs: undefined }, 2_600],
  ['too long', { title: 'Call', priority: 'high', durationMs: 5_200 }, 1_800],
  ['too long and critical', { title: 'Call', priority: 'critical', durationMs: 7_200 }, 4_200],
  ['short', { title: 'Call', priority: 'high', durationMs: 1_000 }, 1_000],
])('display time %s', (_what, request, durationMs) => {
  showToastSuccess(request);
  expect(onScreen()?.durationMs).toBe(durationMs);
});

describe('repeats', () => {
  /** Asks for the same toast again and again; tells which of the requests opened a new one. */
  const opened = (request: ToastRequest, everyMs: number, times = 4) => {
    const ids = Array.from({ length: times }, () => {
      const id = enqueue(request);
      jest.advanceTimersByTime(everyMs);
      return id;
    });
    return ids.map((id, index) => ids.indexOf(id) === index);
  };

  test('raise the count of the toast on screen', () => {
    const id = enqueue({ title: 'KOT sent', subtitle: 'Table 4' });
    jest.advanceTimersByTime(SECOND);
    expect(enqueue({ title: ' kot SENT ', subtitle: 'Table 4' })).toBe(id);
    expect(onScreen()).toMatchObject({ id, title: 'KOT sent', count: 2 });
  });

  test.each<[string, string, number, boolean[]]>([
    ['within 10 s of the one before never show again', 'KOT sent', 8 * SECOND, [true, false, false, false]],
    ['after more than 10 s are new', 'KOT sent', 11 * SECOND, [true, true, true, true]],
    ['of a printer warning fold for 5 min', 'Printer offline', 4 * MINUTE, [true, false, false, false]],
    ['of a warning without the word are forgotten', 'Out of range', 20 * SECOND, [true, true, true, true]],
    ['of other printer news are new', 'Printer connected', 20 * SECOND, [true, true, true, true]],
  ])('%s ("%s" every %d ms)', (_what, title, everyMs, expected) => {
    expect(opened({ title, priority: 'high' }, everyMs)).toEqual(expected);
  });

  test('are new after the device’s clock was set back', () => {
    const id = enqueue({ title: 'New QR order' });
    jest.setSystemTime(Date.now() - 60 * MINUTE);
    expect(enqueue({ title: 'New QR order' })).not.toBe(id);
  });

  test('of a toast that was kept off screen stay off, whatever the preferences say by then', () => {
    const id = enqueue({ title: 'Bill printed' });
    setMode('full');
    expect(enqueue({ title: 'Bill printed' })).toBe(id);
    expect(onScreen()).toBeUndefined();
  });
});

test('a newer toast takes the place of the one on screen', () => {
  enqueue({ title: 'First', priority: 'high' });
  enqueue({ title: 'Second', priority: 'high' });
  expect(useToastStore.getState().queue.map((toast) => toast.title)).toEqual(['Second']);
  useToastStore.getState().shift();
  expect(onScreen()).toBeUndefined();
});

test('news waits for what the user did, and that for a failure; each has its time', () => {
  const news = (title: string) => showToastSuccess({ title, priority: 'critical' });
  const titles = () => useToastStore.getState().queue.map(({ title }) => title);
  news('New QR order');
  showToastDone({ title: 'Order accepted' });
  news('Second QR order');
  news('Third QR order');
  expect(titles()).toEqual(['Order accepted', 'Third QR order']);
  showToastFailure({ title: 'Payment not recorded' });
  showToastDone({ title: 'Saved' });
  showToastQueued();
  showToastFailure({ title: 'Could not send' });
  showToastFailure({ title: 'Payment not recorded' });
  const [failure, ...others] = ['Payment not recorded', 'Could not send', currentTexts().writeQueued];
  expect(titles()).toEqual([failure, ...others, 'Third QR order']);
  useToastStore.getState().shift();
  news('Fourth QR order');
  expect(titles()).toEqual([...others, 'Fourth QR order']);
});

test.each([
  [showToastFailure, 'Could not be saved', true],
  [showToastDone, 'Saved', false],
])(
  'what the user waits for shows each time, whatever its words and the preferences',
  (tell, title, failed) => {
    const { setCategoryEnabled } = useNotificationPreferencesStore.getState();
    setMode('silent');
    setCategoryEnabled('staff_events', false);
    for (let tries = 0; tries < 3; tries += 1) {
      tell({ title });
      expect(onScreen()).toMatchObject({ title, failed, count: 1 });
      useToastStore.getState().shift();
      jest.advanceTimersByTime(5 * SECOND);
    }
    setCategoryEnabled('staff_events', true);
  },
);

test.each([
  ['Printer not connected', true],
  ['Payment failed', true],
  ['KOT sent', false],
])('the card of the news "%s" says that something is wrong: %p', (title, failed) => {
  showToastSuccess({ title, priority: 'high' });
  expect(onScreen()?.failed).toBe(failed);
});
