import { isYmd } from '@/utils/calendar';
import { digitsOf } from '@/utils/phoneNumbers';
import { CUSTOMER_TYPES, type CustomerChange } from './types';

/** Fields that the server would refuse. They are checked here, for without a network staff would hear of it hours later. */
export type ProfileFault = 'phone' | 'date' | 'customerType';

export const isFullPhoneNumber = (phone: string): boolean => digitsOf(phone).length >= 10;

/** A day or nothing. */
export const isDateText = (text: string): boolean => text.trim() === '' || isYmd(text.trim());

/** Staff type it by hand: "Walk in". Undefined when there is no such type. */
const readCustomerType = (typed: string): string | undefined => {
  const wanted =
    typed
      .trim()
      .toLowerCase()
      .replace(/[\s_-]+/g, '_') || 'regular';
  return CUSTOMER_TYPES.find((type) => type === wanted);
};

/** The first fault of edited fields; undefined when they can be sent. */
export function faultOf(fields: CustomerChange): ProfileFault | undefined {
  const { phone, birthday = '', anniversary = '', customerType = '' } = fields;
  if (phone !== undefined && !isFullPhoneNumber(phone)) return 'phone';
  if (!isDateText(birthday) || !isDateText(anniversary)) return 'date';
  return readCustomerType(customerType) ? undefined : 'customerType';
}

/** Edited fields without a fault, as they are sent and shown. */
export function tidied(fields: CustomerChange): CustomerChange {
  const texts = Object.entries(fields).map(([name, text]) => [name, text.trim()]);
  return {
    ...(Object.fromEntries(texts) as CustomerChange),
    ...(fields.phone !== undefined && { phone: digitsOf(fields.phone) }),
    ...(fields.customerType !== undefined && { customerType: readCustomerType(fields.customerType) }),
  };
}
