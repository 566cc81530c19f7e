/*
 * Turns a failed save of a dish or its photo into one text for the user. The server's own words
 * win; without them the error's message and code are tested in turn, and the caller's fallback
 * remains for an empty message.
 */
import { getErrorMessage, getFailureCode, getServerMessage } from '@/server/http/errors';
import { membersOf, readText } from '@/utils/serverValues';

const PROCESSING_FAILED = 'Image processing failed';

/** What the server adds to its message. */
export function detailOfRefusal(error: unknown): string {
  const { data } = membersOf(membersOf(error).response);
  return readText(membersOf(data).error);
}

/** Why a dish or its photo could not be saved, for the user. */
export function formatMenuUploadError(error: unknown, fallback: string): string {
  const said = getServerMessage(error);
  const detail = detailOfRefusal(error);
  // With the detail "too large" the general processing message becomes "Photo upload failed: too
  // large"; without a detail it is shown as it came.
  if (said) return said === PROCESSING_FAILED && detail ? `Photo upload failed: ${detail}` : said;

  const code = getFailureCode(error);
  const message = getErrorMessage(error);
  // Passed on unchanged, ahead of the broader patterns below that would replace them.
  if (/Could not read|Could not prepare|5 MB/.test(message)) return message;
  if (/image processing failed|image upload failed/i.test(message)) {
    return 'Photo upload failed — try a JPG/PNG photo or check your connection.';
  }
  if (code === 'ERR_NETWORK' || message === 'Network Error' || NO_NETWORK.test(message)) {
    return 'Photo upload failed — check your internet connection and try again.';
  }
  if (code === 'ECONNABORTED' || /timeout/i.test(message)) {
    return 'Upload timed out — try again on a stronger connection or use a smaller photo.';
  }
  return message || fallback;
}

const NO_NETWORK = /network request failed|failed to fetch|unable to resolve host|econnrefused|enetunreach/i;
