import { dialogs } from '@/platform/dialogs';

let isAsking = false;

/** Resolves to the place of the pressed button. A second tap that would ask the same again gets 0, which is "Cancel". */
export async function ask(...question: Parameters<typeof dialogs.choose>): Promise<number> {
  if (isAsking) return 0;
  isAsking = true;
  try {
    return await dialogs.choose(...question);
  } finally {
    isAsking = false;
  }
}
