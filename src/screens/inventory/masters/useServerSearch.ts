import type { Load } from '@/components/Load';
import { useSettledText } from '@/components/useSettledText';

const NOTHING_YET = { data: [], isError: false, refetch: async () => undefined };

/** For a search that the server answers, from the second letter on: `text` is what to ask for. */
export function useServerSearch(typed: string) {
  const wanted = typed.trim();
  const text = useSettledText(wanted, 300);
  const isTooShort = wanted.length < 2;
  /** What was found for the letters before isn't shown for the present ones. */
  const resultOf = <Row>(load: Load<Row[]>): Load<Row[]> => {
    if (isTooShort) return NOTHING_YET;
    return text === wanted ? load : { ...load, data: undefined, isError: false };
  };
  return { text, isTooShort, resultOf };
}
