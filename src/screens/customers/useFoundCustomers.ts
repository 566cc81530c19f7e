import { useState } from 'react';
import { useSettledText } from '@/components/useSettledText';
import type { CrmCustomerRow, CrmSegment } from '@/domain/customers/types';
import { useCustomers } from '@/domain/customers/useCustomers';
import { latinDigits } from '@/utils/latinDigits';
import { digitsOf, normalizeIndianMobileDigits } from '@/utils/phoneNumbers';

/** Searches on the server once the typing pauses. Without an answer it shows the loaded customers that fit. */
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
      // If no loaded customer fits, keep loading: only the server can say that there is none.
      data: isAnswered || rows.length > 0 ? page : undefined,
      isError: isError && term === text,
      refetch,
    },
    rows,
    /** How many customers fit in all. Undefined until the server has answered. */
    total: isAnswered ? data.total : undefined,
    contentKey: `${segment} ${text}`,
  };
}

/** The server stores numbers with ten digits, but people type or paste "+91 98220 45678". */
function wantedText(typed: string): string {
  const text = latinDigits(typed).trim();
  if (!/^\+?\d[\d\s()-]*$/.test(text)) return text;
  return normalizeIndianMobileDigits(text) || digitsOf(text.replace(/^\+91/, ''));
}

export type FoundCustomers = ReturnType<typeof useFoundCustomers>;

function fits(text: string) {
  const wanted = text.toLowerCase();
  return ({ name, phone }: CrmCustomerRow) => name.toLowerCase().includes(wanted) || phone.includes(wanted);
}
