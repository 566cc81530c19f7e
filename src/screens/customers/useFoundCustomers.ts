import { useSettledText } from '@/components/useSettledText';
import type { CrmCustomerRow, CrmSegment } from '@/domain/customers/types';
import { useCustomers } from '@/domain/customers/useCustomers';

/**
 * The server searches once the typing rests for a moment. Until it has answered, what fits of the rows that are there
 * already is shown.
 */
export function useFoundCustomers(typed: string, segment: CrmSegment | 'all', settledMs: number) {
  const text = typed.trim();
  const term = useSettledText(text, settledMs);
  const { data, isPlaceholderData, isError, refetch } = useCustomers(term, segment);
  const isAnswered = term === text && !isPlaceholderData;
  const rows = data && (isAnswered ? data.rows : data.rows.filter(fits(text)));
  return {
    load: {
      // Only the server knows whether there is nobody.
      data: isAnswered || rows?.length ? data : undefined,
      isError: isError && term === text,
      refetch,
    },
    rows: rows ?? [],
    /** How many there are in all; unknown while the server is asked. */
    total: isAnswered ? data?.total : undefined,
    contentKey: `${segment} ${text}`,
  };
}

export type FoundCustomers = ReturnType<typeof useFoundCustomers>;

function fits(text: string) {
  const wanted = text.toLowerCase();
  return ({ name, phone }: CrmCustomerRow) => name.toLowerCase().includes(wanted) || phone.includes(wanted);
}
