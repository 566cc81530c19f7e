import type { customersEn } from '../en/customers';

export const customersHi: Record<keyof typeof customersEn, string> = {
  customerDeleted: 'यह ग्राहक हटा दिया गया है',
  customerDateWrong: 'तारीख़ साल, महीना और दिन के क्रम में लिखें: 1988-03-14',
  customerTypeWrong: 'ग्राहक का प्रकार इनमें से एक लिखें: Regular, VIP, Corporate, Walk in, Wholesale',
  customersWaiting: 'नए ग्राहक, नेटवर्क आने पर जुड़ेंगे',
  customersMore: '{count} और हैं। ढूँढने के लिए खोजें।',
};
