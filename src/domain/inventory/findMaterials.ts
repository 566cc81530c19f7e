import type { RawMaterial } from './types';

/** Whether one of its names holds the text. */
function fits({ name, name_en, name_hi }: RawMaterial, text: string): boolean {
  return [name_en, name, name_hi].some((one) => one.toLowerCase().includes(text));
}

/** Those whose names, in either language, hold what was typed; in the same order. */
export function findMaterials(materials: readonly RawMaterial[], typed: string): readonly RawMaterial[] {
  const text = typed.trim().toLowerCase();
  return text ? materials.filter((material) => fits(material, text)) : materials;
}

/** What a picker offers: the first dozen, or 20 that a search has found, without those that are chosen already. */
export function filterMaterialsForPicker(
  materials: readonly RawMaterial[],
  typed: string,
  chosen: ReadonlySet<string>,
): readonly RawMaterial[] {
  const offered = findMaterials(materials, typed).filter(({ _id }) => !chosen.has(_id));
  return offered.slice(0, typed.trim() ? 20 : 12);
}
