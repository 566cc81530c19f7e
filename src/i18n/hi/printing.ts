/*
 * Hindi texts for printer, GST and kitchen ticket settings.
 */
import type { printingEn } from '../en/printing';

/**
 * The quoted names "Scan for printers" and "Enable GST billing" stay in English inside the Hindi
 * sentences.
 */
export const printingHi: Record<keyof typeof printingEn, string> = {
  printingSaveFailedTitle: 'सहेजा नहीं जा सका',
  printingSaveFailed: 'कनेक्शन देखें और फिर कोशिश करें।',
  printingScanForKitchen: 'दूसरा प्रिंटर चुनने के लिए ऊपर "Scan for printers" दबाएं।',
  gstPercentWrong: 'GST दर 100 तक लिखें।',
  gstPercentNone: 'GST न लेना हो, तो "Enable GST billing" बंद करें।',
  kotQuickTextsFull: 'सूची भर गई है। पहले कोई टेक्स्ट हटाएं।',
  kotQuickTextRemove: '{text} हटाएं',
  taxSettingsLoading: 'टैक्स सेटिंग्स लोड हो रही हैं…',
};
