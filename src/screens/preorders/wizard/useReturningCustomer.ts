import { useEffect, useRef, useState } from 'react';
import { orderAPI } from '@/domain/orders/api';
import { isValidPreorderPhone, normalizePhoneDigits } from '@/domain/preorders/fulfillment';
import { dialogs } from '@/platform/dialogs';
import { formatDecimal, isRecord, readText, unwrapData } from '@/utils/serverValues';

export interface ReturningCustomer {
  name: string;
  phone: string;
  email: string;
  orderCount: number;
}

function readCustomer(body: unknown): ReturningCustomer | null {
  const data = unwrapData<unknown>(body);
  if (!isRecord(data) || data.found !== true) return null;
  const { name, phone, email, orderCount } = data;
  return {
    name: readText(name),
    phone: readText(phone),
    email: readText(email),
    orderCount: formatDecimal(orderCount),
  };
}

/** Looks up the customer by the typed number. If the number has changed when the answer comes, the answer is dropped. */
export function useReturningCustomer(phone: string, onFound: (customer: ReturningCustomer) => void) {
  const digits = normalizePhoneDigits(phone);
  const [found, setFound] = useState<{ digits: string; customer: ReturningCustomer } | null>(null);
  const [isSearching, setSearching] = useState(false);
  const latest = useRef({ digits, onFound });
  useEffect(() => {
    latest.current = { digits, onFound };
    // Nobody waits for the answer once the wizard is closed.
    return () => {
      latest.current = { digits: '', onFound };
    };
  });

  async function search(): Promise<void> {
    if (!isValidPreorderPhone(phone)) {
      void dialogs.alert('Mobile number', 'Enter a valid 10-digit mobile number.');
      return;
    }
    setSearching(true);
    try {
      const { data } = await orderAPI.lookupCustomerByPhone(digits);
      const customer = readCustomer(data);
      if (latest.current.digits !== digits) return;
      setFound(customer && { digits, customer });
      if (customer) latest.current.onFound(customer);
    } catch {
      if (latest.current.digits !== digits) return;
      setFound(null);
      void dialogs.alert('Lookup failed', 'Could not search customer. You can still enter details manually.');
    } finally {
      setSearching(false);
    }
  }
  return { customer: found?.digits === digits ? found.customer : null, isSearching, search };
}

export type CustomerSearch = ReturnType<typeof useReturningCustomer>;
