import { menuAPI } from '@/domain/menu/api';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { rawMaterialAPI } from './api';
import { determineIngredientType, generateIngredientsFromMenu, initialStock } from './generateFromMenu';
import { readSuggestion } from './librarySuggestion';
import { readMaterial } from './readMaterial';

jest.mock('@/server/session/accountStamp', () => ({
  ...jest.requireActual('@/server/session/accountStamp'),
  currentAccountStamp: jest.fn(),
}));

const here = { userId: 'u', restaurantId: 'ours', apiBase: '' };

test.each([
  ['kg', 'Paneer', 'measured', 5, 10],
  ['Kilograms', 'Paneer', 'measured', 5, 10],
  ['litres', 'Milk', 'measured', 5, 10],
  ['g', 'Pecan nuts', 'measured', 1000, 100],
  ['ml', 'Jarlsberg sauce', 'measured', 5000, 500],
  ['ml', 'Cola Can', 'countable', 50, 5],
  ['g', 'Cornflakes, 2 boxes', 'countable', 50, 5],
  ['pc', 'Lemon', 'countable', 50, 5],
  ['bunch', 'Coriander', 'measured', 1000, 100],
])('of "%s" of %s: %s, %d in stock, %d at least', (unit, name, type, currentStock, minThreshold) => {
  const found = determineIngredientType(unit, name);
  expect([found, initialStock(unit, found)]).toEqual([type, { currentStock, minThreshold }]);
});

describe('a run', () => {
  let suggestions: Record<string, object[] | Error>;
  const created: string[] = [];
  beforeEach(() => {
    created.length = 0;
    jest.mocked(currentAccountStamp).mockReturnValue(here);
    jest.spyOn(menuAPI, 'getIngredientSuggestions').mockImplementation(async (id) => {
      const found = suggestions[id];
      if (found instanceof Error) throw found;
      return { data: { data: { ingredients: found } } } as never;
    });
    jest.spyOn(rawMaterialAPI, 'getRawMaterials').mockResolvedValue([readMaterial({ name: 'onion' })]);
    jest.spyOn(rawMaterialAPI, 'createRawMaterial').mockImplementation(async ({ name }) => {
      created.push(name);
      // Somebody of another restaurant signs in.
      if (name === 'Mint')
        jest.mocked(currentAccountStamp).mockReturnValue({ ...here, restaurantId: 'theirs' });
      return {} as never;
    });
  });
  const dishesWant = (wanted: typeof suggestions) => {
    suggestions = wanted;
    const data = Object.keys(wanted).map((_id) => ({ _id }));
    jest.spyOn(menuAPI, 'getMenuItems').mockResolvedValue({ data } as never);
  };

  test('makes what is missing once, and goes on where a dish has no answer', async () => {
    const kg = { unit: 'kg' };
    dishesWant({
      a: [{ name: 'Tomato', ...kg }, { name: 'Onion', ...kg }, { name: 'Salt' }],
      b: new Error('No answer'),
      c: [{ name: 'tomato', unit: 'g' }],
    });
    const { total, created: texts } = await generateIngredientsFromMenu(() => undefined);
    expect([total, texts, created]).toEqual([3, ['Tomato (kg)'], ['Tomato']]);
  });

  test('fails where nothing answers', async () => {
    dishesWant({ a: new Error('No answer') });
    await expect(generateIngredientsFromMenu(() => undefined)).rejects.toThrow('No answer');
  });

  test('ends with the session', async () => {
    dishesWant({ a: ['Mint', 'Basil'].map((name) => ({ name, unit: 'g' })) });
    await generateIngredientsFromMenu(() => undefined);
    expect(created).toEqual(['Mint']);
  });
});

test.each([
  ['Aluminium Foil', { libraryKey: 'oil', name: 'Oil' }, false],
  ['Mustard oil', { libraryKey: 'oil', name: 'Oil' }, true],
  ['tom', { libraryKey: 'tomato', name: 'Tomato' }, true],
  ['Tomato', null, false],
  ['Tomato', { success: true, data: null }, false],
])('the library on "%s": %j', (typed, reply, isMatch) => {
  expect(readSuggestion(reply, typed) !== null).toBe(isMatch);
});
