/*
 * Holds the tax codes and the library of everyday ingredients as compact tables, and turns them
 * into records of the world. `seedCatalogue` files both under the shared id `everyone`, and the
 * two readers ask for that same id, so each restaurant sees the same lists. The readers find
 * nothing until the seeding has run. Tax rates stand in both tables independently: changing one
 * leaves the other as it is.
 */
import { seedId } from '../core/seeding';
import type { World } from '../core/world';
import type { HsnCode, LibraryItem } from './types';

/** No restaurant's id: every restaurant reads the library. */
const everyone = '';

/**
 * Ids follow the position in this list, so a code added in the middle shifts the ids of those
 * after it.
 */
const hsnCodes: [hsnCode: string, name: string, gstPercent: number, description: string][] = [
  ['0406', 'Cheese and paneer', 5, 'Paneer and chhena, packed and labelled; loose paneer is free of tax'],
  ['0401', 'Milk', 0, 'Fresh or pasteurised milk and cream, not concentrated and without sugar'],
  ['0405', 'Butter', 12, 'Butter, ghee and dairy spreads'],
  ['0702', 'Tomatoes', 0, 'Fresh or chilled'],
  ['0703', 'Onions', 0, 'Onions, shallots, garlic and leeks, fresh or chilled'],
  ['1006', 'Rice', 5, 'Rice in labelled packs of up to 25 kg, basmati included'],
  ['0713', 'Pulses', 0, 'Dried lentils, gram, peas and beans, skinned or split'],
  ['1512', 'Sunflower oil', 5, 'Sunflower, safflower and cotton-seed oil, refined or not'],
  ['0902', 'Tea', 5, 'Black and green tea, flavoured too'],
  ['1701', 'Sugar', 5, 'Cane or beet sugar; jaggery has a code of its own'],
  ['0207', 'Poultry', 0, 'Fresh or chilled meat of chickens, ducks and turkeys'],
  ['2202', 'Soft drinks', 28, 'Water with sugar or flavour, with or without gas'],
];

/** Category | unit | storage place | items as "name, GST, HSN code, reorder level". */
const library: [category: string, unit: LibraryItem['unitCode'], storage: string, items: string][] = [
  [
    'VEG Vegetables',
    'KG',
    'COLD',
    `Tomato, 0, 0702, 10; Onion, 0, 0703, 15; Potato, 0, 0701, 15; Garlic, 0, 0703, 2; Ginger, 0, 0910, 2;
     Green Chilli, 0, 0709, 1; Coriander, 0, 0709, 1`,
  ],
  ['VEG Vegetables', 'PCS', 'COLD', 'Lemon, 0, 0805, 40; Coconut, 0, 0801, 10'],
  [
    'DAIRY Dairy',
    'KG',
    'COLD',
    'Paneer, 5, 0406, 10; Butter, 12, 0405, 2; Ghee, 12, 0405, 3; Curd, 5, 0403, 5',
  ],
  ['DAIRY Dairy', 'LTR', 'COLD', 'Milk, 0, 0401, 10; Cream, 5, 0401, 2'],
  [
    'SPP Spices',
    'GM',
    'DRY',
    `Cumin, 5, 0909, 500; Turmeric, 5, 0910, 500; Red Chilli Powder, 5, 0904, 500; Garam Masala, 5, 0910, 500;
     Salt, 0, 2501, 2000`,
  ],
  [
    'GRN Grains',
    'KG',
    'DRY',
    `Basmati Rice, 5, 1006, 20; Urad Dal, 0, 0713, 6; Toor Dal, 0, 0713, 6; Chana Dal, 0, 0713, 5;
     Wheat Flour, 0, 1101, 20; Maida, 0, 1101, 10; Besan, 0, 1106, 5; Cashew, 5, 0801, 2`,
  ],
  ['GRN Grains', 'GM', 'DRY', 'Sugar, 5, 1701, 4000'],
  ['OIL Oils', 'LTR', 'DRY', 'Sunflower Oil, 5, 1512, 10; Oil, 5, 1512, 10'],
  ['MEAT Meat', 'KG', 'FREEZER', 'Chicken, 0, 0207, 8; Mutton, 0, 0204, 5; Prawns, 0, 0306, 3'],
  ['MEAT Meat', 'PCS', 'COLD', 'Eggs, 0, 0407, 60'],
  ['BEV Beverages', 'GM', 'DRY', 'Tea Leaves, 5, 0902, 1000; Coffee Powder, 5, 0901, 1000'],
  ['BEV Beverages', 'ML', 'FREEZER', 'Mango Pulp, 12, 2008, 2000'],
  ['PKG Packaging', 'PCS', 'DRY', 'Takeaway Box, 18, 4819, 200; Paper Napkin, 18, 4818, 500'],
];

export const libraryItems = (world: World): LibraryItem[] => world.library.all(everyone);
export const allHsnCodes = (world: World): HsnCode[] => world.hsnCodes.all(everyone);

export function seedCatalogue(world: World): void {
  hsnCodes.forEach(([hsnCode, name, gstPercent, description], index) => {
    world.hsnCodes.insert({
      _id: seedId('hsnCodes', index + 1),
      restaurantId: everyone,
      hsnCode,
      name,
      gstPercent,
      description,
    });
  });
  // Runs on across the groups: the seven vegetables in KG take 1 to 7, and Lemon, first of the
  // next group, takes 8. An item added in the middle shifts the ids of the later ones.
  let number = 0;
  for (const [category, unitCode, storageCode, items] of library) {
    // Only the first two words count, so "VEG Vegetables" works, but a category name of two words
    // would lose its second.
    const [categoryCode = '', categoryName = ''] = category.split(' ');
    for (const item of items.split(';')) {
      // "Green Chilli, 0, 0709, 1" becomes four texts. Trimming also removes the line breaks
      // inside the longer tables. A name can't contain a comma or a semicolon, as these separate
      // fields and items.
      const [name = '', gstPct, hsnCode = '', reorderLevel] = item.split(',').map((text) => text.trim());
      number += 1;
      // "Red Chilli Powder" gets the key "red-chilli-powder". Materials store this key as their
      // link to the item, so renaming an item here cuts existing links.
      world.library.insert({
        _id: seedId('library', number),
        restaurantId: everyone,
        libraryKey: name.toLowerCase().replaceAll(' ', '-'),
        name,
        categoryCode,
        categoryName,
        unitCode,
        gstPct: Number(gstPct),
        storageCode,
        hsnCode,
        reorderLevel: Number(reorderLevel),
      });
    }
  }
}
