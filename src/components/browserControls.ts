import { Platform } from 'react-native';

/* Props that make controls behave in a browser as they do on Android by themselves. */

const isBrowser = Platform.OS === 'web';

interface KeyEvent {
  key: string;
  currentTarget: { click(): void };
  preventDefault(): void;
}

/** In a browser the space bar presses buttons only. These props make it press switches and choices too. */
export const pressedBySpace: object = isBrowser
  ? {
      onKeyDown: (event: KeyEvent) => {
        if (event.key !== ' ') return;
        event.preventDefault();
        event.currentTarget.click();
      },
    }
  : {};

/** Browsers know no "selected" state for a button, only "pressed". */
export const selectedButton = (selected: boolean): object =>
  isBrowser ? { 'aria-pressed': selected } : { 'aria-selected': selected };

/** Browsers report a drag even when a search makes the list shorter: the keyboard would close while somebody types. */
export const dismissKeyboardByDrag = isBrowser ? 'none' : 'on-drag';

/**
 * In a browser the start of a press takes the focus out of the text field. What shows only while the field has the
 * focus (recent searches, say) would vanish before the press reaches it.
 */
export const keepsFocus: object = isBrowser
  ? { onMouseDown: (event: Pick<KeyEvent, 'preventDefault'>) => event.preventDefault() }
  : {};

/** Enter sends the message. By default a browser begins a new line then, and makes the field two lines high. */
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
