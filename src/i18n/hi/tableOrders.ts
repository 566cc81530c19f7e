/*
 * Hindi texts for orders at tables: payments that don't match an order, items not yet sent to the
 * kitchen, guests' additions and orders that ended elsewhere. Many start with or contain {table},
 * so the name that is filled in has to read well both before a dot and inside a sentence.
 */
import type { tableOrdersEn } from '../en/tableOrders';

/**
 * Takes the type of the English table itself, which works as long as its values are typed as plain
 * strings and not as literals. In the text for a differing payment, {amount} and {method} are what
 * was taken here, {booked} and {bookedMethod} what the order holds.
 */
export const tableOrdersHi: typeof tableOrdersEn = {
  tablePaymentLostTitle: 'भुगतान दर्ज नहीं हुआ',
  tablePaymentOtherTitle: 'यह भुगतान जाँचें',
  tablePaymentPlace: 'टेबल {table}:',
  tablePaymentOrderClosed: 'इसका ऑर्डर अब खुला नहीं है।',
  tablePaymentLost: 'यहाँ लिया गया {amount} का भुगतान ({method}) किसी ऑर्डर में नहीं है।',
  tablePaymentOther: 'यहाँ {amount} लिए गए ({method}), लेकिन ऑर्डर में {booked} ({bookedMethod}) दर्ज हैं।',
  tablePaymentCheckOrders: 'ऑर्डर सूची देखें।',
  tableUnsentOtherOrderBody:
    'इस टेबल के दूसरे ऑर्डर से भेजना बाकी: {count} आइटम। इन्हें अब खुलने वाले ऑर्डर में जोड़ दिया जाएगा।',
  tableOrderEndedTitle: 'यह ऑर्डर बंद हो चुका है',
  tableOrderEndedBody: '{table} · दूसरे डिवाइस पर इसका भुगतान हो गया या ऑर्डर रद्द हो गया।',
  tableToastAdditionRejectedSubtitle: '{table} · चालू ऑर्डर वैसा ही रहेगा।',
  tableRejectAdditionHint: 'ग्राहक के नए आइटम नहीं लिए जाएंगे। चालू ऑर्डर बना रहेगा।',
  tableRejectOneHint: 'केवल इस ग्राहक का ऑर्डर रद्द होगा। बाकी ऑर्डर बने रहेंगे।',
  tableFreeOneConfirmBody: '{table} का ऑर्डर {order} बिना बिल के हट जाएगा। बाकी ऑर्डर बने रहेंगे।',
  tableToastOthersStay: '{table} · बाकी ऑर्डर बने रहेंगे।',
  tableToastOrderCancelledTitle: 'ऑर्डर रद्द हुआ',
  tableAdditionBanner: 'ग्राहक इस ऑर्डर में आइटम जोड़ना चाहते हैं। पकाने और बिल में जोड़ने से पहले स्वीकार करें।',
  tableKotCheckPrinter: 'प्रिंटर कनेक्शन जाँचें और फिर कोशिश करें।',
  dineBillConfirmedNow: 'ऑर्डर अभी सर्वर पर पहुँचा है। रकम जाँचें, फिर दोबारा भुगतान लें।',
  dineBillChanged: 'इस बीच ऑर्डर बदल गया है। रकम जाँचें, फिर दोबारा भुगतान लें।',
  dineSendFirst: 'इस टेबल पर नए आइटम हैं। पहले उन्हें किचन में भेजें।',
  dineTryAgain: 'फिर कोशिश करें',
  dinePaymentOpenTitle: 'भुगतान दर्ज नहीं हुआ',
  dinePaymentOpenBody: 'ऑर्डर अब भी अपनी टेबल पर खुला है।',
};
