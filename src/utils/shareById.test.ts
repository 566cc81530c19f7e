/*
 * Checks that equal parts of new data are replaced by the old objects themselves, which toBe tells
 * apart from mere copies.
 */
import { shareById } from './shareById';

const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value));

test('keeps equal records by their id, also when a new one moves them', () => {
  const before = {
    total: 2,
    rows: [
      { _id: 'a', lines: [{ n: 1 }, { n: 2 }] },
      { _id: 'b', lines: [] },
    ],
  };
  expect(shareById(before, copy(before))).toBe(before);

  const next = copy(before);
  next.rows.unshift({ _id: 'new', lines: [] });
  // After the unshift, record 'a' stands at place 1, so this changes its second line.
  next.rows[1]!.lines[1]!.n = 3;
  const shared = shareById(before, next);
  expect(shared).toEqual(next);
  // Inside the changed record, the untouched line is still the old object.
  expect(shared.rows[1]?.lines[0]).toBe(before.rows[0]?.lines[0]);
  expect(shared.rows[2]).toBe(before.rows[1]);
});

test('notices fields that are gone, lists that became shorter and values of another kind', () => {
  expect(shareById({ a: 1, b: undefined }, { a: 1 })).toEqual({ a: 1 });
  expect(shareById([1, 2], [1])).toEqual([1]);
  // Both sides have one name and read as undefined, so only asking whether the name exists shows
  // the difference; toStrictEqual sees it too.
  expect(shareById({ a: undefined }, { b: undefined })).toStrictEqual({ b: undefined });
  const at = new Date(1);
  expect(shareById({ at: new Date(0) }, { at }).at).toBe(at);
  expect(shareById(undefined, [])).toEqual([]);
});
