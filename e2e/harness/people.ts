import { samplePeople } from '@sandbox/accounts/seed';
import type { Sandbox } from './sandbox';

/** People of the sample restaurant, named by their work. The barkeeper is a cook, too: he makes the drinks. */
export type Person =
  'owner' | 'subadmin' | 'superadmin' | 'admin' | 'cashier' | 'waiter' | 'cook' | 'barkeeper';

export function accountOf(person: Person): { signIn: string; password: string } {
  const account = samplePeople.find(({ role, staffRole, station }) =>
    person === 'barkeeper' ? station === 'bar' : (staffRole ?? role).toLowerCase() === person,
  );
  if (!account) throw new Error(`Nobody in the sample restaurant is "${person}".`);
  return account;
}

/** Signs somebody in at another device, and gives what that device would ask of the server. */
export async function signInElsewhere({ url }: Pick<Sandbox, 'url'>, person: Person) {
  let token = '';
  const send = async <Reply>(method: string, path: string, body?: object): Promise<Reply> => {
    const response = await fetch(`${url}/api${path}`, {
      method,
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: body && JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${path} answers ${response.status}: ${await response.text()}`);
    return response.json() as Promise<Reply>;
  };
  const { signIn, password } = accountOf(person);
  const credentials = { email: signIn, password };
  const session = await send<{ data: { accessToken: string } }>('POST', '/auth/login', credentials);
  token = session.data.accessToken;
  return send;
}

/** Somebody at another till takes the money for an order. */
export async function payElsewhere(sandbox: Sandbox, orderId: string): Promise<void> {
  const send = await signInElsewhere(sandbox, 'owner');
  await send('PUT', `/orders/${orderId}/mark-paid`, { paymentMethod: 'cash' });
}
