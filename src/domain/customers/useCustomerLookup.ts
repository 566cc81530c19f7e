import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { digitsOf } from '@/utils/phoneNumbers';
import { readText, unwrapData } from '@/utils/serverValues';
import { crmAPI } from './api';
import type { CrmPhoneLookupResult } from './types';

/** "none": no answer, also when nobody was asked yet. */
export type CustomerLookupStatus = 'none' | 'found' | 'new';

interface Lookup {
  digits: string;
  status: CustomerLookupStatus;
  isSearching: boolean;
}

const DIGITS = 10;
const SETTLED_MS = 400;

async function lookUp(digits: string): Promise<{ status: CustomerLookupStatus; name: string }> {
  try {
    const { data } = await crmAPI.getCustomerByPhone(digits);
    const { found, name } = unwrapData<CrmPhoneLookupResult | null>(data) ?? {};
    return { status: found === true ? 'found' : 'new', name: readText(name) };
  } catch {
    // The sale goes on without the customer's name.
    return { status: 'none', name: '' };
  }
}

/**
 * Looks a mobile number up among the restaurant's customers once it is complete and has been still for a moment. An answer
 * that comes when another number stands in the field is dropped.
 */
export function useCustomerLookup(
  phone: string,
  onFound: (customer: { name: string; phone: string }) => void,
) {
  const digits = digitsOf(phone).slice(-DIGITS);
  const [lookup, setLookup] = useState<Lookup | null>(null);
  const wanted = useRef('');
  const whenFound = useRef(onFound);
  useEffect(() => {
    whenFound.current = onFound;
  }, [onFound]);

  async function search(): Promise<void> {
    setLookup({ digits, status: 'none', isSearching: true });
    const { status, name } = await lookUp(digits);
    if (wanted.current !== digits) return;
    setLookup({ digits, status, isSearching: false });
    if (status === 'found') whenFound.current({ name, phone: digits });
  }
  const searchSettled = useEffectEvent(() => {
    // Unless staff have asked already.
    if (lookup?.digits !== digits) void search();
  });

  useEffect(() => {
    wanted.current = digits;
    if (digits.length < DIGITS) {
      setLookup(null);
      return;
    }
    const timer = setTimeout(searchSettled, SETTLED_MS);
    return () => {
      clearTimeout(timer);
      wanted.current = '';
    };
  }, [digits]);

  const current = lookup?.digits === digits ? lookup : null;
  const isSearching = current?.isSearching ?? false;
  return {
    status: current?.status ?? 'none',
    isSearching,
    missingDigits: DIGITS - digits.length,
    /** Null while there is nothing to look up. */
    search: digits.length === DIGITS && !isSearching ? () => void search() : null,
  };
}
