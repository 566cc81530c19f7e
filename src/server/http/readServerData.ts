import { isRecord, type UnknownRecord } from '@/utils/serverValues';

/* Guests type names and notes, and older servers and other devices write what they like. */

/**
 * These signs reverse the direction of the text behind them: one in a guest's name would also turn the time and the amount
 * beside it.
 */
const DIRECTION_SIGN = /[\u202A-\u202E\u2066-\u2069]/;
const DIRECTION_SIGNS = /[\u202A-\u202E\u2066-\u2069]+/g;

const NAME_OR_PHONE = /(?:^n|N)ame(?:Roman|Hi)?$|(?:^p|P)hone$|(?:^m|M)obile$/;
const NOTE = /(?:^n|N)otes?$/;

type Kind = 'records' | 'name' | 'note' | 'other';

/** The dishes of an order, and what its guests ordered at a time. */
const isOfRecords = (key: string) => key === 'items' || key === 'qrOrderSegments';

const kinds = new Map<string, Kind>();

/** Remembered, since it is asked for tens of thousands of fields at once. */
function kindOf(key: string): Kind {
  const known = kinds.get(key);
  if (known) return known;
  const kind = isOfRecords(key)
    ? 'records'
    : NAME_OR_PHONE.test(key)
      ? 'name'
      : NOTE.test(key)
        ? 'note'
        : 'other';
  // Some records have ids as their keys: without a limit they would fill the memory.
  if (kinds.size < 2000) kinds.set(key, kind);
  return kind;
}

/**
 * What the server sends, as every screen may rely on it: `items` and `qrOrderSegments` are lists of records, names, notes and
 * phone numbers are texts, and no text holds signs for the writing direction. All else stays as it is. Changes the data in
 * place: a list of orders can be a megabyte.
 */
export function readServerData<T>(data: T): T {
  if (Array.isArray(data)) readEach(data);
  else if (isRecord(data)) readFields(data);
  return data;
}

function readEach(list: unknown[]): void {
  for (let place = 0; place < list.length; place += 1) {
    const value = list[place];
    if (typeof value === 'object') readServerData(value);
    else if (typeof value === 'string' && DIRECTION_SIGN.test(value)) list[place] = withoutSigns(value);
  }
}

function readFields(record: UnknownRecord): void {
  for (const key in record) {
    const value = record[key];
    if (typeof value !== 'object' && isOfRecords(key)) record[key] = [];
    else if (typeof value === 'string') {
      if (DIRECTION_SIGN.test(value)) record[key] = withoutSigns(value);
    } else if (typeof value === 'number') {
      const kind = kindOf(key);
      if (kind === 'name' || kind === 'note') record[key] = String(value);
    } else if (typeof value === 'object') {
      readServerData(value);
      readObject(record, key, value);
    }
  }
}

function readObject(record: UnknownRecord, key: string, value: object | null): void {
  const kind = kindOf(key);
  if (kind === 'records') {
    if (!Array.isArray(value)) record[key] = [];
    else if (!value.every(isRecord)) record[key] = value.filter(isRecord);
  } else if (value !== null && (kind === 'name' || (kind === 'note' && !Array.isArray(value)))) {
    // A customer's notes are a list.
    record[key] = '';
  }
}

const withoutSigns = (text: string) => text.replace(DIRECTION_SIGNS, '');
