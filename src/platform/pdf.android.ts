import type { Pdf } from './types';

/** In points. Without it the pages have the size of American letters. */
const A4 = { width: 595, height: 842 };

export const pdf: Pdf = {
  async fromHtml(html) {
    const { printToFileAsync } = await import('expo-print');
    // Large system text would push a table's last column off the paper.
    return (await printToFileAsync({ html, ...A4, textZoom: 100 })).uri;
  },
};
