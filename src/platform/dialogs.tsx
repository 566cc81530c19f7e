import { useState } from 'react';
import { create } from 'zustand';
import { DialogWindow, type OpenDialog } from './DialogWindow';
import { useOpenedWindows } from './openedWindows';
import { noteUncovered } from './secondTap';
import type { Dialogs } from './types';

/** For buttons that the caller gave no text. */
let words = { ok: 'OK', cancel: 'Cancel' };

/** Sets these words in the user's language. */
export function setDialogWords({ ok, cancel }: typeof words): void {
  words = { ok, cancel };
}

/** Oldest first. */
const useWaiting = create<{ waiting: readonly OpenDialog[] }>()(() => ({ waiting: [] }));
let lastId = 0;

function open(
  dialog: Pick<OpenDialog, 'title' | 'message' | 'buttons' | 'field'>,
): Promise<{ button: number; text: string }> {
  return new Promise((resolve) => {
    const id = ++lastId;
    const [first, ...others] = dialog.buttons;
    const isNotice = others.length === 0 && (first?.text === 'OK' || first?.text === words.ok);
    const answer = (button: number, text: string) => {
      const { waiting } = useWaiting.getState();
      // The dialog may stay on screen for a moment after its answer, so a second tap can arrive.
      if (!waiting.some((other) => other.id === id)) return;
      useWaiting.setState({ waiting: waiting.filter((other) => other.id !== id) });
      noteUncovered();
      resolve({ button, text });
      dialog.buttons[button]?.onPress?.();
    };
    useWaiting.setState(({ waiting }) => ({ waiting: [...waiting, { ...dialog, id, isNotice, answer }] }));
  });
}

export const dialogs: Dialogs = {
  async alert(title, message = '', buttons = []) {
    await open({ title, message, buttons: buttons.length > 0 ? buttons : [{ text: words.ok }] });
  },
  choose: async (title, message, buttons) => (await open({ title, message, buttons })).button,
  async prompt({ title, message = '', value = '', placeholder, confirm = words.ok, cancel = words.cancel }) {
    const { button, text } = await open({
      title,
      message,
      buttons: [{ text: cancel, style: 'cancel' }, { text: confirm }],
      field: { value, placeholder },
    });
    return button === 1 ? text : null;
  },
};

/** Cancels all questions when the user signs out: the next user must not answer them. Mere messages stay. */
export function cancelQuestions(): void {
  for (const { isNotice, buttons, answer } of useWaiting.getState().waiting) {
    if (!isNotice || buttons[0]?.onPress)
      answer(
        buttons.findIndex(({ style }) => style === 'cancel'),
        '',
      );
  }
}

/**
 * Draws the oldest open dialog above everything else. The root holds it once. While it `waits`, the dialog that is on
 * screen stays there and no other appears.
 */
export function DialogHost({ waits = false }: { waits?: boolean }) {
  const oldest = useWaiting(({ waiting }) => waiting[0]);
  const openedWindows = useOpenedWindows();
  const [dialog, setDialog] = useState<OpenDialog>();
  const [windowsBelow, setWindowsBelow] = useState(openedWindows);
  if (!waits && dialog !== oldest) setDialog(oldest);
  if (!waits && windowsBelow !== openedWindows) setWindowsBelow(openedWindows);
  if (!dialog || dialog !== oldest) return null;
  // The key gives each dialog a new window, which takes the focus. It also opens the window anew when a sheet has opened
  // above it: nobody could answer it there, and all later dialogs would wait for that answer.
  return <DialogWindow key={`${dialog.id} ${windowsBelow}`} dialog={dialog} />;
}
