import { sandbox } from '../sandbox';
import type { DialogButton, Dialogs } from '../types';

/**
 * A dialog with one button answers itself. Any other stays open until the test taps a button by its text:
 * `sandbox.set('dialogs.answer', 'Delete')`, before the dialog opens or after. A prompt gives the text of
 * `sandbox.set('dialogs.prompt', …)`, null to cancel.
 */
async function answered(buttons: readonly DialogButton[]): Promise<number> {
  const position = (text: unknown) => buttons.findIndex((button) => button.text === text);
  let chosen = buttons.length === 1 ? 0 : position(sandbox.read('dialogs.answer', undefined));
  if (chosen < 0) {
    chosen = await new Promise((resolve) => {
      const stop = sandbox.watch('dialogs.answer', (text) => {
        if (position(text) < 0) return;
        stop();
        resolve(position(text));
      });
    });
  }
  buttons[chosen]?.onPress?.();
  return chosen;
}

export const dialogs: Dialogs = {
  async alert(title, message, buttons = []) {
    sandbox.record('dialogs.alert', title, message, buttons);
    if (buttons.length > 0) await answered(buttons);
  },
  async choose(title, message, buttons) {
    sandbox.record('dialogs.choose', title, message, buttons);
    return answered(buttons);
  },
  async prompt(options) {
    sandbox.record('dialogs.prompt', options);
    return sandbox.read<string | null>('dialogs.prompt', options.value ?? '');
  },
};

export const DialogHost = () => null;

export const setDialogWords = () => {};

export const cancelQuestions = () => sandbox.record('dialogs.cancelQuestions');
