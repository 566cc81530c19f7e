import { getHttpStatus, isRefusalStatus } from '@/server/http/errors';

/** Without a refusal by the server the write may have worked: perhaps only its answer was lost. */
export const mayHaveWorked = (error: unknown): boolean => !isRefusalStatus(getHttpStatus(error) ?? 0);
