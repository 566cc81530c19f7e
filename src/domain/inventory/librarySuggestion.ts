import { queryOptions, useQuery } from '@tanstack/react-query';
import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { formatDecimal, isRecord, readText, textOf, unwrapOne } from '@/utils/serverValues';
import type { MaterialCategory } from './types';

/** What the master library knows of an ingredient. */
export interface MasterLibrarySuggestion {
  libraryKey: string;
  name: string;
  /** "GM", "ML", "LTR", "KG"; anything else is counted. */
  unitCode: string;
  /** In that unit. */
  reorderLevel: number | null;
  categoryCode: string;
  categoryName: string;
  gstPct: number;
  hsnCode: string;
  storageCode: string;
}

const words = (text: string) =>
  ` ${text
    .toLowerCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim()}`;

/** The same words in any order, singular or plural: "Tomatoes" is "Tomato", but "Cream" is no "Ice Cream Base". */
export function isSameIngredient(typed: string, name: string): boolean {
  const [some, others] = [typed, name].map((text) => words(text).trim().split(' ').sort()) as [
    string[],
    string[],
  ];
  const isSameWord = (one: string, other = '') =>
    [one, `${one}s`, `${one}es`].includes(other) || [`${other}s`, `${other}es`].includes(one);
  return some.length === others.length && some.every((word, place) => isSameWord(word, others[place]));
}

/** Whether one name is in the other, from the start of a word: "Foil" has nothing to do with oil. */
function isAbout(typed: string, name: string): boolean {
  return words(typed).includes(words(name)) || words(name).includes(words(typed));
}

export function readLibraryItem(item: unknown): MasterLibrarySuggestion | null {
  if (!isRecord(item) || !textOf(item.libraryKey) || !textOf(item.name)) return null;
  return {
    libraryKey: textOf(item.libraryKey),
    name: textOf(item.name),
    unitCode: readText(item.unitCode).toUpperCase() || 'KG',
    reorderLevel: item.reorderLevel == null ? null : formatDecimal(item.reorderLevel),
    categoryCode: readText(item.categoryCode).toUpperCase(),
    categoryName: readText(item.categoryName),
    gstPct: formatDecimal(item.gstPct),
    hsnCode: textOf(item.hsnCode),
    storageCode: readText(item.storageCode),
  };
}

export function readSuggestion(body: unknown, typed: string): MasterLibrarySuggestion | null {
  const item = readLibraryItem(unwrapOne(body));
  return item && isAbout(typed, item.name) ? item : null;
}

const suggestionQuery = (name: string) =>
  queryOptions({
    queryKey: ['inventory', 'masters', 'library', 'suggest', name],
    queryFn: async () => {
      const { data } = await apiClient.get('/inventory-masters/library/suggest', {
        params: { name },
        timeout: 8_000,
      });
      return readSuggestion(data, name);
    },
    staleTime: 120_000,
  });

/** Asked from three letters on. */
export const useLibraryIngredientSuggest = (name: string, enabled: boolean) =>
  useQuery({ ...suggestionQuery(name.trim()), enabled: enabled && name.trim().length >= 3 });

/** The ingredient takes over tax and HSN code, and the minimum where it has none. Name, unit and stock stay. */
export async function applyLibraryToIngredient(
  body: { rawMaterialId: string; libraryKey: string },
  key?: string,
): Promise<void> {
  await apiClient.post('/inventory-masters/library/apply', body, asWrite(key, { timeout: 15_000 }));
}

export const libraryUnit = ({ unitCode }: MasterLibrarySuggestion): string =>
  ({ GM: 'grams', ML: 'ml', LTR: 'liters', KG: 'kg' })[unitCode] ?? 'pieces';

export function libraryCategory({ categoryCode }: MasterLibrarySuggestion): MaterialCategory {
  if (['PKG', 'CLN', 'CON', 'HKP'].includes(categoryCode)) return 'READY_TO_SELL';
  return ['SPW', 'SPP', 'DRF', 'PLS', 'GRN', 'FLR', 'OIL'].includes(categoryCode) ? 'GROCERY' : 'KITCHEN';
}
