import type { Pdf } from './types';

export const pdf: Pdf = {
  async fromHtml(html) {
    const { printToFileAsync } = await import('expo-print');
    return (await printToFileAsync({ html })).uri;
  },
};
