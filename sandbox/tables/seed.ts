/*
 * Lays out the sample tables of two restaurants. Each row is spread over a blank table, so it
 * names only what sets that table apart, and its position decides its id. New rows therefore
 * belong at the end.
 */
import { mainRestaurantId, otherRestaurantId, seedId } from '../core/seeding';
import type { World } from '../core/world';
import { blankTable } from './blankTable';
import type { Table } from './types';

type Sample = [
  tableNumber: string,
  section: string | null,
  capacity: number,
  shape?: Table['shape'],
  more?: Partial<Table>,
];

const servedBy = (name: string): Partial<Table> => ({ assignedStaff: [name] });

/** In the order of their ids. */
const tables: Sample[] = [
  ['1', 'Main Hall', 2, 'round', servedBy('Imran Shaikh')],
  ['2', 'Main Hall', 4, 'square'],
  ['3', 'Main Hall', 4, 'square'],
  ['4', 'Main Hall', 6, 'long'],
  ['5', 'Main Hall', 4],
  ['T6', 'Garden', 4],
  ['T7', 'Garden', 2, null, { status: 'reserved', reservedTime: '20:00' }],
  ['t8', 'Garden', 8, null, { status: 'cleaning', ...servedBy('Sunita Jadhav') }],
  ['9', 'Family Room', 6],
  ['10', 'Family Room', 10, 'long'],
  ['12A', null, 2, null, servedBy('गणेश मोरे')],
  ['Bar', null, 4],
  ['Old 13', null, 4, null, { isActive: false }],
];

/**
 * Numbers may repeat those of the main restaurant, as ids and restaurant differ.
 */
const others: Sample[] = [
  ['1', null, 4],
  ['2', null, 4],
];

export function seedTables(world: World): void {
  const lay = (restaurantId: string, firstId: number, samples: Sample[]) => {
    // A shape left out becomes null. `more` is applied last and wins over the columns and the
    // blank table.
    samples.forEach(([tableNumber, section, capacity, shape = null, more], index) => {
      world.tables.insert({
        ...blankTable,
        _id: seedId('tables', firstId + index),
        restaurantId,
        tableNumber,
        name: `Table ${tableNumber}`,
        section,
        capacity,
        shape,
        location: section ?? '',
        ...more,
      });
    });
  };
  lay(mainRestaurantId, 1, tables);
  // Starting at 101 keeps these ids apart from the main restaurant's, which run from 1.
  lay(otherRestaurantId, 101, others);
}
