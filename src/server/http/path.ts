/**
 * Builds the path of a request: apiPath`/orders/${id}/status`. Every value is percent-encoded, so that what a user typed
 * stays one segment of the path.
 */
export function apiPath(parts: TemplateStringsArray, ...values: (string | number)[]): string {
  return String.raw({ raw: parts }, ...values.map(encodeSegment));
}

function encodeSegment(value: string | number): string {
  const text = encodeURIComponent(value);
  // "." and ".." would walk up the path, also in their encoded form: encoded twice they name a record that isn't there.
  return text === '.' || text === '..' ? text.replaceAll('.', '%252E') : text;
}
