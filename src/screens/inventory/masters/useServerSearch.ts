import type { Load } from '@/components/Load';
import { useSettledText } from '@/components/useSettledText';

const NOTHING_YET = { data: [], isError: false, refetch: async () => undefined };

/** `text` is what to ask the server for: it follows what is typed, from the second letter on. */
export function useServerSearch(typed: string) {
  const wanted = typed.trim();
  const text = useSettledText(wanted, 300);
  const isTooShort = wanted.length < 2;
  /** Hides results that belong to an earlier text. */
  const resultOf = <Row>(load: Load<Row[]>): Load<Row[]> => {
    if (isTooShort) return NOTHING_YET;
    return text === wanted ? load : { ...load, data: undefined, isError: false };
  };
  return { text, isTooShort, resultOf };
}
