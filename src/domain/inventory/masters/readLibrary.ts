import { formatDecimal, listOf, membersOf, readFlag, readText, textOf } from '@/utils/serverValues';
import { isSameIngredient, type MasterLibrarySuggestion, readLibraryItem } from '../librarySuggestion';

/** The platform's catalogue of ingredients, as far as the restaurant has taken it over. */
export interface MasterLibraryStatus {
  /** Categories, units, taxes and storage places are installed. */
  installed: boolean;
  /** Of the restaurant's ingredients. */
  libraryIngredientCount: number;
  /** Of the whole library; missing where the server doesn't tell. */
  globalStats: { ingredientCount?: number; categoryCount?: number };
}

/** A kind of business for which the library can be installed. */
export interface MasterLibraryPreset {
  key: string;
  label: string;
  ingredientCount: number;
}

export interface MasterLibraryItem extends MasterLibrarySuggestion {
  /** The restaurant has this ingredient already. */
  isAdded: boolean;
}

/** An ingredient of the restaurant that the library's data haven't been applied to. */
export interface UnlinkedIngredient {
  id: string;
  name: string;
  unit: string;
  /** The match is sure enough to be applied unseen, together with others. */
  hasLibraryMatch: boolean;
  suggestion: MasterLibrarySuggestion | null;
}

export interface UnlinkedIngredients {
  items: readonly UnlinkedIngredient[];
  /** How many there are; the server may give fewer. */
  total: number;
}

const countOf = (value: unknown) => (value == null ? undefined : formatDecimal(value));

export function readStatus(sent: unknown): MasterLibraryStatus {
  const { installed, libraryIngredientCount, globalStats } = membersOf(sent);
  const { ingredientCount, categoryCount } = membersOf(globalStats);
  return {
    installed: readFlag(installed) === true,
    libraryIngredientCount: formatDecimal(libraryIngredientCount),
    globalStats: { ingredientCount: countOf(ingredientCount), categoryCount: countOf(categoryCount) },
  };
}

export function readPreset(sent: unknown): MasterLibraryPreset {
  const { key, label, ingredientCount } = membersOf(sent);
  return { key: textOf(key), label: textOf(label), ingredientCount: formatDecimal(ingredientCount) };
}

export function readFound(sent: unknown): MasterLibraryItem[] {
  const { installed, library } = membersOf(sent);
  const added = new Set(listOf(installed).map((entry) => textOf(membersOf(entry).libraryKey)));
  return listOf(library)
    .map(readLibraryItem)
    .filter((item) => item !== null)
    .map((item) => ({ ...item, isAdded: added.has(item.libraryKey) }));
}

export function readUnlinked(sent: unknown): UnlinkedIngredients {
  const reply = membersOf(sent);
  const items = listOf(reply.items).map((entry): UnlinkedIngredient => {
    const { id, name, unit, hasLibraryMatch, suggestion } = membersOf(entry);
    const item = readLibraryItem(suggestion);
    // The server's match may be wrong, and "Apply all" changes taxes unseen: trust it only if the names agree.
    const isSure = item !== null && isSameIngredient(textOf(name), item.name);
    return {
      id: textOf(id),
      name: textOf(name),
      unit: readText(unit),
      hasLibraryMatch: readFlag(hasLibraryMatch) === true && isSure,
      suggestion: item,
    };
  });
  return { items, total: countOf(reply.total) ?? items.length };
}
