import { Platform } from 'react-native';

/* What Android does by itself and a browser has to be told. */

const isBrowser = Platform.OS === 'web';

interface KeyEvent {
  key: string;
  currentTarget: { click(): void };
  preventDefault(): void;
}

/** The space bar presses buttons; these props make it press a switch or a choice too. */
export const pressedBySpace: object = isBrowser
  ? {
      onKeyDown: (event: KeyEvent) => {
        if (event.key !== ' ') return;
        event.preventDefault();
        event.currentTarget.click();
      },
    }
  : {};

/** A button is never "selected" in a browser, but it can be "pressed". */
export const selectedButton = (selected: boolean): object =>
  isBrowser ? { 'aria-pressed': selected } : { 'aria-selected': selected };

/** In a browser any movement of the list counts as a drag, also when it only grows shorter while somebody types. */
export const dismissKeyboardByDrag = isBrowser ? 'none' : 'on-drag';

/** In a browser a press takes the focus out of a field; on what hangs on the field's focus it would not arrive. */
export const keepsFocus: object = isBrowser
  ? { onMouseDown: (event: Pick<KeyEvent, 'preventDefault'>) => event.preventDefault() }
  : {};

/** A browser gives a field for several lines two of them from the start, and the Enter key begins another. */
export const messageField = (onSubmit: () => void): object =>
  isBrowser
    ? {
        rows: 1,
        onKeyPress: (event: KeyEvent & { shiftKey: boolean }) => {
          if (event.key !== 'Enter' || event.shiftKey) return;
          event.preventDefault();
          onSubmit();
        },
      }
    : { submitBehavior: 'submit', onSubmitEditing: onSubmit };
