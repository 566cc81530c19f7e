import { menuAPI } from '@/domain/menu/api';
import { getServerMessage } from '@/server/http/errors';
import { writeOutcome } from '@/server/offline/writeOutcome';
import { currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { entityId } from '@/utils/ids';
import { isRecord, textOf, unwrapData, unwrapList } from '@/utils/serverValues';
import { rawMaterialAPI } from './api';
import { refreshStock } from './refreshStock';
import type { NewRawMaterial } from './types';
import { usualUnit } from './units';

export interface GenerateProgress {
  /** Dishes looked at so far. */
  current: number;
  total: number;
  /** "Paneer (kg)" */
  created: readonly string[];
  /** "Paneer — Already exists." */
  skipped: readonly string[];
}

export const NOTHING_GENERATED: GenerateProgress = { current: 0, total: 0, created: [], skipped: [] };

const COUNTED = ['pieces', 'nos', 'no', 'unit', 'units'];
/** Whole words only: "Pecan" is no can. */
const CONTAINER = /\b(?:bottle|can|packet|pack|jar|carton)s?\b|\bbox(?:es)?\b/i;

export const determineIngredientType = (unit: string, name: string): 'countable' | 'measured' =>
  COUNTED.includes(usualUnit(unit)) || CONTAINER.test(name) ? 'countable' : 'measured';

const OPENING: Record<string, number> = {
  grams: 1000,
  ml: 5000,
  milliliter: 5000,
  milliliters: 5000,
  kg: 5,
  liters: 5,
};

/** The opening stock and the minimum that an ingredient begins with. */
export function initialStock(unit: string, type: 'countable' | 'measured') {
  const currentStock = type === 'countable' ? 50 : (OPENING[usualUnit(unit)] ?? 1000);
  const least = type === 'countable' ? 5 : 10;
  return { currentStock, minThreshold: Math.max(least, Math.floor(currentStock / 10)) };
}

interface Suggested {
  name: string;
  unit: string;
}

async function suggestionsFor(dish: unknown): Promise<Suggested[]> {
  const found = unwrapData((await menuAPI.getIngredientSuggestions(entityId(dish))).data);
  const ingredients = isRecord(found) && Array.isArray(found.ingredients) ? found.ingredients : [];
  return ingredients
    .filter(isRecord)
    .map(({ name, unit }) => ({ name: textOf(name), unit: textOf(unit) }))
    .filter(({ name, unit }) => name && unit);
}

/**
 * Creates the ingredients that the dishes need and the restaurant lacks, one request at a time. It stops when the user signs
 * out: else it would create them in the restaurant of the next user.
 */
export async function generateIngredientsFromMenu(
  onProgress: (progress: GenerateProgress) => void,
): Promise<GenerateProgress> {
  const account = currentAccountStamp();
  const isOver = () => !isSameAccount(account, currentAccountStamp());
  let progress = NOTHING_GENERATED;
  const report = (part: Partial<GenerateProgress>) => {
    progress = { ...progress, ...part };
    onProgress(progress);
  };
  report({});

  const dishes = unwrapList((await menuAPI.getMenuItems({ limit: 1000, pos: '0' })).data);
  if (dishes.length === 0) throw new Error('No menu items found. Add menu items first.');
  report({ total: dishes.length });
  const known = new Set((await rawMaterialAPI.getRawMaterials()).map(({ name }) => name.toLowerCase()));

  const planned: Suggested[] = [];
  let answers = 0;
  let failure: unknown;
  for (const [place, dish] of dishes.entries()) {
    if (isOver()) return progress;
    report({ current: place + 1 });
    if (!entityId(dish)) continue;
    const suggested = await suggestionsFor(dish).catch((error: unknown) => {
      failure = error;
      return null;
    });
    if (suggested) answers += 1;
    for (const one of suggested ?? []) {
      const name = one.name.toLowerCase();
      if (!known.has(name)) planned.push(one);
      known.add(name);
    }
  }
  // Requests for some dishes may fail. If all have failed, say so: "0 created" would look like a result.
  if (answers === 0 && failure) throw failure;

  for (const { name, unit } of planned) {
    if (isOver()) return progress;
    const ingredientType = determineIngredientType(unit, name);
    const body: NewRawMaterial = {
      name,
      unit,
      category: 'KITCHEN',
      ingredientType,
      ...initialStock(unit, ingredientType),
      allowAutoBlock: true,
    };
    const result = await writeOutcome(rawMaterialAPI.createRawMaterial(body));
    if (result.outcome === 'failed') {
      const reason = getServerMessage(result.error) || 'Failed';
      report({ skipped: [...progress.skipped, `${name} — ${reason}`] });
    } else {
      report({ created: [...progress.created, `${name} (${unit})`] });
    }
  }
  if (progress.created.length > 0) refreshStock();
  return progress;
}
