import { explainFailure, getServerMessage, isHttp401, isRefusal } from '@/server/http/errors';

/**
 * As `explainFailure`, but what the server refuses is told in its own words, whatever they are: guests' orders are called by
 * their tokens, and that is a word which elsewhere never gets to a screen.
 */
export const explainRefusal = (error: unknown, fallback: string): string =>
  (isRefusal(error) && !isHttp401(error) && getServerMessage(error)) || explainFailure(error, fallback);
