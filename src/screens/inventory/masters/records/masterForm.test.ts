/*
 * Checks the way of a master record from the server's data to form texts, back to a request body,
 * and to the line shown in lists. The fields come from the real kind configs, so a change to a
 * kind's fields, their order or their first choices can break these tests.
 */
import { getMasterConfig } from '@/domain/inventory/masters/kinds';
import { readMaster } from '@/domain/inventory/masters/readRecords';
import { findFault, formToPayload, initialValues, recordToForm } from './masterForm';
import { masterMeta } from './masterMeta';

const fieldsOf = (type: string) => getMasterConfig(type)!.fields;

// A null code must become an empty text and not the word "null", and a decimal loses its trailing
// zero: 2.50 reads '2.5'.
test('a form begins with what the server has, however it is sent, else with the first choices', () => {
  const record = readMaster('units', {
    _id: 'kg',
    name: 'Kilogram',
    code: null,
    unitType: 'crates',
    conversionRatio: { $numberDecimal: '2.50' },
    allowDecimals: 0,
  });
  expect(recordToForm(record, fieldsOf('units'))).toEqual({
    name: 'Kilogram',
    code: '',
    unitType: 'crates',
    conversionRatio: '2.5',
    allowDecimals: 'false',
  });
  // Without a record, a select starts at its first choice and a switch starts on.
  const fresh = initialValues(fieldsOf('units'));
  expect(fresh).toMatchObject({ name: '', unitType: 'weight', allowDecimals: 'true' });
  // A rate of 0 is a real value and must not turn into an empty field.
  const free = readMaster('tax-groups', { _id: 'free', name: 'Free', taxPercent: 0 });
  expect(recordToForm(free, fieldsOf('tax-groups')).taxPercent).toBe('0');
});

// Only the given keys may come out, as an update sends just the changes. A decimal comma is read
// like a point, and an emptied number stays '' and does not become 0.
test.each([
  [{ taxPercent: ' 18 ' }, { taxPercent: 18 }],
  [
    { taxPercent: '7,5', cgstPercent: '' },
    { taxPercent: 7.5, cgstPercent: '' },
  ],
  [{ name: ' GST ' }, { name: 'GST' }],
])('%j is sent as %j', (typed, body) => {
  expect(formToPayload(typed, fieldsOf('tax-groups'))).toEqual(body);
});

// The first row has two faults: a missing field is reported before an unreadable number. In the
// last row '0' counts as filled in, and an empty optional number is fine.
test.each([
  [{ name: ' ', taxPercent: '..' }, 'missing', 'name'],
  [{ name: 'GST', taxPercent: '' }, 'missing', 'taxPercent'],
  [{ name: 'GST', taxPercent: '..' }, 'noNumber', 'taxPercent'],
  [{ name: 'GST', taxPercent: '5', cgstPercent: 'half' }, 'noNumber', 'cgstPercent'],
  [{ name: 'GST', taxPercent: '0', cgstPercent: '' }, undefined, undefined],
])('%j: %s %s', (typed, kind, field) => {
  const fault = findFault(typed, fieldsOf('tax-groups'));
  expect([fault?.kind, fault?.field.key]).toEqual([kind, field]);
});

// Zero rates must show, while an empty code leaves no separator behind. The description of a brand
// is not part of the line, so the last row is empty.
test.each([
  ['units', { code: 'KG', unitType: 'weight' }, 'KG · weight'],
  ['tax-groups', { taxPercent: 0 }, 'GST 0%'],
  ['purchase-terms', { days: '7' }, '7 days'],
  ['categories', { code: 'VEG', defaultGstPct: 0 }, 'VEG · Default 0% GST'],
  ['brands', { code: '', description: 'Oils' }, ''],
])('a record of %s with %j reads "%s"', (type, sent, meta) => {
  expect(masterMeta(type, readMaster(type, sent))).toBe(meta);
});
