import { blankCustomer } from '../customers/arise';
import { blankDish } from '../menu/blankDish';
import { blankOrder } from '../orders/record';
import { blankMaterial } from '../stock/blankMaterial';
import { blankTable } from '../tables/blankTable';
import { localDate } from './time';
import type { World } from './world';

/** A test lays only what it is about; the rest of such a record is as usual. */
export function blankRecord(world: World, collection: string): object {
  const blanks: Record<string, object> = {
    customers: blankCustomer,
    dishes: blankDish,
    materials: blankMaterial,
    orders: { ...blankOrder(), businessDate: localDate(world.now()) },
    tables: blankTable,
  };
  return blanks[collection] ?? {};
}
