/*
 * Turns the support details in `appInfo` into constants for phone lines, departments, mail and
 * legal pages. All of them are worked out once, when the module loads, so a later change in
 * `appInfo` doesn't reach them. The lines come first, and the lists and departments are built from
 * those same values; the formatters and the lookup only read them.
 */
import { appInfo } from '@/platform/appInfo';
import { isStoreChannel } from '../../../buildSettings';

export interface SupportPhoneLine {
  /** Twelve digits, the country code first, without "+": for chat links and dialling. */
  e164: string;
  display: string;
}

export interface SupportDepartment extends SupportPhoneLine {
  id: 'technical' | 'sales' | 'billing' | 'account';
  /** Whether it is offered a chat and a call. */
  whatsapp: boolean;
  call: boolean;
}

/**
 * Cuts off the first two digits and writes a fixed +91 before two groups of five. A position
 * without a number gives an empty `e164` instead of an error.
 */
function phoneLine(position: number): SupportPhoneLine {
  const e164 = appInfo.supportPhones[position] ?? '';
  return { e164, display: `+91 ${e164.slice(2, 7)} ${e164.slice(7)}` };
}

/**
 * The position in `appInfo.supportPhones` alone decides what a number is for, so that list can't
 * be reordered freely.
 */
const primary = phoneLine(0);
const alternate = phoneLine(1);
const technical = phoneLine(2);
const sales = phoneLine(3);

export const { e164: SUPPORT_PHONE_E164, display: SUPPORT_PHONE_DISPLAY } = primary;
export const { e164: SUPPORT_PHONE_ALT_E164, display: SUPPORT_PHONE_ALT_DISPLAY } = alternate;
/** The lines for whoever just needs help. */
export const SUPPORT_HERO_LINES: readonly SupportPhoneLine[] = [primary, alternate];
export const SUPPORT_PHONES: readonly SupportPhoneLine[] = [primary, alternate, technical, sales];

const everyWay = { whatsapp: true, call: true };
/**
 * Billing and account have no number of their own: they share the two general lines.
 */
export const SUPPORT_DEPARTMENTS: readonly SupportDepartment[] = [
  { id: 'technical', ...technical, ...everyWay },
  { id: 'sales', ...sales, ...everyWay },
  { id: 'billing', ...primary, ...everyWay },
  { id: 'account', ...alternate, ...everyWay },
];

export const SUPPORT_EMAIL = appInfo.supportEmail;
export const SUPPORT_EMAILS: readonly string[] = [SUPPORT_EMAIL];
export const SUPPORT_HOURS = appInfo.supportHours;

/**
 * Slashes at the end of the website are dropped first, so that exactly one stands before the path.
 */
const page = (path: string) => `${appInfo.website.replace(/\/+$/, '')}/${path}`;

export const LEGAL_URLS = {
  privacy: page('privacy-policy'),
  terms: page('terms-and-conditions'),
  accountDelete: page('account-deletion'),
  refundPolicy: page('refund-policy'),
  cookiePolicy: page('cookie-policy'),
  contactUs: page('contact-us'),
  supportEmail: SUPPORT_EMAIL,
  supportEmails: SUPPORT_EMAILS,
} as const;

/**
 * `supportNumbers` binds only spaces between two digits, so a text can still break at this dot.
 */
export const formatSupportPhonesDisplay = (lines: readonly SupportPhoneLine[]): string =>
  lines.map(({ display }) => display).join(' · ');

export const formatSupportEmailsDisplay = (emails: readonly string[] = SUPPORT_EMAILS): string =>
  emails.join(' · ');

export const departmentById = (id: string): SupportDepartment | undefined =>
  SUPPORT_DEPARTMENTS.find((department) => department.id === id);

/** A store build is updated by the store alone. */
export const isPlayStoreDistribution = (): boolean => isStoreChannel(appInfo.channel);
