import { pause } from '@/utils/pause';

/** About a frame: a tap that comes meanwhile is answered in the next one. */
const SLICE_MS = 16;

let sliceStart = 0;

/** Call between the steps of long work: lets taps and drawing through when it has run for a while. */
export async function pauseWhenDue(): Promise<void> {
  if (performance.now() - sliceStart < SLICE_MS) return;
  await pause(0);
  sliceStart = performance.now();
}
