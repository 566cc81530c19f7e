/*
 * Turns orders and push messages into one short text to be spoken in Hindi or English. Orders are
 * first reduced to a kind, a table, a customer and item lines, while a push message brings these
 * as loose fields. Both ways clean the table and the customer by the same rules, let the parts
 * function of the language choose and order the phrases, and join them at the end. An empty string
 * stands for "not known" throughout and makes its phrase disappear. Nothing is kept between calls.
 */
import { isGuestTableQrChannel, isOnlineCustomerChannelOrder } from '@/domain/orders/rules/channels';
import { STAND_IN_NAMES, soldSize } from '@/domain/orders/rules/printableNames';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { firstLetters } from '@/utils/firstLetters';
import { isRecord, readFlag, textOf } from '@/utils/serverValues';

/*
 * The sentences that the app speaks. Each consists of short parts that end with a danda, in English too: both voices pause
 * there.
 */

export type SpokenLanguage = 'hi' | 'en';

interface VoiceItem {
  name: string;
  qty: number;
}

type VoiceKind =
  | 'qr_new'
  | 'qr_addon'
  | 'waiter'
  | 'counter'
  | 'parcel'
  | 'payment'
  | 'waiter_call'
  | 'cancel_request'
  | 'change_request';

export interface KotVoiceMessageInput {
  /** Anything else is announced as an order of no special kind. */
  kind: VoiceKind | (string & {});
  lang: SpokenLanguage;
  /** As the order has it: "T4", "Table 12". */
  tableNumber?: string;
  customerName?: string;
  items?: readonly VoiceItem[];
  /**
   * Both flags count as off when left out, unlike those of a push message, which must say false to
   * silence anything.
   */
  announceCustomer?: boolean;
  announceItems?: boolean;
}

/**
 * The quantity is the index, so the empty first entry keeps "one" at 1. Above ten the lookup finds
 * nothing and the digits are used: 12 gives "12 Tea".
 */
