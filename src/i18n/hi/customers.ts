/*
 * Hindi texts about customer records and mistakes in entering them.
 */
import type { customersEn } from '../en/customers';

/**
 * The customer types stay in English because the text tells the user to write one of exactly
 * these.
 */
export const customersHi: Record<keyof typeof customersEn, string> = {
  customerDeleted: 'यह ग्राहक हटा दिया गया है',
  customerDateWrong: 'तारीख साल-महीना-दिन में लिखें, जैसे 1988-03-14।',
  customerTypeWrong: 'ग्राहक का प्रकार इनमें से एक लिखें: Regular, VIP, Corporate, Walk in, Wholesale',
  customersWaiting: 'नए ग्राहक, नेटवर्क आने पर जुड़ेंगे',
  customersMore: '{count} ग्राहक और हैं। नाम या फोन नंबर से खोजें।',
};
