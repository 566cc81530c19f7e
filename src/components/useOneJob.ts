import { useRef, useState } from 'react';

/** While one job runs, further ones are ignored, so a double tap does nothing twice. `job` names the running one. */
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
  /** What the button of a job needs: it shows that its job runs, and takes no taps while any does. */
  const buttonOf = (name: Job, work: () => Promise<unknown>) => ({
    loading: job === name,
    disabled: job !== null,
    onPress: () => void run(name, work),
  });
  return { job, run, buttonOf };
}
