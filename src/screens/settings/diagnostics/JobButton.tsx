import type { ComponentProps } from 'react';
import { Button } from '@/components/Button';
import { useOneJob } from '@/components/useOneJob';

interface Props extends Omit<ComponentProps<typeof Button>, 'onPress' | 'loading' | 'disabled' | 'size'> {
  job: () => Promise<unknown>;
}

/** A small button with its own spinner, so that several jobs can run at the same time. */
export function JobButton({ job, ...button }: Props) {
  const { buttonOf } = useOneJob();
  return <Button {...button} size="sm" {...buttonOf('press', job)} />;
}
