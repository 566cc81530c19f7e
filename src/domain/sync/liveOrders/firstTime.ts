const MOST_KEYS = 300;

/** Tells whether a key comes for the first time since the app began, as far as it remembers. An empty key is always new. */
export function firstTime(): (key: string) => boolean {
  const seen = new Set<string>();
  return (key) => {
    if (!key) return true;
    if (seen.has(key)) return false;
    seen.add(key);
    if (seen.size > MOST_KEYS) seen.delete(seen.values().next().value ?? '');
    return true;
  };
}
