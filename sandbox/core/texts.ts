/** A text without what people don't notice: letter case, and blanks around and between its words. */
export const plainText = (text: string): string => text.trim().replace(/\s+/g, ' ').toLowerCase();

export const isSameText = (one: string, other: string): boolean => plainText(one) === plainText(other);
