/** The text of a badge; null for none. */
export function clampBadge(value: number | string | null | undefined, max = 99): string | null {
  const count = Number(value ?? 0);
  if (!Number.isFinite(count) || count <= 0) return null;
  return count > max ? `${max}+` : String(Math.floor(count));
}

/** The same for what is a text already: "99+" stays as it is. */
export function badgeFromString(value: string | null | undefined): string | null {
  if (!value) return null;
  return Number.isFinite(Number(value)) ? clampBadge(value) : value;
}
