import { act, fireEvent } from '@testing-library/react-native';
import type { ReactTestInstance } from 'react-test-renderer';

/** A finger taps here. As on a device, what lies around a button hears of it first and may keep it. */
export function touch(
  button: ReactTestInstance,
  [pageX, pageY]: readonly [number, number] = [0, 0],
  /** So long ago: the app hears of it now. */
  agoMs = 0,
): void {
  const around: ReactTestInstance[] = [];
  for (let view = button.parent; view; view = view.parent) {
    if (typeof view.type === 'string') around.unshift(view);
  }
  act(() => {
    const event = { nativeEvent: { pageX, pageY, timestamp: performance.now() - agoMs } };
    const isKept = around.some(({ props }) => props.onStartShouldSetResponderCapture?.(event));
    if (!isKept) fireEvent.press(button);
  });
}
