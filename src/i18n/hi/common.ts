import type { commonEn } from '../en/common';

export const commonHi: Record<keyof typeof commonEn, string> = {
  loadFailed: 'यह लोड नहीं हो सका',
  loadOffline: 'नेटवर्क नहीं है। कनेक्शन देखें और फिर कोशिश करें।',
  refreshFailed: 'नई जानकारी नहीं आ सकी। पहले वाली दिख रही है।',
  writeQueued: 'आप ऑफलाइन हैं। कनेक्ट होने पर बदलाव सिंक हो जाएंगे।',
  writeQueuedFault: 'सर्वर में खराबी है। यह यहाँ सहेजा है और अपने आप फिर भेजा जाएगा।',
};
