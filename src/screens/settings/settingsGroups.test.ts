/*
 * Runs the real settings rows through `findSettings` and compares the titles left over, first by
 * role and then by search. `shown` flattens the groups, so the expected lists follow the order in
 * which the rows are declared. An owner with inventory switched on is the measure for the other
 * users.
 */
import { sandbox } from '@/platform/sandbox';
import type { AuthUser } from '@/server/session/user';
import { findSettings } from './settingsGroups';

const settings = { rawMaterialManagement: { enabled: true } };
/**
 * With `enabled` false the restaurant has no inventory setting. The expected list of the staff
 * admin below then also lacks Ingredients and Menu recipes.
 */
const userOf = (role: string, staffRole?: string, enabled = true) =>
  ({ role, staffRole, restaurant: { _id: 'r', settings: enabled ? settings : {} } }) as unknown as AuthUser;

const owner = userOf('owner');
const shown = (user: AuthUser, query = '', language: 'en' | 'hi' = 'en') =>
  findSettings(
    language,
    { version: '2.3.116 (216)', isCheckingForUpdate: false, updateApplication: jest.fn() },
    user,
    query,
  ).flatMap(({ entries }) => entries.map(({ title }) => title));

beforeEach(() => sandbox.reset());

test('each sees the rows that are meant for him', () => {
  const all = shown(owner);
  const missing = (user: AuthUser) => all.filter((title) => !shown(user).includes(title));
  const forOwners = ['Crew Management', 'Reviews', 'UPI & Store Location'];
  expect(missing(userOf('subadmin'))).toEqual(forOwners);
  expect(missing(userOf('staff', 'ADMIN', false))).toEqual([...forOwners, 'Ingredients', 'Menu recipes']);
  expect(missing(userOf('staff', 'CASHIER'))).toEqual([
    'Online Orders',
    'Delivery Settings',
    'Global QR & settings',
    'Share order-from-home link',
    'CRM',
    'Crew Management',
    'Reviews',
    'UPI & Store Location',
    'Menu manage',
    'Ingredients',
    'Menu recipes',
  ]);
  // `all` was read before this switch, so it still holds the row that now disappears.
  sandbox.set('appInfo.channel', 'play');
  expect(all.filter((title) => !shown(owner).includes(title))).toEqual(['Update application']);
});

// 'global' finds nothing, although a title contains it, because that row is searched by its terms
// alone.
test.each([
  ['en', ' QR ', ['Online Orders', 'Global QR & settings', 'UPI & Store Location']],
  ['en', 'queue', ['Pending sync', 'KOT & Printer Diagnostics']],
  ['en', 'global', []],
  ['en', 'प्रिंटर', ['Printing & billing', 'KOT & Printer Diagnostics']],
  ['hi', 'printer', ['Crew Management', 'प्रिंटिंग और बिलिंग', 'KOT और प्रिंटर जाँच']],
  ['hi', 'पेंडिंग', ['पेंडिंग सिंक']],
  ['hi', 'CRM', ['CRM']],
] as const)('in %s, "%s" finds %j', (language, query, expected) => {
  expect(shown(owner, query, language)).toEqual(expected);
});
