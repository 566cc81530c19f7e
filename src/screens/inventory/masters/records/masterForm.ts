/*
 * Converts between master records, the texts of a form and request bodies, guided by the fields of
 * the kind. findFault has to run before formToPayload: an unreadable number would otherwise go
 * into the body as null.
 */
import type { InventoryMasterField } from '@/domain/inventory/masters/kinds';
import type { InventoryMasterRecord } from '@/domain/inventory/masters/readRecords';
import { exactNumber, readQuantity } from '@/domain/inventory/quantities';

/** A text for each field; "true" or "false" for a switch. */
export type MasterForm = Record<string, string>;

type Fields = readonly InventoryMasterField[];

export const initialValues = (fields: Fields): MasterForm =>
  Object.fromEntries(
    fields.map(({ key, type, options }) => [key, type === 'boolean' ? 'true' : (options?.[0]?.value ?? '')]),
  );

/**
 * A member that is undefined keeps its starting value. Null must be gone before this step, since
 * String would turn it into the text 'null'.
 */
export function recordToForm(record: InventoryMasterRecord, fields: Fields): MasterForm {
  const known = fields.flatMap(({ key }) => {
    const value = record[key];
    if (value === undefined) return [];
    return [[key, typeof value === 'number' ? exactNumber(value) : String(value)]];
  });
  return { ...initialValues(fields), ...Object.fromEntries(known) };
}

/** Sends empty texts too: the server keeps the old value of a member that is missing. */
export function formToPayload(form: Partial<MasterForm>, fields: Fields) {
  // Keys that are not in the form stay out of the body, which lets the caller pass only the
  // changes; it also makes the assertion on form[key] below hold.
  const given = fields.filter(({ key }) => form[key] !== undefined);
  return Object.fromEntries(
    given.map(({ key, type }) => {
      const text = form[key]!.trim();
      if (type === 'boolean') return [key, text === 'true'];
      return [key, type === 'number' && text ? readQuantity(text) : text];
    }),
  );
}

/**
 * Looks for missing fields in the whole form first, then for unreadable numbers, and returns the
 * first hit or undefined. Blanks count as missing; a switch that is off does not, since its text
 * is 'false'. An empty optional number passes.
 */
export function findFault(form: MasterForm, fields: Fields) {
  const textOf = ({ key }: InventoryMasterField) => form[key]?.trim() ?? '';
  const missing = fields.find((field) => field.required && !textOf(field));
  if (missing) return { kind: 'missing', field: missing } as const;
  const field = fields.find(
    (one) => one.type === 'number' && textOf(one) && readQuantity(textOf(one)) === null,
  );
  return field && ({ kind: 'noNumber', field } as const);
}
