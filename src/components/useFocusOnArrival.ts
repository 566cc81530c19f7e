import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';

/** A sheet has come in and its window is shown. */
const ARRIVED_MS = 250;

/**
 * For the one field of a sheet. Not `autoFocus`: a field that takes the focus before its window is shown gets no keyboard on
 * a phone, and in a browser loses the focus again to the sheet.
 */
export function useFocusOnArrival() {
  const field = useRef<TextInput>(null);
  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), ARRIVED_MS);
    return () => clearTimeout(timer);
  }, []);
  return field;
}
