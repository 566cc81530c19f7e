/** The text of a count's badge, such as "99+"; null for no badge. */
export function clampBadge(value: number | string | null | undefined, max = 99): string | null {
  const count = Number(value ?? 0);
  if (!Number.isFinite(count) || count <= 0) return null;
  return count > max ? `${max}+` : String(Math.floor(count));
}

/** The same for a count that is a text. "99+" stays as it is. */
export function badgeFromString(value: string | null | undefined): string | null {
  if (!value) return null;
  return Number.isFinite(Number(value)) ? clampBadge(value) : value;
}
