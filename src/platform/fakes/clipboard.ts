/*
 * Notes the copied text in the sandbox instead of touching a clipboard.
 */
import { sandbox } from '../sandbox';
import type { Clipboard } from '../types';

export const clipboard: Clipboard = {
  setText: async (text) => sandbox.record('clipboard.setText', text),
};
