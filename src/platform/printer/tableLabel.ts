import { plain } from './text';

/** "T5" and "5" need the word before them; "Counter", "Parcel" or "Terrace 2" speak for themselves. */
export function tableLabel(tableName: unknown): string {
  const name = plain(tableName);
  return /^[A-Za-z]?-?\d+[A-Za-z]?$/.test(name) ? `Table ${name}` : name;
}
