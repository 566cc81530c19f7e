import { isRecord, textOf } from './serverValues';

/** The id of a server record: `_id`, else `id`; '' when it has neither. */
export function entityId(record: unknown): string {
  if (typeof record !== 'object' || record === null) return '';
  const { _id, id } = record as { _id?: unknown; id?: unknown };
  return String(_id || id || '');
}

/** The same where the server may have sent the record's id in its place. */
export const referredId = (sent: unknown): string => (isRecord(sent) ? entityId(sent) : textOf(sent));

/** Ids made by the server are 24 hexadecimal characters; anything else was made on a device. */
export function isServerId(id: unknown): id is string {
  return typeof id === 'string' && /^[0-9a-f]{24}$/i.test(id);
}
