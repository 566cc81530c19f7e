import type { ComponentProps } from 'react';
import { Button } from '@/components/Button';
import { useOneJob } from '@/components/useOneJob';

interface Props extends Omit<ComponentProps<typeof Button>, 'onPress' | 'loading' | 'size'> {
  job: () => Promise<unknown>;
}

/** Small, with a spinner of its own: several can run side by side. */
export function JobButton({ job, ...button }: Props) {
  const { job: running, run } = useOneJob();
  return <Button {...button} size="sm" loading={running !== null} onPress={() => run('press', job)} />;
}
