/*
 * Turns a table's order into the flat rows of the sheet's list. The order view gets headings, new
 * lines, sent lines and the row for the notes; the bill view gets the sent lines merged under a
 * single heading. Both views make their line rows through the same helper, so ids are built alike.
 */
import type { IconName } from '@/components/Icon';
import { dineInLineKey, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import type { AppLanguage } from '@/i18n';
import { sentSections } from './sentSections';

/** The rows of the sheet's list. "notes" is the note for the kitchen. */
export type SheetRow = { id: string } & (
  | { kind: 'heading'; title: string; hint?: string; badge?: string; icon?: IconName }
  | { kind: 'new' | 'sent'; line: CartLine }
  | { kind: 'notes' }
);

/**
 * The id joins kind, part and line key, so a dish that is both new and already sent gives two
 * different ids, such as "new:" and "sent0:" before the same key.
 */
const lineRows = (kind: 'new' | 'sent', lines: readonly CartLine[], part = ''): SheetRow[] =>
  lines.map((line) => ({ id: `${kind}${part}:${dineInLineKey(line)}`, kind, line }));

const NOTES: SheetRow = { id: 'notes', kind: 'notes' };

/** The new lines, which the button sends, come first: nobody finds two new dishes below forty old ones. */
export function orderRows(row: TableOrderRow, language: AppLanguage): SheetRow[] {
  const { items, sentItems } = row;
  const isFirst = sentItems.length === 0;
  // The section's index goes into the heading's id and into those of its lines: the same dish sent
  // in two sections would otherwise give the same id twice.
  const sent = isFirst
    ? []
    : sentSections(row, language).flatMap(({ kind, title, badge, lines }, index): SheetRow[] => [
        {
          id: `section ${index}`,
          kind: 'heading',
          title,
          badge,
          icon: kind === 'addon' ? 'add-circle-outline' : 'restaurant-outline',
        },
        ...lineRows('sent', lines, String(index)),
      ]);
  // Without new lines the notes move to the end. An order with no lines at all still gives the
  // notes row.
  if (items.length === 0) return [...sent, NOTES];
  const added: SheetRow = {
    id: 'new',
    kind: 'heading',
    title: `${isFirst ? 'Items to send' : 'New items'} (${items.length})`,
    hint: isFirst
      ? 'First KOT for this table — review quantities, then send to kitchen'
      : 'Extra items — review quantities, then send to kitchen',
  };
  return [added, ...lineRows('new', items), NOTES, ...sent];
}

export function billRows({ sentItems }: TableOrderRow): SheetRow[] {
  const lines = mergeDineInCartLines(sentItems);
  if (lines.length === 0) return [];
  // Counted after the merge, so the badge agrees with the rows below it: "1 line", "3 lines".
  const badge = `${lines.length} line${lines.length === 1 ? '' : 's'}`;
  return [{ id: 'bill', kind: 'heading', title: 'Bill preview', badge }, ...lineRows('sent', lines)];
}
