/** Spellings that staff and imports use for the same unit. */
const spellings: Record<string, string> = {
  g: 'grams',
  gram: 'grams',
  kilogram: 'kg',
  kilograms: 'kg',
  l: 'liters',
  liter: 'liters',
  litre: 'liters',
  litres: 'liters',
  pc: 'pieces',
  pcs: 'pieces',
  piece: 'pieces',
};

/** The unit under its usual name; one that nobody knows stays as it is, in small letters. */
export function usualUnit(unit: string): string {
  const written = unit.trim().toLowerCase();
  return spellings[written] ?? written;
}
