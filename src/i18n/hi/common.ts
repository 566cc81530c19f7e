import type { commonEn } from '../en/common';

export const commonHi: Record<keyof typeof commonEn, string> = {
  loadFailed: 'यह लोड नहीं हो सका',
  refreshFailed: 'रिफ़्रेश नहीं हो सका। आप पहले लोड किया हुआ देख रहे हैं।',
  writeQueued: 'आप ऑफ़लाइन हैं। कनेक्ट होने पर बदलाव सिंक हो जाएंगे।',
};
