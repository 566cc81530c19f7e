import { plainText } from '../core/texts';

/** Clients show "Drink" and "Drinks" as one category and ask for one of the two. */
export function categoryKey(name: string): string {
  const text = plainText(name);
  return text.length > 3 && text.endsWith('s') && !text.endsWith('ss') ? text.slice(0, -1) : text;
}
