/*
 * Checks how the dish form turns a dish into typed texts and back into values, including its
 * faults, defaults and places.
 */
import {
  assumedOf,
  changesOf,
  faultOf,
  formFromItem,
  NEW_ITEM,
  saveInputOf,
  stepPlace,
} from './menuItemForm';

/**
 * A valid form on which the cases build. The spaces around the name are there to show that saving
 * trims it.
 */
const tea = { ...NEW_ITEM, name: ' Tea ', price: '20', category: 'Drinks' };

// Each case replaces one field of the valid form. A price of 0 is allowed, but a comma is not.
test.each([
  [{}, null],
  [{ price: '0' }, null],
  [{ name: ' ' }, 'requiredFields'],
  [{ category: '' }, 'requiredFields'],
  [{ price: '' }, 'requiredFields'],
  [{ price: '9,50' }, 'invalidPrice'],
  [{ price: '-1' }, 'invalidPrice'],
])('with %j the fault is %s', (typed, fault) => expect(faultOf({ ...tea, ...typed })).toBe(fault));

test('what was left empty is saved as usual', () => {
  expect(saveInputOf({ ...tea, prepTime: '', sortOrder: '', isVeg: null })).toEqual({
    name: 'Tea',
    price: 20,
    category: 'Drinks',
    prepTime: 15,
    sortOrder: 0,
    isVeg: null,
    isAvailable: true,
  });
});

test('a dish keeps all that the form did not change, its pinned place too', () => {
  const form = formFromItem({ _id: 'd1', name: 'Tea', price: '20', sortOrder: -2, isPureVeg: true });
  expect(form).toMatchObject({ price: '20', category: 'Uncategorized', isVeg: true, sortOrder: '-2' });
  // A dish without a place is shown at 100, while a place the user left empty is saved as 0.
  expect(formFromItem({ _id: 'd1' }).sortOrder).toBe('100');
  expect([assumedOf({}), assumedOf({ prepTime: 5, sortOrder: 100 })]).toEqual([
    ['prepTime', 'sortOrder'],
    [],
  ]);
  // `sortOrder` is not among the changed fields, so the pinned -2 is not sent. The emptied
  // `prepTime` is sent as 15.
  expect(changesOf({ ...form, price: '25', prepTime: '' }, { price: '25', prepTime: '' })).toEqual({
    price: 25,
    prepTime: 15,
  });
});

// A step never leads below 1: "-3" plus 1 would be -2, so it gives "1". Empty text counts as 0,
// and text that is no number as 100.
test.each([
  ['5', -1, '4'],
  ['1', -1, '1'],
  ['', 1, '1'],
  ['-3', 1, '1'],
  ['x', 1, '101'],
] as const)('from "%s" a step of %d leads to %s', (text, step, place) =>
  expect(stepPlace(text, step)).toBe(place),
);
