type Plain = Record<string, unknown>;

const isPlain = (value: unknown): value is Plain =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** `base` with the members of `changes`; objects inside are merged the same way, lists and values are replaced. */
export function merge<T extends object>(base: T, changes: object): T {
  const merged = Object.entries(changes).map(([key, value]) => {
    const old = Object.hasOwn(base, key) ? (base as Plain)[key] : undefined;
    return [key, isPlain(old) && isPlain(value) ? merge(old, value) : value];
  });
  return { ...base, ...Object.fromEntries(merged) };
}
