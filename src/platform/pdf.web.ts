/*
 * Rejects each request for a PDF, so callers must handle that.
 */
import type { Pdf } from './types';

export const pdf: Pdf = {
  fromHtml: async () => {
    throw new Error('A browser makes no PDF files');
  },
};
