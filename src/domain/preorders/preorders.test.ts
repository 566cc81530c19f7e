import { fulfillmentTypeLabel, isValidPreorderPhone, normalizePhoneDigits } from './fulfillment';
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
  expect(['+91 98765-43210', '098765 43210', '987654321'].map(normalizePhoneDigits)).toEqual([
    '9876543210',
    '9876543210',
    '987654321',
  ]);
  expect(['+91 98765-43210', '987654321'].map(isValidPreorderPhone)).toEqual([true, false]);
});

const at = (text: string) => new Date(`2026-03-05T${text}:00`);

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
  const confirm = (choice: ScheduleChoice) => {
    const time = chosenTime(options, choice);
    return time && confirmedTimeIso(time, now);
  };
  const noon = { hour: 12, minute: 0, period: 'PM' } as const;
  expect(confirm({ ...noon, dayKey: '2026-03-06' })).toBe(new Date(2026, 2, 6, 12).toISOString());
  expect(confirm({ ...noon, dayKey: '2026-03-05', period: 'AM' })).toBe(at('13:01').toISOString());
  expect(confirm({ ...noon, dayKey: '2026-03-19' })).toBeNull();
});
