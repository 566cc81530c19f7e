import type { onlineOrdersEn } from '../en/onlineOrders';

export const onlineOrdersHi: Record<keyof typeof onlineOrdersEn, string> = {
  onlineLoadFailed: 'ऑनलाइन ऑर्डर लोड नहीं हो सके',
  onlineBulkRejectTitle: '{count} ऑर्डर अस्वीकार करें?',
  onlineBulkRejectBody: 'ये रद्द हो जाएँगे और ग्राहकों को बता दिया जाएगा।',
  onlineBulkSomeFailed: '{total} में से {count} ऑर्डर नहीं बदले। वे अब भी चुने हुए हैं।',
  onlineAcceptSomeFailed: '{total} में से {count} ऑर्डर स्वीकार नहीं हुए।',
  onlineRejectAdditionTitle: 'जोड़े गए व्यंजन अस्वीकार करें?',
  onlineRejectAdditionBody: 'बाकी ऑर्डर जारी रहेगा।',
  onlineAdditionWaits: 'ग्राहक ने जोड़ा:',
  onlineOlderOrders: 'ये {total} में से सबसे नए {count} ऑर्डर हैं। पुराने ऑर्डर फ़िल्टर या खोज से मिलेंगे।',
  onlineSelectOrders: 'ऑर्डर चुनें',
  onlineOrderSelected: 'ऑर्डर {order} चुनें',
  onlineTablesUnknown: 'टेबल लोड नहीं हो सकीं',
  onlineReloadFailed: 'दिख रही जानकारी पुरानी हो सकती है।',
  onlineShareFailed: 'शेयर नहीं खुल सका',
  onlineStoreNotOpened: 'ब्राउज़र नहीं खुल सका',
  onlineRegenerateTitle: 'नया स्टोर लिंक बनाएँ?',
  onlineRegenerateBody: 'अभी का लिंक और छपे हुए कोड काम करना बंद कर देंगे।',
  deliveryAmountWrong: 'संख्या लिखें, 0 या उससे ज़्यादा।',
  deliveryPositionWrong: 'अक्षांश और देशांतर संख्या में लिखें, या नक्शे पर जगह चुनें।',
};
