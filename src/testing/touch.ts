import { act, fireEvent } from '@testing-library/react-native';
import type { ReactTestInstance } from 'react-test-renderer';

/** Taps a button. As on a device, the views around it hear of the touch first and may keep it from the button. */
export function touch(
  button: ReactTestInstance,
  [pageX, pageY]: readonly [number, number] = [0, 0],
  /** How long ago the finger came down: a busy app hears of it late. */
  agoMs = 0,
): void {
  const around: ReactTestInstance[] = [];
  for (let view = button.parent; view; view = view.parent) {
    if (typeof view.type === 'string') around.unshift(view);
  }
  act(() => {
    const event = { nativeEvent: { pageX, pageY, timestamp: performance.now() - agoMs } };
    const isKept = around.some(({ props }) => props.onStartShouldSetResponderCapture?.(event));
    for (const { props } of around) props.onTouchStart?.(event);
    if (!isKept) fireEvent.press(button);
  });
}
