/*
 * Fills one translated line with the facts of a library entry; empty texts become a dash, while
 * gst has no fallback, so a rate of 0 is not replaced.
 */
import { formatMsg, type TranslationTable } from '@/i18n';

interface Known {
  category: string;
  unit: string;
  gst: number;
  storage?: string;
}

export const libraryLine = (t: TranslationTable, { category, unit, gst, storage }: Known): string =>
  formatMsg(t.masterLibrarySuggestLine, {
    category: category || '—',
    unit: unit || '—',
    gst,
    storage: storage || '—',
  });
