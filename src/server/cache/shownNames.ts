import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { kindOf, meantBy } from '@/server/offline/writeKinds';
import { membersOf, readText } from '@/utils/serverValues';
import { changeRecord } from './overlay';
import { getQueryClient } from './queryClientSingleton';

export function nameOf(record: unknown): string {
  const { name, title } = membersOf(record);
  return readText(name) || readText(title);
}

/** The name of the record that a write changes, as some screen has it; '' where none does. */
export function nameOfShown(write: OfflineMutation): string {
  const { id } = meantBy(write).params;
  const { shownIn } = kindOf(write) ?? {};
  if (!shownIn || !id) return '';
  let found = '';
  for (const { state } of getQueryClient()?.getQueryCache().findAll({ queryKey: shownIn }) ?? []) {
    changeRecord(state.data, id, (record) => {
      found ||= nameOf(record);
      return record;
    });
    if (found) break;
  }
  return found;
}
