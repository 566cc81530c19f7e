/*
 * Checks what the report sanitiser redacts, shortens and passes through, using one mixed payload
 * and one with too many keys.
 */
import { sanitizePosEventPayload } from './telemetry';

it('keeps people’s data, secrets and bulk out of reports', () => {
  // The payload itself is depth 0, so `{ f: 1 }` sits at depth 6, one past the limit of 5, and is
  // replaced as a whole.
  const deep = { a: { b: { c: { d: { e: { f: 1 } } } } } };
  expect(
    sanitizePosEventPayload({
      accessToken: 'secret',
      customerName: 'Asha',
      Authorization: 'Bearer x',
      tenantKey: 'pune',
      lines: [1, 2, 3],
      whole: 'x'.repeat(200),
      long: 'x'.repeat(250),
      retries: 0,
      lastError: null,
      deep,
    }),
  ).toEqual({
    accessToken: '[redacted]',
    customerName: '[redacted]',
    Authorization: '[redacted]',
    tenantKey: 'pune',
    lines: '[array:3]',
    whole: 'x'.repeat(200),
    long: `${'x'.repeat(200)}…`,
    retries: 0,
    lastError: null,
    deep: { a: { b: { c: { d: { e: { _truncated: true } } } } } },
  });

  // Of 40 keys the first 32 stay, and the `_omittedKeys` mark makes 33.
  const many = Object.fromEntries(Array.from({ length: 40 }, (_, index) => [`key${index}`, index]));
  expect(Object.keys(sanitizePosEventPayload(many))).toHaveLength(33);
  expect(sanitizePosEventPayload(many)._omittedKeys).toBe(true);
});
