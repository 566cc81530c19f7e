/*
 * Says the fonts are ready unless a test sets `fonts.ready`.
 */
import { sandbox } from '../sandbox';

export const useAppFonts = (): boolean => sandbox.read('fonts.ready', true);
