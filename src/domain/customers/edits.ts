import { isRecord } from '@/utils/serverValues';
import type { CrmCustomer, CrmCustomerRow, CrmNote, CustomerChange } from './types';

/** What somebody does to a customer. */
export type CustomerEdit =
  | { kind: 'fields'; fields: CustomerChange }
  | { kind: 'note'; note: CrmNote }
  | { kind: 'tag'; tag: string; isOn: boolean }
  | { kind: 'deletion' };

/** Two tags are the same in any letter case. */
export const hasTag = (tags: readonly string[], tag: string): boolean =>
  tags.some((one) => one.toLowerCase() === tag.toLowerCase());

/** The customer as he is afterwards; null when he is gone. An edit that has been made already changes nothing. */
function withEdit<Customer extends CrmCustomer | CrmCustomerRow>(
  customer: Customer,
  edit: CustomerEdit,
): Customer | null {
  if (edit.kind === 'deletion') return null;
  if (edit.kind === 'fields') {
    // Lists don't have all of them.
    const shown = Object.entries(edit.fields).filter(([name]) => name in customer);
    return { ...customer, ...Object.fromEntries(shown) };
  }
  if (!('notes' in customer)) return customer;
  if (edit.kind === 'note') {
    const isKnown = customer.notes.some(({ _id }) => _id === edit.note._id);
    return isKnown ? customer : { ...customer, notes: [edit.note, ...customer.notes] };
  }
  const { tag, isOn } = edit;
  if (hasTag(customer.tags, tag) === isOn) return customer;
  const others = customer.tags.filter((one) => !hasTag([one], tag));
  return { ...customer, tags: isOn ? [...others, tag] : others };
}

/** One page of a list of customers. */
export interface CustomerPage {
  rows: CrmCustomerRow[];
  /** Of all that fit, on this page or not. */
  total: number;
}

/** The same for whatever is cached about customers: a list, one customer, or figures, which stay as they are. */
export function cachedWithEdit(data: unknown, id: string, edit: CustomerEdit): unknown {
  if (!isRecord(data)) return data;
  if (!Array.isArray(data.rows)) {
    // A customer's own page is left when he is deleted. Until then it shows him.
    return data.id === id ? (withEdit(data as unknown as CrmCustomer, edit) ?? data) : data;
  }
  const { rows, total } = data as unknown as CustomerPage;
  if (!rows.some((row) => row.id === id)) return data;
  const left = rows.flatMap((row) => (row.id === id ? (withEdit(row, edit) ?? []) : row));
  return { rows: left, total: total - (rows.length - left.length) };
}
