const tidy = (name: string) => name.trim().replace(/\s+/g, ' ').toLowerCase();

/** The same category, whatever the letter case. */
export const isSameName = (one: string, other: string): boolean => tidy(one) === tidy(other);

/** Clients show "Drink" and "Drinks" as one category and ask for one of the two. */
export function categoryKey(name: string): string {
  const text = tidy(name);
  return text.length > 3 && text.endsWith('s') && !text.endsWith('ss') ? text.slice(0, -1) : text;
}
