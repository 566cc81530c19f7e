import { resolveMediaUri } from '@/utils/mediaUrl';
import { getApiBaseURL } from './baseUrl';

/** The absolute address of a picture that the server named; null when there is none. */
export function resolveRemoteMediaUri(value: unknown): string | null {
  return resolveMediaUri(value, getApiBaseURL());
}
