import { dialogs } from '@/platform/dialogs';

let isAsking = false;

/** The place of the chosen button; 0, the one that cancels, for the second of two quick taps, which would ask again. */
export async function ask(...question: Parameters<typeof dialogs.choose>): Promise<number> {
  if (isAsking) return 0;
  isAsking = true;
  try {
    return await dialogs.choose(...question);
  } finally {
    isAsking = false;
  }
}
