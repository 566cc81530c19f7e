import { useState } from 'react';
import { useSettledText } from '@/components/useSettledText';
import type { CrmCustomerRow, CrmSegment } from '@/domain/customers/types';
import { useCustomers } from '@/domain/customers/useCustomers';
import { digitsOf, normalizeIndianMobileDigits } from '@/utils/phoneNumbers';

/**
 * The server searches once the typing rests for a moment. Until it has answered, and where it can't be asked, what fits of
 * the rows that are there already is shown.
 */
export function useFoundCustomers(typed: string, segment: CrmSegment | 'all', settledMs: number) {
  const text = wantedText(typed);
  const term = useSettledText(text, settledMs);
  const { data, isPlaceholderData, isError, refetch } = useCustomers(term, segment);
  const [last, setLast] = useState({ segment, page: data });
  if (data && !isPlaceholderData && data !== last.page) setLast({ segment, page: data });

  const isAnswered = term === text && !isPlaceholderData && data !== undefined;
  const page = data ?? (last.segment === segment ? last.page : undefined);
  const rows = isAnswered ? data.rows : (page?.rows.filter(fits(text)) ?? []);
  return {
    load: {
      // Only the server knows whether there is nobody.
      data: isAnswered || rows.length > 0 ? page : undefined,
      isError: isError && term === text,
      refetch,
    },
    rows,
    /** How many there are in all; unknown until the server has told it. */
    total: isAnswered ? data.total : undefined,
    contentKey: `${segment} ${text}`,
  };
}

/** The server has ten digits; people also write or paste "+91 98220 45678". */
function wantedText(typed: string): string {
  const text = typed.trim();
  if (!/^\+?\d[\d\s()-]*$/.test(text)) return text;
  return normalizeIndianMobileDigits(text) || digitsOf(text.replace(/^\+91/, ''));
}

export type FoundCustomers = ReturnType<typeof useFoundCustomers>;

function fits(text: string) {
  const wanted = text.toLowerCase();
  return ({ name, phone }: CrmCustomerRow) => name.toLowerCase().includes(wanted) || phone.includes(wanted);
}
