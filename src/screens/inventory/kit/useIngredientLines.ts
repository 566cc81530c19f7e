import { useEffect, useState } from 'react';
import { useRawMaterials } from '@/domain/inventory/materials';
import type { RawMaterial } from '@/domain/inventory/types';
import { isSecondTap } from '@/platform/secondTap';

interface Kind<Line> {
  /** The ingredient's id. */
  idOf: (line: Line) => string;
  lineOf: (material: RawMaterial, suggestedQuantity?: number) => Line;
}

/** The lines of a recipe, order or bill while it is written, the newest first. No ingredient has two. */
export function useIngredientLines<Line>(
  { idOf, lineOf }: Kind<Line>,
  start: () => readonly Line[] = () => [],
) {
  const [lines, setLines] = useState(start);
  const { data: materials, dataUpdatedAt, refetch } = useRawMaterials();
  const isMissing = (id: string) => materials?.every(({ _id }) => _id !== id) === true;
  // A colleague may have made an ingredient since the list was read.
  const [startedAtMs] = useState(Date.now);
  const isOld = dataUpdatedAt < startedAtMs;
  const isUnsure = isOld && lines.some((line) => isMissing(idOf(line)));
  useEffect(() => {
    if (isUnsure) void refetch({ cancelRefetch: false });
  }, [isUnsure, refetch]);
  return {
    lines,
    chosen: new Set(lines.map(idOf)),
    /** Whether somebody has deleted the ingredient meanwhile: the server then refuses the whole recipe or order. */
    isDeleted: (id: string) => !isOld && isMissing(id),
    add: (added: readonly { material: RawMaterial; suggestedQuantity?: number }[]) =>
      setLines((before) => {
        const known = new Set(before.map(idOf));
        const fresh = added.filter(({ material }) => !known.has(material._id));
        const first = fresh.map(({ material, suggestedQuantity }) => lineOf(material, suggestedQuantity));
        return [...first.reverse(), ...before];
      }),
    change: (id: string, part: Partial<Line>) =>
      setLines((before) => before.map((line) => (idOf(line) === id ? { ...line, ...part } : line))),
    remove: (id: string) => {
      // The second tap of a double tap would remove the next line, which has moved up under the finger.
      if (!isSecondTap()) setLines((before) => before.filter((line) => idOf(line) !== id));
    },
  };
}
