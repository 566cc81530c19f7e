/** From such a token the app learns the server's clock: see `learnServerTime`. */
export const tokenIssuedAt = (ms: number): string =>
  `header.${btoa(JSON.stringify({ iat: Math.round(ms / 1_000) }))}.signature`;
