/*
 * Checks that lists, records, pages, numbers and flags are found in the different shapes of a
 * reply, and what stands in when there is nothing to read.
 */
import { formatDecimal, readFlag, unwrapData, unwrapList, unwrapOne, unwrapPaginated } from './serverValues';

const LIST = [{ id: 1 }];

// An inner `data` that is not null hides the `items` beside it, even if it is no list.
it.each([
  [LIST, LIST],
  [{ data: LIST }, LIST],
  [{ data: null, items: LIST }, LIST],
  [{ data: { items: LIST } }, LIST],
  [{ data: { data: {}, items: LIST } }, []],
  [7, []],
  [null, []],
])('finds the list in %j', (body, list) => {
  expect(unwrapList(body)).toEqual(list);
});

// An inner `data` of null leaves the record around it standing; a list is no record, so the whole
// body comes back.
it.each([
  [{ data: { data: { id: 1 } } }, { id: 1 }],
  [{ data: { id: 1, data: null } }, { id: 1, data: null }],
  [{ data: LIST }, { data: LIST }],
  ['text', null],
])('finds the record in %j', (body, record) => {
  expect(unwrapOne(body)).toEqual(record);
});

it('reads pages, with or without their counts', () => {
  expect(unwrapPaginated({ data: [1, 2, 3] }, 2)).toEqual({ items: [1, 2, 3], page: 2, pages: 1, total: 3 });
  const counts = { page: '2', pages: '5', total: '90' };
  expect(unwrapPaginated({ data: { items: [], pagination: counts } })).toMatchObject({
    page: 2,
    pages: 5,
    total: 90,
  });
  // Zero counts as data; null or undefined would give the body itself.
  expect(unwrapData({ data: 0 })).toBe(0);
  expect(unwrapData({ name: 'x' })).toEqual({ name: 'x' });
});

it('reads numbers and flags however they are sent', () => {
  const amounts = [{ $numberDecimal: '12.50' }, '7.5', 7, 'abc', '', Number.NaN, true, null];
  expect(amounts.map(formatDecimal)).toEqual([12.5, 7.5, 7, 0, 0, 0, 0, 0]);
  // Flags ignore case but are not trimmed, so ' true' is none.
  const flags = [true, 1, 'TRUE', 0, 'false', 2, ' true', null];
  expect(flags.map(readFlag)).toEqual([true, true, true, false, false, undefined, undefined, undefined]);
});
