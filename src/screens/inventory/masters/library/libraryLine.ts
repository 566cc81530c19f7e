import { formatMsg, type TranslationTable } from '@/i18n';

interface Known {
  category: string;
  unit: string;
  gst: number;
  storage?: string;
}

/** What the library knows of an ingredient; a dash for what it doesn't. */
export const libraryLine = (t: TranslationTable, { category, unit, gst, storage }: Known): string =>
  formatMsg(t.masterLibrarySuggestLine, {
    category: category || '—',
    unit: unit || '—',
    gst,
    storage: storage || '—',
  });