const QUANTITY_WORDS = {
  hi: ['', 'एक', 'दो', 'तीन', 'चार', 'पांच', 'छह', 'सात', 'आठ', 'नौ', 'दस'],
  en: ['', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten'],
};

/**
 * Compared with the name in lower case, so an entry with a capital letter would never match.
 */
const GENERIC_CUSTOMERS = [...STAND_IN_NAMES, 'guest', 'customer', 'ग्राहक'];

/** Where an order without a table goes. */
const NO_TABLES = ['takeaway', 'delivery', 'counter', 'parcel', 'pickup', 'pre-order', 'online'];

/** "Table 5", "T7" and "t 3" are spoken as their numbers; "Terrace 2" stays. */
export function tableNumberForVoice(label: unknown): string {
  const text = textOf(label);
  if (NO_TABLES.includes(text.toLowerCase())) return '';
  // "Table T9" loses first the word and then the T, which leaves "9". The word goes only if no
  // letter follows, and the T only before a digit, so "Tableau 1" and "Terrace 2" pass unchanged.
  const number = text
    .replace(/^table(?!\p{L})\s*/iu, '')
    // The server puts a T before each table, also before "T7".
    .replace(/^t+\s*(?=\d)/i, '')
    .trim();
  return number || text;
}

/**
 * An empty table number falls back to the table's name; a table that isn't a record gives ''.
 */
export function tableNumberFromOrder({ table }: PosOrder): string {
  return isRecord(table) ? tableNumberForVoice(table.tableNumber || table.name) : '';
}

const LONGEST_NAME = 40;

/** Guests type their names themselves: nobody listens to one for a minute. */
export function customerNameForVoice(name: unknown): string {
  // Trimmed again after the cut, which may leave a space at the end.
  const text = firstLetters(textOf(name), LONGEST_NAME).trim();
  return GENERIC_CUSTOMERS.includes(text.toLowerCase()) ? '' : text;
}

export const customerNameFromOrder = ({ customerName }: PosOrder) => customerNameForVoice(customerName);

export const itemLinesFromOrder = ({ items }: PosOrder) => itemLinesFromPayload(items);

/**
 * Keeps the order of the lines, on which the summary relies: it names the first ones. What comes
 * out has a name and a quantity of at least 1.
 */
export function itemLinesFromPayload(lines: unknown): VoiceItem[] {
  if (!Array.isArray(lines)) return [];
  return lines.map(voiceItem).filter(({ name, qty }) => name !== '' && qty > 0);
}

function voiceItem(value: unknown): VoiceItem {
  // Anything but a record is read as an empty one. It ends up with quantity 0 and is filtered out
  // by the caller, so one bad line doesn't spoil the rest.
  const { menuItem, snapshotName, customName, name, quantity }: PosOrderItem = isRecord(value) ? value : {};
  const itemName = isRecord(menuItem) ? menuItem.name : null;
  // Only null or undefined moves on to the next name. An empty menu name therefore ends the
  // search, and the line is dropped.
  const spoken = textOf(itemName ?? snapshotName ?? customName ?? name);
  return {
    name: spoken + soldSize(spoken, snapshotName),
    qty: Math.max(0, Math.floor(Number(quantity)) || 0),
  };
}

export function resolveKotVoiceKind(order: PosOrder): VoiceKind {
  // Asked before the order type, because a guest's order can also be of type "qr" or "dine-in" and
  // would then be announced as entered by staff.
  if (order.customerTableQrOrder || isGuestTableQrChannel(order) || isOnlineCustomerChannelOrder(order)) {
    return 'qr_new';
  }
  const type = textOf(order.orderType).toLowerCase();
  if (type === 'takeaway') return 'parcel';
  // Whatever is left, such as a delivery or an order without a type, counts as a counter order.
  return ['dine-in', 'dine in', 'qr'].includes(type) ? 'waiter' : 'counter';
}

/** "two Roti and one Raita"; a long order is cut short, a very long one only counted. '' without items. */
export function summarizeItemsForVoice(items: readonly VoiceItem[], lang: SpokenLanguage): string {
  // Filtered here as well, since callers may pass lists that didn't come from an order.
  const lines = items.filter(({ name, qty }) => name.trim() && qty > 0);
  const [first, second] = lines;
  // The number of lines decides, not the quantity: a single line of 50 is still read out. Seven
  // lines with the quantities 1 to 7 become "28 items in total" and the first two names.
  if (lines.length >= 7 && first && second) {
    const total = lines.reduce((sum, { qty }) => sum + qty, 0);
    return lang === 'en'
      ? `order received for ${total} items in total. Main items ${first.name} and ${second.name}. Please check the KOT`
      : `कुल ${total} आइटम का ऑर्डर प्राप्त हुआ है। मुख्य आइटम ${first.name} और ${second.name}। कृपया के ओ टी देखें`;
  }
  // Four to six lines are read as the first three and a closing phrase for the others; exactly
  // three get no such phrase.
  const phrases = lines.slice(0, 3).map(({ name, qty }) => `${QUANTITY_WORDS[lang][qty] ?? qty} ${name}`);
  const others = lang === 'en' ? ', and other items' : ', तथा अन्य आइटम';
  return joinItemList(phrases, lang) + (lines.length > 3 ? others : '');
}

/**
 * Hindi has commas only. English puts "and" before the last phrase, with a comma in front of it
 * from three phrases on.
 */
function joinItemList(phrases: string[], lang: SpokenLanguage): string {
  if (lang === 'hi' || phrases.length < 2) return phrases.join(', ');
  const last = phrases.at(-1);
  return `${phrases.slice(0, -1).join(', ')}${phrases.length > 2 ? ',' : ''} and ${last}`;
}

/** Closes each part and leaves out the empty ones. */
const sentence = (parts: readonly string[]) =>
  parts
    .map((part) => part.trim())
    .filter(Boolean)
    .map((part) => (/[।.]$/.test(part) ? part : `${part}।`))
    .join(' ');

export function buildKotVoiceMessage(input: KotVoiceMessageInput): string {
  const { kind, lang, tableNumber, items = [], announceCustomer, announceItems } = input;
  const table = tableNumberForVoice(tableNumber);
  const customer = announceCustomer ? customerNameForVoice(input.customerName) : '';
  const summary = announceItems ? summarizeItemsForVoice(items, lang) : '';
  const parts = lang === 'en' ? englishParts : hindiParts;
  return sentence(parts(kind, table, customer, summary));
}

/**
 * A part may be empty or have spaces at its ends, because the joining step trims the parts and
 * drops empty ones.
 */
type Parts = (kind: string, table: string, customer: string, summary: string) => string[];

const englishParts: Parts = (kind, table, customer, summary) => {
  // With an empty table this is '' and not false, so it can go into the list or a template as it
  // is.
  const tablePart = table && `table number ${table}`;
  const customerPart = customer && `customer ${customer}`;
  switch (kind) {
    case 'qr_addon':
      return [`Additional order received${table && ` from ${tablePart}`}`, summary];
    case 'qr_new':
      // The request to check the order is only a substitute for missing items here; the Hindi
      // wording adds it after items too.
      return [
        `New QR order received${customer && ` from ${customer}`}`,
        tablePart,
        summary || 'please check the order',
      ];
    case 'waiter':
      return ['New order entered by staff', tablePart, customerPart, summary];
    case 'counter':
      return ['New counter order received', customerPart, summary];
    case 'parcel':
      return ['New parcel order received', customerPart, summary];
    case 'payment':
      return [`Payment received${table && ` for ${tablePart}`}`];
    case 'waiter_call':
      return [`Help requested from ${tablePart || 'a table'}`];
    case 'cancel_request':
      return [`${customerPart || 'A customer'}${table && ` at ${tablePart}`} wants to cancel the order`];
    case 'change_request':
      return [`${customerPart || 'A customer'}${table && ` at ${tablePart}`} wants to change the order`];
    default:
      return ['New order received'];
  }
};

/**
 * Shared with the push messages, so that both ways open with the same words.
 */
const NEW_QR_ORDER = 'नया क्यूआर ऑर्डर प्राप्त हुआ है';

const addOnPart = (table: string) => `${table && `टेबल नंबर ${table} से `}अतिरिक्त ऑर्डर प्राप्त हुआ है`;

/** Asks to look at the order unless the summary already does. */
const withRequest = (summary: string) => (summary.includes('कृपया') ? [summary] : [summary, 'कृपया ऑर्डर देखें']);

const hindiParts: Parts = (kind, table, customer, summary) => {
  const tablePart = table && `टेबल नंबर ${table}`;
  const customerPart = customer && `ग्राहक ${customer}`;
  switch (kind) {
    case 'qr_addon':
      return [addOnPart(table), summary];
    case 'qr_new':
      // Without a customer a space is left at the end, which is trimmed before the danda is set.
      // The summary of a long order already asks to look at the ticket, so no second request
      // follows.
      return [`${NEW_QR_ORDER} ${customerPart}`, tablePart, ...withRequest(summary)];
    case 'waiter':
      return ['स्टाफ द्वारा नया ऑर्डर दर्ज किया गया है', tablePart, customerPart, summary];
    case 'counter':
      return ['नया काउंटर ऑर्डर प्राप्त हुआ है', customerPart, summary];
    case 'parcel':
      return ['नया पार्सल ऑर्डर प्राप्त हुआ है', customerPart, summary];
    case 'payment':
      return [table ? `${tablePart} का भुगतान प्राप्त हुआ` : 'भुगतान प्राप्त हुआ'];
    case 'waiter_call':
      return [`${tablePart || 'टेबल'} से सहायता का अनुरोध`];
    case 'cancel_request':
      // The table is a sentence of its own here, whereas English puts it between the customer and
      // the wish.
      return [tablePart, `${customerPart || 'ग्राहक'} ऑर्डर रद्द करना चाहते हैं`];
    case 'change_request':
      return [tablePart, `${customerPart || 'ग्राहक'} ऑर्डर बदलना चाहते हैं`];
    default:
      return [`नया ऑर्डर आया है${table && `, ${tablePart}`}`];
  }
};

/** What a push message tells by its `orderEvent`; anything else is a guest's new order. */
const PUSH_KINDS: Partial<Record<string, VoiceKind>> = {
  QR_ORDER_ADD_ITEMS: 'qr_addon',
  PAYMENT_RECEIVED: 'payment',
  WAITER_CALL: 'waiter_call',
  WAITER_ORDER: 'waiter',
  STAFF_ORDER: 'waiter',
  COUNTER_ORDER: 'counter',
  PARCEL_ORDER: 'parcel',
  TAKEAWAY_ORDER: 'parcel',
};

/** The sentence for the fields of a push message, which brings its items as a ready summary. */
export function buildKotVoiceMessageFromFcm(
  data: Record<string, unknown>,
  lang: SpokenLanguage = 'hi',
): string {
  // An unknown or missing event falls back to a new guest order, so a push message always yields a
  // sentence.
  const kind = PUSH_KINDS[textOf(data.orderEvent).toUpperCase()] ?? 'qr_new';
  const table = tableNumberForVoice(data.tableName);
  const customer = readFlag(data.announceCustomer) === false ? '' : customerNameForVoice(data.customerName);
  // Only the two guest order kinds read out items; for a payment or a staff order a summary in the
  // data is ignored.
  const hasItems = kind.startsWith('qr') && readFlag(data.announceItems) !== false;
  // An empty voice summary also falls back to the plain one.
  const summary = hasItems ? textOf(data.voiceItemSummary) || textOf(data.itemSummary) : '';
  if (lang === 'en') return sentence(englishParts(kind, table, customer, summary));
  if (kind !== 'qr_new') return sentence(hindiParts(kind, table, customer, summary));
  // Differs from the wording for orders in one point: the customer follows the table as a separate
  // part instead of ending the first sentence.
  return sentence([
    NEW_QR_ORDER,
    table && `टेबल नंबर ${table}`,
    customer && `ग्राहक ${customer}`,
    ...withRequest(summary),
  ]);
}
