import { samplePeople } from '@sandbox/accounts/seed';
import type { Sandbox } from './sandbox';

/** Somebody of the sample restaurant, by what they do there. */
export type Person = 'owner' | 'subadmin' | 'superadmin' | 'admin' | 'cashier' | 'waiter' | 'cook';

export function accountOf(person: Person): { signIn: string; password: string } {
  const account = samplePeople.find(({ role, staffRole }) => (staffRole ?? role).toLowerCase() === person);
  if (!account) throw new Error(`Nobody in the sample restaurant is "${person}".`);
  return account;
}

/** Somebody at another till takes the money for an order. */
export async function payElsewhere({ url }: Sandbox, orderId: string): Promise<void> {
  const send = async (method: string, path: string, body: unknown, headers = {}) => {
    const response = await fetch(`${url}/api${path}`, {
      method,
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${path} answers ${response.status}`);
    return (await response.json()) as { data: { accessToken: string } };
  };
  const { signIn, password } = accountOf('owner');
  const { data } = await send('POST', '/auth/login', { email: signIn, password });
  const headers = { Authorization: `Bearer ${data.accessToken}` };
  await send('PUT', `/orders/${orderId}/mark-paid`, { paymentMethod: 'cash' }, headers);
}
