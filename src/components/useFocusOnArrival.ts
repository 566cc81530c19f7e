import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';

/** After this time a sheet has slid in and its window is shown. */
const ARRIVED_MS = 250;

/**
 * Puts the focus into a sheet's only field. `autoFocus` would come too early: before the window is shown, a phone
 * opens no keyboard for the field, and in a browser the sheet takes the focus away again.
 */
export function useFocusOnArrival() {
  const field = useRef<TextInput>(null);
  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), ARRIVED_MS);
    return () => clearTimeout(timer);
  }, []);
  return field;
}
