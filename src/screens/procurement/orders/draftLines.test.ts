/*
 * Checks how a typed quantity is turned into the ingredient's own unit, and that switching the
 * entry unit keeps the amount.
 */
import { findEntryUnit } from '@/domain/inventory/units';
import { inEntryUnit, lineBaseQuantity } from './draftLines';

/**
 * Only quantity and units matter here; the material is a filler.
 */
const line = (orderedQuantity: string, unit: string, entryUnitKey: string) => ({
  materialId: 'm',
  name: 'Saffron',
  unit,
  orderedQuantity,
  entryUnitKey,
});

// For example, 250 typed in g for stock kept in kg gives 250 × 0.001 = 0.25. An empty field is 0,
// while words and negative numbers give null.
test.each([
  ['250', 'kg', 'g', 0.25],
  ['0.25', 'kg', 'g', 0.00025],
  ['1,5', 'kg', 'kg', 1.5],
  ['1,000', 'grams', 'grams', 1000],
  ['', 'kg', 'kg', 0],
  ['some', 'kg', 'kg', null],
  ['-2', 'kg', 'kg', null],
])('"%s", typed for %s in %s, is %s', (typed, unit, entryUnit, base) => {
  expect(lineBaseQuantity(line(typed, unit, entryUnit))).toBe(base);
});

// 12.5 g becomes 0.0125 kg and then 12.5 again, without rounding residue. Unreadable text is kept
// as typed.
test('a change of unit changes no amount', () => {
  const grams = inEntryUnit(line('12.5', 'kg', 'g'), findEntryUnit('kg', 'kg'));
  expect(grams).toMatchObject({ orderedQuantity: '0.0125', entryUnitKey: 'kg' });
  expect(inEntryUnit(grams, findEntryUnit('kg', 'g')).orderedQuantity).toBe('12.5');
  expect(inEntryUnit(line('some', 'kg', 'g'), findEntryUnit('kg', 'kg')).orderedQuantity).toBe('some');
});
