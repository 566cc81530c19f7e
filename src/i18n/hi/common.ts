/*
 * Hindi texts for failed loads, changes waiting to be sent and leaving without saving. Words in
 * braces such as {time} are filled in later, so they stay in Latin letters as in English.
 */
import type { commonEn } from '../en/common';

/**
 * Typed by the English keys: one missing or extra here doesn't compile.
 */
export const commonHi: Record<keyof typeof commonEn, string> = {
  loadFailed: 'यह लोड नहीं हो सका',
  loadOffline: 'नेटवर्क नहीं है। कनेक्शन देखें और फिर कोशिश करें।',
  refreshFailed: 'नई जानकारी नहीं आ सकी। पहले वाली दिख रही है।',
  lastKnownAsOf: 'कनेक्शन नहीं है। {time} तक की जानकारी',
  writeQueued: 'आप ऑफलाइन हैं। कनेक्ट होने पर बदलाव सिंक हो जाएंगे।',
  writeQueuedFault: 'सर्वर में खराबी है। यह यहाँ सहेजा है और अपने आप फिर भेजा जाएगा।',
  writeQueuedSignOut: 'आपका पिछला बदलाव यहाँ सहेजा है। आपके फिर साइन इन करने पर भेजा जाएगा।',
  leaveQuestion: 'बिना सहेजे बाहर जाएं?',
  leaveConfirm: 'बाहर जाएं',
  pageNotSaved: '{page}: सहेजा नहीं गया',
};
