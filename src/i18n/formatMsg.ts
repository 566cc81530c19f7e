/**
 * Fills the "{name}" placeholders of a message, in the order of `values`. Amounts are formatted by the caller; a
 * placeholder without a value stays as it is.
 */
export function formatMsg(template: string, values: Record<string, string | number>): string {
  let text = template;
  for (const [name, value] of Object.entries(values)) {
    text = text.replaceAll(`{${name}}`, () => String(value));
  }
  return text;
}
