/*
 * Follows a crew account from the typed form to the request: the form's faults, the body built
 * from it, the form read back from a server's answer, and the passwords made for it. The last test
 * replaces the client's writing methods to see which requests may wait in the offline queue.
 */
import { apiClient } from '@/server/http/client';
import { crewApi } from './api';
import { generateCrewPassword } from './credentials';
import { buildCrewSaveBody, type CrewForm, emptyForm, faultOfCrewForm, formFromCrew } from './form';
import { readCrewMember } from './readCrewMember';

/**
 * The blanks are deliberate: a mobile number of spaces counts as missing, so the email alone must
 * satisfy the check. Both password fields hold the same generated password.
 */
const filledIn: CrewForm = { ...emptyForm(), name: ' Tara ', mobile: ' ', email: 'tara@spice.test ' };

// The first fault found is the one told, so a form without name and contact complains of the name.
// For an existing account an empty password means no change, and what is left in the confirmation
// doesn't matter.
test.each<[Partial<CrewForm>, boolean, string | null]>([
  [{}, true, null],
  [{ name: ' ', email: '' }, true, 'Crew name is required'],
  [{ email: ' ' }, true, 'Mobile number or email is required'],
  [{ password: '', confirmPassword: '' }, true, 'Password is required'],
  [{ password: 'Secret ', confirmPassword: 'Secret' }, true, 'Passwords do not match'],
  [{ password: '', confirmPassword: 'left over' }, false, null],
])('a form with %j, new: %p, has the fault %p', (typed, isNew, fault) => {
  expect(faultOfCrewForm({ ...filledIn, ...typed }, isNew)).toBe(fault);
});

test('a new account is sent whole, and a changed one with what was changed in it', () => {
  const password = 'Secret ';
  // Split at the commas, this gives two names and two blanks, which are dropped. The password
  // keeps its trailing space, for it must be sent exactly as typed.
  const typed = { ...filledIn, password, kitchenIds: 'kitchen, bar,, ', assignedKitchenName: ' ' };
  const whole = buildCrewSaveBody(typed, true);
  expect(whole).toMatchObject({
    name: 'Tara',
    email: 'tara@spice.test',
    password,
    kitchenIds: ['kitchen', 'bar'],
    assignedKitchenName: 'Main Kitchen',
    status: 'active',
  });
  for (const name of ['confirmPassword', 'mobile', 'employeeId']) expect(whole).not.toHaveProperty(name);
  // Left out, the old number would go on signing in.
  expect(buildCrewSaveBody({ mobile: ' ', password: '', confirmPassword: 'x' }, false)).toEqual({
    mobile: '',
  });
  expect(buildCrewSaveBody({ isActive: false }, false)).toEqual({ status: 'inactive' });
  // The digits become Latin ones and the outer space goes, but the space inside the number stays.
  expect(buildCrewSaveBody({ mobile: ' ९०००० 00777' }, false)).toEqual({ mobile: '90000 00777' });
});

test('an account keeps what its owner has taken from it, and has the usual where the server is silent', () => {
  // An empty list of rights is an answer and stays empty; only a missing one brings the five
  // defaults. Settings are merged one by one, so `sound` stays off while `vibration` takes its
  // default.
  const quiet = formFromCrew(
    readCrewMember({ id: '7', permissions: [], settings: { sound: false }, kitchenStation: 'bar' }),
  );
  expect(quiet).toMatchObject({ permissions: [], kitchenIds: 'bar', isActive: true, role: 'crew_member' });
  expect(quiet.settings).toMatchObject({ sound: false, vibration: true, duplicatePrint: false });
  expect(formFromCrew(readCrewMember({})).permissions).toHaveLength(5);
  const rights = [{ key: 'crew.view.orders', label: 'View' }, 'crew.print.kot', null];
  expect(readCrewMember({ permissions: rights }).permissions).toEqual(['crew.view.orders', 'crew.print.kot']);
});

test('passwords differ, and are easy to read out', () => {
  const passwords = Array.from({ length: 50 }, generateCrewPassword);
  // 1000 plus a number below 9000 always has four digits and never starts with 0; each of the last
  // three characters is one base-36 digit.
  for (const password of passwords) expect(password).toMatch(/^Tavol[1-9]\d{3}[\da-z]{3}$/);
  expect(new Set(passwords).size).toBe(50);
});

test('no password waits on the device, and nothing that only disturbs the kitchen later', async () => {
  const sent: unknown[] = [];
  for (const method of ['post', 'patch', 'delete'] as const) {
    jest.spyOn(apiClient, method).mockImplementation(async (path: string, ...rest: unknown[]) => {
      // The options come last in each method, but `delete` has no body before them, hence
      // `at(-1)`.
      const { __skipOfflineQueue = false } = rest.at(-1) as { __skipOfflineQueue?: boolean };
      sent.push([path, __skipOfflineQueue]);
      return { data: {} };
    });
  }
  await crewApi.create({ password: 'x' });
  // The slash in the id must be escaped, or the path would lead to another resource.
  await crewApi.update('a/b', { password: 'x' });
  await crewApi.update('7', { status: 'inactive' });
  await crewApi.update('7', { status: 'active' });
  await crewApi.remove('7');
  await crewApi.resetPassword('7', 'x');
  await crewApi.forceLogout('7');
  await crewApi.sendTestNotification('7');
  await crewApi.testPrint('7');
  // Only switching an account off and removing it may wait for the network.
  expect(sent).toEqual([
    ['/crew', true],
    ['/crew/a%2Fb', true],
    ['/crew/7', false],
    ['/crew/7', true],
    ['/crew/7', false],
    ['/crew/7/reset-password', true],
    ['/crew/7/force-logout', true],
    ['/crew/7/send-test-notification', true],
    ['/crew/7/test-print', true],
  ]);
});
