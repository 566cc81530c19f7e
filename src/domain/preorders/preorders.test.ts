/*
 * Checks the pre-order rules on fixed moments of one day, 5 March 2026: labels and phone digits,
 * the schedule from preset to confirmed time, and the filtering, sorting and grouping of placed
 * orders. Each test but the last hands in its own `now`, so the real clock doesn't matter to it.
 * The last one sets the server's clock and reads it through the default argument.
 */
import { learnServerTime } from '@/server/session/serverClock';
import { tokenIssuedAt } from '@/testing/tokenIssuedAt';
import { localYmd } from '@/utils/calendar';
import { fulfillmentTypeLabel, isValidPreorderPhone, normalizePhoneDigits } from './fulfillment';
import {
  groupPreordersByDay,
  isPreorderToday,
  isPreorderUpcoming,
  sortPreordersBySchedule,
} from './placedPreOrders';
import {
  buildDayOptions,
  chosenTime,
  confirmedTimeIso,
  presetSchedule,
  type ScheduleChoice,
} from './schedule';

test('what a fulfilment is called, and which numbers count', () => {
  expect(['phone_order', '', 'else', null].map(fulfillmentTypeLabel)).toEqual([
    'Phone order',
    'Pre-order',
    'Pre-order',
    'Pre-order',
  ]);
  // The country code and the leading zero fall away because the digits are cut from the front.
  // Nine digits stay nine, which the validity check then rejects.
  expect(['+91 98765-43210', '098765 43210', '987654321'].map(normalizePhoneDigits)).toEqual([
    '9876543210',
    '9876543210',
    '987654321',
  ]);
  expect(['+91 98765-43210', '987654321'].map(isValidPreorderPhone)).toEqual([true, false]);
});

/**
 * Without an offset the text is read as local time, as the code under test reads hours and days,
 * so the results hold in any time zone.
 */
const at = (text: string) => new Date(`2026-03-05T${text}:00`);

// Minutes round down to a quarter: 10:50 plus 30 minutes is 11:20, so 11:15. 23:45 becomes 00:15
// of the next day, where hour 0 is written as 12 AM. An empty value counts as none, while 'soon'
// gives an invalid date and so null.
test.each<[string, Date, string | null, ScheduleChoice | null]>([
  [
    'half an hour ahead, rounded down',
    at('10:50'),
    null,
    { dayKey: '2026-03-05', hour: 11, minute: 15, period: 'AM' },
  ],
  ['across midnight', at('23:45'), '', { dayKey: '2026-03-06', hour: 12, minute: 15, period: 'AM' }],
  [
    'the time that is set',
    at('10:50'),
    '2026-04-01T12:59:00',
    { dayKey: '2026-04-01', hour: 12, minute: 45, period: 'PM' },
  ],
  ['no time', at('10:50'), 'soon', null],
])('the schedule begins with %s', (_what, now, value, choice) => {
  expect(presetSchedule(value, now)).toEqual(choice);
});

test('a choice becomes a time that has not passed', () => {
  const now = at('13:00');
  const options = buildDayOptions(14, now);
  expect(options.map(({ label }) => label).slice(0, 3)).toEqual(['Today', 'Tomorrow', 'Sat, 7 Mar']);
  // Goes the way of a confirmed choice; a day outside the options stops it with null before any
  // time is made.
  const confirm = (choice: ScheduleChoice) => {
    const time = chosenTime(options, choice);
    return time && confirmedTimeIso(time, now);
  };
  const noon = { hour: 12, minute: 0, period: 'PM' } as const;
  expect(confirm({ ...noon, dayKey: '2026-03-06' })).toBe(new Date(2026, 2, 6, 12).toISOString());
  // 12 AM is hour 0, thus midnight of today. That is before 13:00, so the result is one minute
  // from now.
  expect(confirm({ ...noon, dayKey: '2026-03-05', period: 'AM' })).toBe(at('13:01').toISOString());
  // Fourteen days from 5 March end on 18 March, so the 19th isn't offered.
  expect(confirm({ ...noon, dayKey: '2026-03-19' })).toBeNull();
});

test('placed pre-orders by day: of the device, with what is done only where it was asked for', () => {
  const now = at('13:00');
  const due = (_id: string, time: string | null, more = {}) => ({
    _id,
    scheduledAt: time && new Date(time).toISOString(),
    createdAt: '2026-03-01T10:00:00Z',
    ...more,
  });
  // At 13:00 the limit for upcoming orders is 12:00, which the orders of 11:59 and 12:01 lie on
  // either side of. The two at 20:00 share a due time, so their creation dates decide the order:
  // the newer, cancelled one comes first.
  const orders = [
    due('tomorrow', '2026-03-06T00:30:00'),
    due('missed', '2026-03-05T11:59:00'),
    due('late', '2026-03-05T12:01:00'),
    due('later', '2026-03-08T20:00:00'),
    due('handed over', '2026-03-05T20:00:00', { preOrderStatus: 'completed' }),
    due('cancelled', '2026-03-05T20:00:00', { status: 'Cancelled', createdAt: '2026-03-02T10:00:00Z' }),
    due('any time', null),
  ];
  const days = (keep: (order: (typeof orders)[number]) => boolean) =>
    groupPreordersByDay(sortPreordersBySchedule(orders.filter(keep)), now).map((day) => [
      day.title,
      ...day.orders.map(({ _id }) => _id),
    ]);
  expect(days((order) => isPreorderUpcoming(order, now))).toEqual([
    ['', 'any time'],
    ['Today', 'late'],
    ['Tomorrow', 'tomorrow'],
    ['Sunday, 8 Mar', 'later'],
  ]);
  // Closed and cancelled orders stay in, as this filter looks at the day alone. The order without
  // a time has no day and drops out.
  expect(days((order) => isPreorderToday(order, now))).toEqual([
    ['Today', 'missed', 'late', 'cancelled', 'handed over'],
  ]);
});

test('"Today" is the server’s, also on a tablet that is dated a day ahead', () => {
  const yesterday = Date.now() - 24 * 3_600_000;
  learnServerTime(tokenIssuedAt(yesterday));
  expect(buildDayOptions()[0]).toMatchObject({ label: 'Today', key: localYmd(new Date(yesterday)) });
});
