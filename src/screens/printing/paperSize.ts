import { paperSizeLabelToChars } from '@/paper/width';

/** A stored size in the words of the screen. */
export const paperSizeOf = (label: string): '58mm' | '80mm' =>
  paperSizeLabelToChars(label) === 32 ? '58mm' : '80mm';
