/*
 * Hindi texts for online orders: accepting and rejecting them, items a guest adds later, the store
 * link and the delivery settings.
 */
import type { onlineOrdersEn } from '../en/onlineOrders';

/**
 * Placeholders may stand in another order than in English, because the test sorts them before
 * comparing. With total 5 and count 2, the text for failed changes reads "of 5, 2 orders", which
 * is the natural order in Hindi.
 */
export const onlineOrdersHi: Record<keyof typeof onlineOrdersEn, string> = {
  onlineLoadFailed: 'ऑनलाइन ऑर्डर लोड नहीं हो सके',
  onlineBulkRejectTitle: '{count} ऑर्डर अस्वीकार करें?',
  onlineBulkRejectBody: 'ये अस्वीकार हो जाएंगे और ग्राहकों को बता दिया जाएगा।',
  onlineBulkSomeFailed: '{total} में से {count} ऑर्डर में बदलाव नहीं हुआ। ऐसे ऑर्डर अब भी चुने हुए हैं।',
  onlineAcceptSomeFailed: '{total} में से {count} ऑर्डर को स्वीकार नहीं किया जा सका।',
  onlineRejectAdditionTitle: 'जोड़े गए आइटम अस्वीकार करें?',
  onlineRejectAdditionBody: 'बाकी ऑर्डर जारी रहेगा।',
  onlineOrderMovedOn: 'इस बीच किसी ने यह ऑर्डर बदल दिया। कृपया इसे फिर से देखें।',
  onlineAdditionWaits: 'ग्राहक ने जोड़ा:',
  onlineOlderOrders: 'ये {total} में से सबसे नए {count} ऑर्डर हैं। पुराने ऑर्डर फिल्टर या खोज से मिलेंगे।',
  onlineSelectOrders: 'ऑर्डर चुनें',
  onlineOrderSelected: 'ऑर्डर {order} चुनें',
  onlineTablesUnknown: 'टेबल लोड नहीं हो सकीं',
  onlineReloadFailed: 'दिख रही जानकारी पुरानी हो सकती है।',
  onlineShareFailed: 'शेयर नहीं खुल सका',
  onlineStoreNotOpened: 'ब्राउज़र नहीं खुल सका',
  onlineRegenerateTitle: 'नया स्टोर लिंक बनाएं?',
  onlineRegenerateBody: 'अभी का लिंक और छपे हुए कोड काम करना बंद कर देंगे।',
  deliveryAmountWrong: 'संख्या लिखें, 0 या उससे ज्यादा।',
  deliveryPositionWrong: 'Latitude और Longitude में संख्या लिखें, या नक्शे पर जगह चुनें।',
};
