import type { ComponentProps } from 'react';
import { SwitchRow } from './SwitchRow';
import { useWrite } from './useWrite';

type Write = Parameters<ReturnType<typeof useWrite>['write']>[0];

interface Props
  extends Omit<ComponentProps<typeof SwitchRow>, 'onValueChange'>,
    Pick<Write, 'title' | 'failed'> {
  /**
   * Sends the new value with `key` as its request id. For the restaurant's settings take `saveSettingsAtOnce`. The
   * switch shows the new value at once only if the subject's `writeKinds.ts` applies it to the cached data.
   */
  save: (value: boolean, key: string) => Promise<unknown>;
  /** The toast after the server has saved it. */
  done?: (value: boolean) => Write['done'];
}

/** A setting that a tap saves at once, without a "Save" button. */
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
