/*
 * Turns the replies about masters into typed records, so that screens needn't check what the
 * server has sent. Each reader takes an unknown value, opens it with `membersOf` and converts the
 * members one by one. Which members a master has depends on its type: `readMaster` takes them from
 * the type's configuration and converts each with `readMember`.
 */
import { entityId } from '@/utils/ids';
import { formatDecimal, membersOf, readFlag, textOf } from '@/utils/serverValues';
import { getMasterConfig, type InventoryMasterField } from './kinds';

/** A record of one kind. The members of its kind are undefined where nothing is set. */
export interface InventoryMasterRecord {
  _id: string;
  name: string;
  isActive: boolean;
  [field: string]: string | number | boolean | undefined;
}

export interface InventoryMastersDashboard {
  /** How many records there are of each type. */
  masterCounts: Readonly<Record<string, number>>;
  supplierCount?: number;
}

export interface HsnCodeRecord {
  _id: string;
  hsnCode: string;
  name: string;
  gstPercent: number;
  description: string;
}

function readMember({ type }: InventoryMasterField, value: unknown) {
  // Zero and `false` are values and pass; only these three count as "not set".
  if (value === undefined || value === null || value === '') return undefined;
  // Where `readFlag` can't decide, any truthy value counts as true.
  if (type === 'boolean') return readFlag(value) ?? Boolean(value);
  return type === 'number' ? formatDecimal(value) : textOf(value);
}

export function readMaster(type: string, sent: unknown): InventoryMasterRecord {
  const record = membersOf(sent);
  // A type without a configuration still gives a record, with `_id`, `name` and `isActive` alone.
  const fields = getMasterConfig(type)?.fields ?? [];
  // The fixed members come after the configured ones and win over a field with the same key. A
  // record is inactive only if the server clearly says so.
  return {
    ...Object.fromEntries(fields.map((field) => [field.key, readMember(field, record[field.key])])),
    _id: entityId(record),
    name: textOf(record.name),
    isActive: readFlag(record.isActive) !== false,
  };
}

export function readDashboard(sent: unknown): InventoryMastersDashboard {
  const { masterCounts, supplierCount } = membersOf(sent);
  const counts = Object.entries(membersOf(masterCounts));
  return {
    masterCounts: Object.fromEntries(counts.map(([type, count]) => [type, formatDecimal(count)])),
    ...(supplierCount != null && { supplierCount: formatDecimal(supplierCount) }),
  };
}

export function readHsnCode(sent: unknown): HsnCodeRecord {
  const record = membersOf(sent);
  // Without an id of its own, the record is known by its code.
  return {
    _id: entityId(record) || textOf(record.hsnCode),
    hsnCode: textOf(record.hsnCode),
    name: textOf(record.name),
    gstPercent: formatDecimal(record.gstPercent),
    description: textOf(record.description),
  };
}
