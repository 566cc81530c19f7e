/** Whether a path below "/api" fits a pattern in which "*" stands for any text. */
export function pathMatches(pattern: string, path: string): boolean {
  const parts = pattern.replace(/^\/api(?=\/)/, '').split('*');
  const escaped = parts.map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'));
  return new RegExp(`^${escaped.join('.*')}$`, 's').test(path);
}

/** The path of a request's address below "/api", without its query. */
export const pathBelowApi = (url: string): string => (url.split('?')[0] ?? '').replace(/^\/api(?=\/|$)/, '');
