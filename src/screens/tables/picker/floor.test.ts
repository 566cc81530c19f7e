import { keepSameParts } from '@/domain/tables/keepSameParts';
import { tileFactsOf } from '@/domain/tables/tableRows';
import type { TableRow } from '@/domain/tables/types';
import { type FloorItem, layOut, type SeatFilter, sectionsOf, sortTables } from './floor';

const table = (tableNumber: string, more?: Partial<TableRow>): TableRow => ({
  _id: tableNumber,
  tableNumber,
  capacity: 4,
  ...more,
});

test('tables stand in the order of their numbers, names without one behind them', () => {
  const rows = ['T10', 'Patio', '12A', 't2', 'G10', 'Bar', '3', 'G9'].map((number) => table(number));
  const sorted = sortTables(rows).map(({ tableNumber }) => tableNumber);
  expect(sorted).toEqual(['t2', '3', 'T10', '12A', 'Bar', 'G9', 'G10', 'Patio']);
});

test('floors with a number come first, tables out of use come only while their order runs', () => {
  const rows = [
    table('1', { section: '2' }),
    table('2', { section: 'Patio' }),
    table('3', { section: '1' }),
    table('4'),
    table('5', { section: 'Roof', isActive: false }),
    table('6', { section: 'Yard', isActive: false, currentOrder: { _id: 'unpaid', status: 'served' } }),
  ];
  expect(sectionsOf(rows, 'all', 'Main floor').map(({ title }) => title)).toEqual([
    '1',
    '2',
    'Patio',
    'Main floor',
    'Yard',
  ]);
});

test('seats are counted whatever the server sends them as', () => {
  const rows = [2, 3, 4, 8].map((capacity) => table(`for ${capacity}`, { capacity }));
  rows.push(table('for four', { capacity: '4' as unknown as number }));
  const found = (seats: SeatFilter) =>
    sectionsOf(rows, seats, '').flatMap((section) => section.rows.map(({ _id }) => _id));
  expect([found(2), found(4), found(6), found('all').length]).toEqual([
    ['for 2'],
    ['for 4', 'for four'],
    ['for 8'],
    5,
  ]);
});

test('what happens at one table leaves the rows of all others as they are drawn', () => {
  const sameParts = keepSameParts<FloorItem[]>();
  const draw = (rows: TableRow[]) =>
    sameParts(
      layOut(sectionsOf(rows, 'all', 'Main floor'), {
        ...tileFactsOf(rows, []),
        columns: 3,
        selectedId: '',
        reprintBusyId: '',
        summarize: () => '',
      }),
    );
  const rows = Array.from({ length: 60 }, (_, place) =>
    table(String(place), { currentOrder: { _id: `order ${place}`, status: 'confirmed', totalAmount: 100 } }),
  );
  const before = draw(rows);
  const after = draw(
    structuredClone(rows).map((row) =>
      row._id === '7' ? { ...row, currentOrder: { _id: 'order 7', status: 'ready', totalAmount: 120 } } : row,
    ),
  );
  expect(after.flatMap((item, place) => (item === before[place] ? [] : [item.id]))).toEqual(['Main floor:6']);
});
