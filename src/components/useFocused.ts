import { useState } from 'react';
import type { TextInputProps } from 'react-native';

type Listeners = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/** For a field that looks different while somebody types: give its `TextInput` the `listeners`, which pass events on. */
export function useFocused({ onFocus, onBlur }: Listeners) {
  const [isFocused, setFocused] = useState(false);
  const listeners: Listeners = {
    onFocus(event) {
      setFocused(true);
      onFocus?.(event);
    },
    onBlur(event) {
      setFocused(false);
      onBlur?.(event);
    },
  };
  return { isFocused, listeners };
}
