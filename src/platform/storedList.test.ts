/*
 * Checks that a stored list survives overlapping changes, failures, other tabs and entries it
 * doesn't know. Texts are put straight into the sandbox's memory, or read from it, to compare what
 * the device holds with what the list returns.
 */
import { sandbox } from '@/platform/sandbox';
import { storedList } from './storedList';

interface Entry {
  id: number;
}

const KEY = 'list';
const stored = () => JSON.parse(sandbox.memory<string>('storage').get(KEY) ?? 'null');
const add = (id: number) => (items: readonly Entry[]) => [...items, { id }];

beforeEach(() => sandbox.reset());

it('loses nothing when changes overlap each other and the first reading', async () => {
  sandbox.memory('storage').set(KEY, '[{"id":1}]');
  const list = storedList<Entry>({ key: KEY });
  // All three start before the first reading is done; the list's queue runs them in turn, so the
  // second change builds on the result of the first.
  await Promise.all([list.load(), list.update(add(2)), list.update(add(3))]);
  expect(stored()).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }]);
  expect(await list.load()).toEqual(stored());
});

it('is there though the device was busy for a moment', async () => {
  sandbox.memory('storage').set(KEY, '[{"id":1}]');
  sandbox.fail('storage.getItem', 'Busy', 1);
  expect(await storedList<Entry>({ key: KEY }).load()).toEqual([{ id: 1 }]);
});

it('stays as the device has it when a change cannot be stored', async () => {
  const list = storedList<Entry>({ key: KEY, envelope: ['{"items":', '}'] });
  await list.update(add(1));
  sandbox.fail('storage.setItem', 'Full', 1);
  await expect(list.update(add(2))).rejects.toThrow('Full');
  // Two million letters exceed the limit of 1,500,000 bytes, so this change is refused before
  // storage is called.
  await expect(list.update((items) => [...items, { id: 3, text: 'x'.repeat(2_000_000) }])).rejects.toThrow(
    'long',
  );
  expect(await list.load()).toEqual([{ id: 1 }]);
  await list.update(add(4));
  expect(stored()).toEqual({ items: [{ id: 1 }, { id: 4 }] });
});

it('tells that the stored text is unreadable, instead of writing over it', async () => {
  sandbox.memory('storage').set(KEY, '{broken');
  const list = storedList<Entry>({ key: KEY });
  await expect(list.update(add(1))).rejects.toThrow();
  expect(sandbox.memory('storage').get(KEY)).toBe('{broken');
});

it('keeps what another tab has added', async () => {
  const [one, other] = [storedList<Entry>({ key: KEY }), storedList<Entry>({ key: KEY })];
  await one.update(add(1));
  await other.load();
  await one.update(add(2));
  // The other list still remembers only the first entry. Before a change it reads the text again,
  // finds it different from the one it knew and parses it anew.
  expect(await other.update(add(3))).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }]);
});

it('counts bytes, not characters, before the device takes what it cannot give back', async () => {
  const list = storedList<Entry & { note: string }>({ key: KEY });
  // The same number of characters both times: "a" takes one byte each and stays below the limit,
  // "च" takes three in UTF-8 and makes 3,000,000.
  const notes = (letter: string) => () => [{ id: 1, note: letter.repeat(1_000_000) }];
  await list.update(notes('a'));
  await expect(list.update(notes('च'))).rejects.toThrow('long');
});

it('keeps the entries of another version aside, and has them back with a version that knows them', async () => {
  const memory = sandbox.memory<string>('storage');
  memory.set(KEY, '[{"id":1},"odd",{"uid":7}]');
  const older = storedList<Entry>({ key: KEY, isEntry: (entry) => Object.hasOwn(Object(entry), 'id') });
  expect(await older.load()).toEqual([{ id: 1 }]);
  // Loading alone writes nothing. This change stores the list and, under a second key, "odd" and
  // the entry with the uid.
  await older.update(add(2));
  expect(stored()).toEqual([{ id: 1 }, { id: 2 }]);

  const newer = storedList<object>({ key: KEY, isEntry: (entry) => typeof entry === 'object' });
  // Entries that come back stand before those of the list, so slice(1) below drops the one with
  // the uid for good.
  expect(await newer.load()).toEqual([{ uid: 7 }, { id: 1 }, { id: 2 }]);
  await newer.update((items) => items.slice(1));
  expect(stored()).toEqual([{ id: 1 }, { id: 2 }]);
  // "odd" is still kept aside and joins the two stored entries.
  expect(await storedList<object>({ key: KEY, isEntry: () => true }).load()).toHaveLength(3);

  memory.set(KEY, '[{"id":1');
  const half = storedList<Entry>({ key: KEY, isEntry: (entry) => Object.hasOwn(Object(entry), 'id') });
  // With isEntry, a broken text counts as one unknown entry: it is put aside and the list starts
  // empty.
  await half.update(add(3));
  expect(stored()).toEqual([{ id: 3 }]);
});
