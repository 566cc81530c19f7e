/** The digits that ids of the sample restaurants carry for their kind. */
const kinds = {
  restaurants: '01',
  users: '02',
  kitchens: '03',
  categories: '04',
  dishes: '05',
  tables: '06',
  orders: '07',
  businessDays: '08',
  customers: '09',
  reviews: '10',
  materials: '11',
  vendors: '12',
  purchases: '13',
  purchaseEntries: '14',
  mappings: '15',
  masters: '16',
  notifications: '17',
  printJobs: '18',
  movements: '19',
  kitchenPrinters: '20',
  holds: '21',
  devices: '22',
  library: '23',
  hsnCodes: '24',
} as const;

/** Dish 7 of the sample is "5a0500000000000000000007". */
export const seedId = (kind: keyof typeof kinds, number: number): string =>
  `5a${kinds[kind]}${String(number).padStart(20, '0')}`;

/** The id of something inside a sample record, such as a line of an order. */
export const partId = (kind: keyof typeof kinds, number: number, part: number): string =>
  seedId(kind, number * 10_000 + part);

/** The sample restaurant, and the other one that proves that restaurants are separate. */
export const mainRestaurantId = seedId('restaurants', 1);
export const otherRestaurantId = seedId('restaurants', 2);

/** Fractions from 0 to 1 that are the same in every run. */
export function fixedRandom(start = 1): () => number {
  let state = start;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
