/*
 * Notes the HTML and answers a file URI without making a PDF.
 */
import { sandbox } from '../sandbox';
import type { Pdf } from '../types';

export const pdf: Pdf = {
  async fromHtml(html) {
    sandbox.record('pdf.fromHtml', html);
    return sandbox.read('pdf.fromHtml', 'file:///cache/print.pdf');
  },
};
