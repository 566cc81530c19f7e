/*
 * Hindi counterparts of the English checkout texts, under the same keys.
 */
import type { checkoutEn } from '../en/checkout';

/**
 * The type demands exactly the English keys, so a missing or additional one fails the type check.
 * It doesn't compare the gaps: `{amount}`, `{what}` and `{paper}` must keep their names, or they
 * stay unfilled.
 */
export const checkoutHi: Record<keyof typeof checkoutEn, string> = {
  receiptNotSentTitle: 'WhatsApp रसीद नहीं भेजी गई',
  receiptNotSentBody: 'इस डिवाइस से भेजने के लिए Manual चुनें।',

  saleNotStoredTitle: 'ऑर्डर इस डिवाइस पर सहेजा नहीं गया',
  saleNotStoredBody: '{amount} का ऑर्डर सिर्फ ऐप खुला रहने तक सुरक्षित है। ऑर्डर सर्वर तक पहुँचने से पहले ऐप बंद न करें।',
  saleHeldWithout: 'वापस खोलने पर यह फिर से जोड़ें:\n{what}',
  saleRefusedLaterTitle: 'सर्वर ने ऑर्डर स्वीकार नहीं किया',
  saleLeftTitle: 'ऑर्डर सहेजा जा चुका है',
  saleLeftBody:
    'ऐप बंद होने पर {amount} का ऑर्डर सहेजा जा चुका था। अगर उसका बिल या किचन टिकट नहीं निकला, तो प्रिंट करें।',
  printerBusyBody: '{paper}: प्रिंटर काफी देर से बिजी है। उसे देखें, फिर प्रिंट करें।',
  saleLeftSkip: 'छोड़ें',
  saleLeftPrint: 'प्रिंट करें',
};
