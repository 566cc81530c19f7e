import { samplePeople } from '@sandbox/accounts/seed';

/** Somebody of the sample restaurant, by what they do there. */
export type Person = 'owner' | 'subadmin' | 'superadmin' | 'admin' | 'cashier' | 'waiter' | 'cook';

export function accountOf(person: Person): { signIn: string; password: string } {
  const account = samplePeople.find(({ role, staffRole }) => (staffRole ?? role).toLowerCase() === person);
  if (!account) throw new Error(`Nobody in the sample restaurant is "${person}".`);
  return account;
}
