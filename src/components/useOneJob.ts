import { useRef, useState } from 'react';

/** One job at a time, however fast the finger: what is asked for while one runs is dropped. `job` names the one that runs. */
export function useOneJob<Job extends string>() {
  const [job, setJob] = useState<Job | null>(null);
  const isBusy = useRef(false);
  const run = async (next: Job, work: () => Promise<unknown>): Promise<void> => {
    if (isBusy.current) return;
    isBusy.current = true;
    setJob(next);
    await work().finally(() => {
      isBusy.current = false;
      setJob(null);
    });
  };
  return { job, run };
}
