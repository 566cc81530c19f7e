import type { tableOrdersEn } from '../en/tableOrders';

export const tableOrdersHi: typeof tableOrdersEn = {
  tablePaymentLostTitle: 'भुगतान दर्ज नहीं हुआ',
  tablePaymentOtherTitle: 'यह भुगतान जाँचें',
  tablePaymentPlace: 'टेबल {table}:',
  tablePaymentOrderClosed: 'इसका ऑर्डर अब खुला नहीं है।',
  tablePaymentLost: 'यहाँ लिया गया {amount} का भुगतान ({method}) किसी ऑर्डर में नहीं है।',
  tablePaymentOther: 'यहाँ {amount} लिए गए ({method}), लेकिन ऑर्डर {booked} ({bookedMethod}) पर दर्ज है।',
  tablePaymentCheckOrders: 'ऑर्डर सूची देखें।',
  tableUnsentOtherOrderBody:
    '{count} न भेजे गए आइटम इस टेबल के दूसरे ऑर्डर के लिए लिखे गए थे। वे अब खुलने वाले ऑर्डर में जाएँगे।',
  tableOrderEndedTitle: 'ऑर्डर समाप्त हो चुका है',
  tableOrderEndedBody: '{table} · किसी दूसरे डिवाइस पर भुगतान हुआ या रद्द किया गया।',
  tableToastAdditionRejectedSubtitle: '{table} · चालू ऑर्डर वैसा ही रहेगा।',
  tableRejectAdditionHint: 'मेहमान जो जोड़ना चाहता है, उसे अस्वीकार करता है। चालू ऑर्डर बना रहेगा।',
  tableRejectOneHint: 'केवल इस मेहमान का ऑर्डर रद्द होगा। बाकी ऑर्डर बने रहेंगे।',
  tableFreeOneConfirmBody: '{table} का ऑर्डर {order} बिना बिल के रद्द होगा। बाकी ऑर्डर बने रहेंगे।',
  tableToastOthersStay: '{table} · बाकी ऑर्डर बने रहेंगे।',
  tableToastOrderCancelledTitle: 'ऑर्डर रद्द हुआ',
  tableAdditionBanner: 'मेहमान इस ऑर्डर में डिश जोड़ना चाहता है। पकाने और बिल में जोड़ने से पहले स्वीकार करें।',
  tableKotCheckPrinter: 'प्रिंटर कनेक्शन जाँचें और फिर कोशिश करें।',
  dineBillConfirmedNow: 'ऑर्डर अभी सर्वर पर पहुँचा है। राशि जाँचें, फिर दोबारा भुगतान लें।',
  dineBillChanged: 'इस बीच ऑर्डर बदल गया है। राशि जाँचें, फिर दोबारा भुगतान लें।',
  dineSendFirst: 'इस टेबल पर नए आइटम हैं। पहले उन्हें किचन में भेजें।',
  dineTryAgain: 'फिर कोशिश करें',
  dinePaymentOpenTitle: 'भुगतान दर्ज नहीं हुआ',
  dinePaymentOpenBody: 'ऑर्डर अब भी अपनी टेबल पर खुला है।',
};
