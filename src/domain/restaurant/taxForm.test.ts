/*
 * Checks how typed tax and numbering fields turn into the settings that are sent and into the next
 * invoice number. The tests start from one stored restaurant and the form read from it, then lay
 * typed changes or other stored values over them. The functions under test are called directly,
 * without a store or a server.
 */
import type { RestaurantSettings } from '@/server/session/user';
import { gstModeWhenOn, isGstPercentAllowed, nextInvoiceNumber, taxChange, taxFormOf } from './taxForm';

const restaurant = {
  settings: {
    gstEnabled: true,
    gstMode: 'exclusive',
    defaultGstPercent: 5,
    invoicePrefix: 'INV',
    invoiceNumberFormat: 'sequential',
    invoiceSequenceStart: 1,
    nextBillNumber: 'INV-001063',
  },
};
const form = taxFormOf(restaurant);

// Tax switched on takes its mode and rate along; switched off it goes alone. '12,5' is read as
// 12.5 and halved into 6.25 and 6.25. An empty rate counts as 0 and falls back to 5, and a start
// of '0' is raised to 1.
test.each([
  [{}, {}],
  [
    { gstEnabled: true },
    {
      gstEnabled: true,
      gstMode: 'exclusive',
      gstInclusivePricing: false,
      defaultGstPercent: 5,
      cgstPercent: 2.5,
      sgstPercent: 2.5,
    },
  ],
  [{ gstEnabled: false }, { gstEnabled: false }],
  [{ gstMode: 'inclusive' }, { gstMode: 'inclusive', gstInclusivePricing: true }],
  [{ defaultGstPercent: '12,5' }, { defaultGstPercent: 12.5, cgstPercent: 6.25, sgstPercent: 6.25 }],
  [{ defaultGstPercent: '' }, { defaultGstPercent: 5, cgstPercent: 2.5, sgstPercent: 2.5 }],
  [
    { invoicePrefix: ' ab ', kotPrefix: ' ', invoiceSequenceStart: '0' },
    { invoicePrefix: 'AB', kotPrefix: 'KOT', invoiceSequenceStart: 1 },
  ],
] as const)('of %j only this is sent: %j', (changed, sent) => {
  // The changes are passed twice: the values come from the whole form, while the second argument
  // tells which members to send.
  expect(taxChange({ ...form, ...changed }, changed, restaurant)).toEqual(sent);
});

// The form's rate comes out as 5 while 0 is stored. This difference adds the rate though nothing
// was changed, but not while tax is off.
test('tax that guests pay without a stored rate is put into the books by the next save', () => {
  const rateless = { settings: { ...restaurant.settings, defaultGstPercent: 0 } };
  const rate = { defaultGstPercent: 5, cgstPercent: 2.5, sgstPercent: 2.5 };
  expect(taxChange(taxFormOf(rateless), {}, rateless)).toEqual(rate);
  const off = { settings: { ...rateless.settings, gstEnabled: false } };
  expect(taxChange(taxFormOf(off), {}, off)).toEqual({});
});

// '0,0' becomes 0 and fails as a typed 0 does. '18%' is not a number, so both comparisons are
// false. An empty text passes before it is read as a number.
test.each([
  ['-1', false],
  ['100.5', false],
  ['0', false],
  ['0,0', false],
  ['', true],
  ['28', true],
  ['18%', false],
])('a rate of "%s" is allowed: %s', (text, isAllowed) => {
  expect(isGstPercentAllowed(text)).toBe(isAllowed);
});

test('tax that is switched on again is charged as before, never as no tax', () => {
  const modeOf = (settings: RestaurantSettings) => gstModeWhenOn({ settings });
  expect([{ gstMode: 'inclusive' }, { gstMode: 'no_tax' }, {}].map(modeOf)).toEqual([
    'inclusive',
    'exclusive',
    'exclusive',
  ]);
});

// The digits at the end of 'INV-001063' give 1063, which differs from the stored start of 1, so
// the higher of 1063 and the typed start is taken. Where both are 900, the typed 7 counts even
// though it is lower. Without a number from the server, 0 is compared with the start of 1.
test.each([
  ['goes on from the written bills', {}, {}, 'INV-001063'],
  ['takes a typed start that is higher', { invoiceSequenceStart: '5000' }, {}, 'INV-005000'],
  ['keeps to the written bills under a lower one', { invoiceSequenceStart: '12' }, {}, 'INV-001063'],
  ['has the typed letters', { invoicePrefix: ' pune ' }, {}, 'PUNE-001063'],
  [
    'follows a start that no bill has reached',
    { invoiceSequenceStart: '7' },
    { invoiceSequenceStart: 900, nextBillNumber: 'INV-000900' },
    'INV-000007',
  ],
  ['counts from the start where the server tells none', {}, { nextBillNumber: undefined }, 'INV-000001'],
])('the next number %s', (_, typed, stored, number) => {
  const settings = { ...restaurant.settings, ...stored };
  expect(nextInvoiceNumber({ ...form, ...typed }, { settings })).toBe(number);
});
