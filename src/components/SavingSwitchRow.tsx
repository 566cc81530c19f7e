import type { ComponentProps } from 'react';
import { SwitchRow } from './SwitchRow';
import { useWrite } from './useWrite';

type Write = Parameters<ReturnType<typeof useWrite>['write']>[0];

interface Props
  extends Omit<ComponentProps<typeof SwitchRow>, 'onValueChange'>,
    Pick<Write, 'title' | 'failed'> {
  /**
   * Sends the new value, which shows at once where the subject's `writeKinds.ts` says so; for the restaurant's settings,
   * `saveSettingsAtOnce`. `key` goes along as request id.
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
