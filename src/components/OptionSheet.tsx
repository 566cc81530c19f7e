import { useRef } from 'react';
import { BottomSheet } from './BottomSheet';
import type { IconName } from './Icon';
import { OptionRow } from './OptionRow';

export interface SheetOption<Key extends string> {
  key: Key;
  label: string;
  description?: string;
  icon?: IconName;
  destructive?: boolean;
  disabled?: boolean;
}

interface Props<Key extends string> {
  open: boolean;
  onClose: () => void;
  title: string;
  subtitle?: string;
  options: readonly SheetOption<Key>[];
  /** The present choice, or null if nothing is chosen yet. Leave it out where the rows are actions. */
  selected?: Key | null;
  /** Called after `onClose`. */
  onSelect: (key: Key) => void;
}

/** A sheet with a list of actions, or of values to choose one from. */
export function OptionSheet<Key extends string>({ options, selected, onSelect, ...sheet }: Props<Key>) {
  const isAnswered = useRef(false);
  return (
    <BottomSheet {...sheet}>
      {options.map(({ key, destructive, ...option }) => (
        <OptionRow
          key={key}
          {...option}
          tone={destructive ? 'destructive' : 'default'}
          selected={selected === undefined ? undefined : key === selected}
          onPress={() => {
            // A second tap can land before the owner has closed the sheet.
            if (isAnswered.current) return;
            isAnswered.current = true;
            setTimeout(() => {
              isAnswered.current = false;
            });
            sheet.onClose();
            onSelect(key);
          }}
        />
      ))}
    </BottomSheet>
  );
}
