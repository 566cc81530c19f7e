/*
 * Holds the blank form for a new customer, finds its first mistake and builds the request body
 * from it. The form's type is derived from the blank values, so a field added there belongs to the
 * form at once. Check before building: the body is made without any checks of its own.
 */
import { isDateText, isFullPhoneNumber } from '@/domain/customers/profile';
import type { NewCustomer } from '@/domain/customers/types';
import { filled } from '@/utils/filled';
import { digitsOf } from '@/utils/phoneNumbers';

export const blankCustomer = {
  name: '',
  phone: '',
  alternatePhone: '',
  email: '',
  birthday: '',
  anniversary: '',
  gender: '',
  address: '',
  landmark: '',
  city: '',
  state: '',
  customerType: 'regular',
  companyName: '',
  gstNumber: '',
  tags: [] as string[],
  staffNote: '',
  allergies: '',
  dietaryPreferences: '',
};

export type NewCustomerForm = typeof blankCustomer;

/** The first mistake in the form, or null. */
export function faultOfNew(form: NewCustomerForm, dateWrong: string): string | null {
  // The order decides which mistake is told first: phone, then name, then dates.
  if (!isFullPhoneNumber(form.phone)) return 'Mobile number (10 digits) is required.';
  if (!form.name.trim()) return 'Name is required.';
  return isDateText(form.birthday) && isDateText(form.anniversary) ? null : dateWrong;
}

export function newCustomerBody(form: NewCustomerForm): NewCustomer {
  const { tags, customerType, phone, alternatePhone, address, landmark, city, state, ...texts } = form;
  // Parts of only blanks are dropped, so "MG Road", " ", "Pune" and "" become "MG Road, Pune" with
  // no stray commas.
  const places = [address, landmark, city, state].filter((part) => part.trim());
  // Phone, type, tags and source stand after the `filled` values, so they are in the body whatever
  // `filled` leaves out.
  return {
    ...filled({ ...texts, alternatePhone: digitsOf(alternatePhone), address: places.join(', ') }),
    phone: digitsOf(phone),
    customerType,
    tags,
    primarySource: 'manual',
  };
}
