import { paperSizeLabelToChars } from '@/paper/width';

/** Turns a stored paper size into one that this screen offers. */
export const paperSizeOf = (label: string): '58mm' | '80mm' =>
  paperSizeLabelToChars(label) === 32 ? '58mm' : '80mm';
