/**
 * English texts about customers; the caller fills `{count}` with the number of customers not
 * listed.
 */
export const customersEn = {
  customerDeleted: 'This customer was deleted',
  customerDateWrong: 'Please write dates as year, month and day: 1988-03-14.',
  customerTypeWrong: 'The customer type is one of: Regular, VIP, Corporate, Walk in, Wholesale.',
  customersWaiting: 'New, waiting for the network',
  customersMore: '{count} more. Search to find them.',
};
