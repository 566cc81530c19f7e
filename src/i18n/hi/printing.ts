export const printingHi = {
  printingSaveFailedTitle: 'सहेजा नहीं जा सका',
  printingSaveFailed: 'कनेक्शन देखें और फिर कोशिश करें।',
  printingScanForKitchen: 'दूसरा प्रिंटर चुनने के लिए ऊपर "Scan for printers" दबाएं।',
  gstPercentWrong: 'GST दर 0 से 100 के बीच लिखें।',
  kotQuickTextsFull: 'सूची भर गई है। पहले कोई टेक्स्ट हटाएं।',
  kotQuickTextRemove: '{text} हटाएं',
  taxSettingsLoading: 'टैक्स सेटिंग्स लोड हो रही हैं…',
};
