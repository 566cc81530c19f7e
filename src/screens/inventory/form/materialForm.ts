/*
 * Translates between an ingredient and the input of its form. formOf fills the form, newMaterialOf
 * builds the full record for creating, and changesOf a partial one for updating. Quantities stay
 * text while they are edited and become numbers when a request is built.
 */
import { readQuantity } from '@/domain/inventory/quantities';
import { materialAccuracyLabel } from '@/domain/inventory/stockRules';
import type { MaterialAccuracy, NewRawMaterial, RawMaterial } from '@/domain/inventory/types';

export interface MaterialForm {
  name: string;
  nameHi: string;
  category: string;
  unit: string;
  openingStock: string;
  minimum: string;
  allowAutoBlock: boolean;
  accuracy: MaterialAccuracy;
}

/**
 * Leads from the names materialAccuracyLabel returns to the values that are saved, for example
 * from exact to strict.
 */
const ACCURACY = { ignore: 'ignore', approx: 'approximate', exact: 'strict' } as const;

/**
 * Without a material this gives the defaults of a new ingredient. The || replaces empty texts too,
 * whereas ?? keeps an allowAutoBlock of false and a minimum of 0.
 */
export const formOf = (material?: RawMaterial): MaterialForm => ({
  name: material?.name_en || material?.name || '',
  nameHi: material?.name_hi ?? '',
  category: material?.category || 'KITCHEN',
  unit: material?.unit || 'kg',
  openingStock: '0',
  minimum: String(material?.minThreshold ?? 0),
  allowAutoBlock: material?.allowAutoBlock ?? true,
  accuracy: ACCURACY[materialAccuracyLabel(material?.accuracyType ?? '')],
});

export const unitOf = ({ unit }: Pick<MaterialForm, 'unit'>) => unit.trim() || 'kg';

/**
 * The form's save has refused unreadable numbers before this runs, so the fallback to 0 serves an
 * opening stock left empty. A negative opening stock is raised to 0, and an empty nameHi is left
 * out.
 */
export function newMaterialOf(form: MaterialForm): NewRawMaterial {
  const name = form.name.trim();
  const name_hi = form.nameHi.trim();
  return {
    name,
    name_en: name,
    ...(name_hi && { name_hi }),
    category: form.category,
    unit: unitOf(form),
    minThreshold: readQuantity(form.minimum) ?? 0,
    allowAutoBlock: form.allowAutoBlock,
    accuracyType: form.accuracy,
    ingredientType: 'measured',
    currentStock: Math.max(0, readQuantity(form.openingStock) ?? 0),
  };
}

/**
 * Tests for undefined rather than falsy values, so switching auto-block off or clearing a text
 * still counts as a change. A cleared nameHi is sent as an empty text, which overwrites the old
 * one.
 */
export function changesOf(changed: Partial<MaterialForm>): Partial<RawMaterial> {
  const { name, nameHi, category, unit, minimum, allowAutoBlock, accuracy } = changed;
  return {
    ...(name !== undefined && { name: name.trim(), name_en: name.trim() }),
    ...(nameHi !== undefined && { name_hi: nameHi.trim() }),
    ...(category !== undefined && { category }),
    ...(unit !== undefined && { unit: unitOf({ unit }) }),
    ...(minimum !== undefined && { minThreshold: readQuantity(minimum) ?? 0 }),
    ...(allowAutoBlock !== undefined && { allowAutoBlock }),
    ...(accuracy !== undefined && { accuracyType: accuracy }),
  };
}
