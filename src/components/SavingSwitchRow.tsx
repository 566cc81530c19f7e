import type { ComponentProps } from 'react';
import { SwitchRow } from './SwitchRow';
import { useWrite } from './useWrite';

type Write = Parameters<ReturnType<typeof useWrite>['write']>[0];

interface Props
  extends Omit<ComponentProps<typeof SwitchRow>, 'onValueChange'>,
    Pick<Write, 'title' | 'failed'> {
  /**
   * Shows the new value at once and sends it: `showWhileSaving`, or `saveSettingsAtOnce` for the restaurant's settings.
   * `key` goes along as request id.
   */
  save: (value: boolean, key: string) => Promise<unknown>;
  /** Told once the server has it. */
  done?: (value: boolean) => Write['done'];
}

/** A setting that is saved by the tap on it. */
export function SavingSwitchRow({ save, title, failed, done, disabled = false, ...row }: Props) {
  const { busy, write } = useWrite();
  return (
    <SwitchRow
      {...row}
      disabled={disabled || busy}
      onValueChange={(value) => void write({ body: value, send: save, title, failed, done: done?.(value) })}
    />
  );
}
