import { getHttpStatus, isRefusalStatus } from '@/server/http/errors';

/** The server hasn't refused the write: only its answer is missing. */
export const mayHaveWorked = (error: unknown): boolean => !isRefusalStatus(getHttpStatus(error) ?? 0);
