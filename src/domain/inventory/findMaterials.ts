import type { RawMaterial } from './types';

function fits({ name, name_en, name_hi }: RawMaterial, text: string): boolean {
  return [name_en, name, name_hi].some((one) => one.toLowerCase().includes(text));
}

export function findMaterials(materials: readonly RawMaterial[], typed: string): readonly RawMaterial[] {
  const text = typed.trim().toLowerCase();
  return text ? materials.filter((material) => fits(material, text)) : materials;
}

export function filterMaterialsForPicker(
  materials: readonly RawMaterial[],
  typed: string,
  chosen: ReadonlySet<string>,
): readonly RawMaterial[] {
  const offered = findMaterials(materials, typed).filter(({ _id }) => !chosen.has(_id));
  return offered.slice(0, typed.trim() ? 20 : 12);
}
