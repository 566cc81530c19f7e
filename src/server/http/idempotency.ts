type Key = string | number | null | undefined;

/** The pair of headers under which the server counts a repeated write once; empty without a key. */
export function idempotencyHeadersForKey(key: Key): Record<string, string> {
  const text = String(key ?? '');
  return text ? { 'X-Request-Id': text, 'Idempotency-Key': text } : {};
}
