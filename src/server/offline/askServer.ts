import { apiClient } from '@/server/http/client';
import { pause } from '@/utils/pause';
import { succeeds } from '@/utils/succeeds';
import { hasInternet, heardSoFar } from './internet';
import { getIsOnlineCached } from './network';

const ask = (path: string, timeout: number): Promise<boolean> =>
  succeeds(apiClient.get(path, { timeout, __skipSessionLogout: true, __goesAtOnce: true }));

export const isAnswered = (path: string): Promise<boolean> => ask(path, 10_000);

const LONGEST_MS = 2_000;
const AGAIN_AFTER_MS = 300;

/** For who has to know now. Takes two seconds at most; whatever comes from the server meanwhile is an answer, too. */
export async function isServerReached(): Promise<boolean> {
  if (!getIsOnlineCached()) return false;
  const before = heardSoFar();
  const isHeard = () => heardSoFar() !== before;
  let isLate = false;
  const askUntilHeard = async () => {
    await ask('/healthz', LONGEST_MS);
    while (!isHeard() && hasInternet() && !isLate) {
      // Some lines lose single requests.
      await pause(AGAIN_AFTER_MS);
      await ask('/healthz', LONGEST_MS);
    }
  };
  await Promise.race([askUntilHeard(), pause(LONGEST_MS)]);
  isLate = true;
  return isHeard();
}
