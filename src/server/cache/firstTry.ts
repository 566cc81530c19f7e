import type { QueryFunctionContext } from '@tanstack/react-query';
import type { AxiosRequestConfig } from 'axios';

const FIRST_TRY_MS = 13_000;

/** For small answers: a lost one is soon asked for again. Only the second try waits as long as any other request. */
export const shortAtFirst = ({ client, queryKey }: QueryFunctionContext): AxiosRequestConfig =>
  client.getQueryState(queryKey)?.fetchFailureCount ? {} : { timeout: FIRST_TRY_MS };
