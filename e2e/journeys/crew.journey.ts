import assert from 'node:assert/strict';
import { drawPlate } from '@sandbox/menu/plate';
import { type App, eventually, journey, tracesOfSession } from '../harness';
import { accountOf, signInElsewhere } from '../harness/people';

async function signIn(app: App, name: string, password: string) {
  await app.type('Email', name);
  await app.type('Password', password);
  await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();
}

/** The card of somebody in a list. */
const cardOf = (app: App, name: string) =>
  app.page
    .locator('div')
    .filter({ has: app.page.getByText(name, { exact: true }) })
    .filter({ has: app.page.getByRole('button', { name: 'Remove' }) })
    .last();

journey('a cook works from the first sign-in until the owner says stop', async ({ sandbox, openApp }) => {
  const owner = await openApp({ as: 'owner', size: 'smallPhone' });
  await owner.tap('Settings');
  await owner.tap('Crew Management');
  await owner.find('Add Crew').dblclick();
  await owner.type('Full Name', 'Tara Kulkarni');
  await owner.tap('Create Credentials');
  await owner.see('Mobile number or email is required');
  await owner.tap('OK');
  await owner.type('Mobile Number', '90000 00777');
  // The reply gets lost, also that of the app's own second try, and the owner taps again: there must be one account only.
  await sandbox.fault({ path: '/crew', method: 'POST', status: 502, afterWork: true, times: 2 });
  await owner.tap('Create Credentials');
  await owner.tap('OK');
  await owner.tap('Create Credentials');
  await owner.see('Crew Credentials Ready');
  await owner.tap('Share');
  const [shared] = await owner.device.calls('share.text');
  const { message } = shared!.args[0] as { message: string };
  const [, login = '', password = ''] = /Login: (.*)\nPassword: (Tavol\d{4}[\da-z]{3})\n/.exec(message) ?? [];
  assert.equal(login, '9000000777');
  await owner.tap('Close');
  await owner.type('Search', 'tara');

  const cook = await openApp({ size: 'tablet' });
  await signIn(cook, login, password);
  await cook.see('Kitchen');
  await cook.seeNo('Forgot password?');

  // While the owner has the form open, somebody else switches the cook off. Saving a new name must not switch him on again.
  await cardOf(owner, 'Tara Kulkarni').getByRole('button', { name: 'Edit' }).click();
  await owner.type('Full Name', 'Tara K');
  const elsewhere = await signInElsewhere(sandbox, 'owner');
  const { data: found } = await elsewhere<{ data: { _id: string }[] }>('GET', '/crew?search=Tara');
  await elsewhere('PATCH', `/crew/${found[0]!._id}`, { status: 'inactive' });
  await cook.see('Forgot password?');
  await owner.tap('Save Changes');
  await owner.see('Tara K');
  await signIn(cook, login, password);
  await cook.see('Your account is switched off.');

  // The button has just changed its name, and takes no taps until people could read the new one.
  await owner.settle();
  await cardOf(owner, 'Tara K').getByRole('button', { name: 'Enable' }).click();
  await owner.see('Crew status updated');
  await cook.page.getByRole('button', { name: 'Sign In', exact: true }).click();
  await cook.seeNo('Forgot password?');
  await cook.see('Kitchen');

  await owner.settle();
  const before = Date.now();
  await cardOf(owner, 'Tara K').getByRole('button', { name: 'Disable' }).click();
  await cook.see('Forgot password?');
  assert.ok(Date.now() - before < 2500, `closed after ${Date.now() - before} ms`);
  await eventually(async () => assert.deepEqual(await tracesOfSession(cook, login), []));
  await cook.restart();
  await cook.see('Forgot password?');
});

journey('a new password holds, also when its answer is lost', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'cashier' });
  const { signIn: email, password } = accountOf('cashier');
  await app.tap('Settings');
  await app.tap('Profile');
  await app.tap('Change password');
  await app.type('Current password', 'wrong');
  await app.type('New password', ' Masala 2027');
  await app.type('Confirm new password', ' Masala 2027');
  await app.tap('Update password');
  await app.see('Current password is wrong.');
  await app.tap('OK');
  await app.type('Current password', password);
  await sandbox.fault({ path: '/auth/password', status: 502, afterWork: true });
  await app.tap('Update password');
  await app.see('Your new password may already hold');
  await app.tap('OK');
  await app.tap('Close');

  // Wait for the new tokens: once time has passed, the old ones are worth nothing.
  await eventually(async () =>
    assert.ok((await sandbox.requests({ method: 'POST', path: '/auth/refresh' })).length > 1),
  );
  await sandbox.passTime(20 * 60_000);
  await app.page.getByLabel(/back$/i).filter({ visible: true }).click();
  await app.tap('Delete account');

  await app.type('Enter your password', ' Masala 2027');
  await app.type('DELETE', ' DELETE ');
  await app.tap('Delete my account');
  await app.see('Your account has been deleted.');
  await app.tap('OK');
  await app.see('Forgot password?');
  await eventually(async () => assert.deepEqual(await tracesOfSession(app, email), []));
  await signIn(app, email, ' Masala 2027');
  await app.see('E-mail or password is wrong.');
});

journey('an owner changes only what he has typed', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'owner' });
  await app.tap('Settings');
  await app.tap('Profile');
  await sandbox.fault({ path: '/restaurant', method: 'GET', status: 500, times: 0 });
  await app.tap('Edit profile');
  await app.see('Business information could not be loaded. Try again.');
  await sandbox.control('DELETE', 'faults');
  await app.tap('Retry');
  await app.type('Owner name', 'Meera S');
  await app.type('Full name', 'Meera S');
  const elsewhere = await signInElsewhere(sandbox, 'owner');
  await elsewhere('PUT', '/restaurant', { upiId: 'new@okaxis' });

  const chosen = app.page.waitForEvent('filechooser');
  await app.tap('Upload logo');
  const buffer = await drawPlate(['curry', 0xb4541e], 7);
  await (await chosen).setFiles({ name: 'logo.png', mimeType: 'image/png', buffer });
  const logoOf = async () =>
    (await elsewhere<{ data: { logo: string; ownerName: string } }>('GET', '/restaurant')).data;
  const { logo: former } = await logoOf();
  await app.tap('Save changes');
  await app.see('Profile updated.');
  assert.notEqual((await logoOf()).logo, former);
  assert.equal((await logoOf()).ownerName, 'Meera S');

  // The page saves two records, the user's and the restaurant's. Both wait for the network, and both must arrive.
  await app.tap('Edit profile');
  await app.type('Owner name', 'Meera Salunke-Rao');
  await app.type('Full name', 'Meera Salunke-Rao');
  await app.offline(true);
  await app.tap('Save changes');
  await app.see('Changes will sync');
  await app.see('Meera Salunke-Rao');
  await app.offline(false);
  await eventually(async () => {
    const { data } = await elsewhere<{ data: Record<string, unknown> }>('GET', '/restaurant');
    assert.deepEqual([data.ownerName, data.upiId], ['Meera Salunke-Rao', 'new@okaxis']);
    const { data: me } = await elsewhere<{ data: Record<string, unknown> }>('GET', '/auth/me');
    assert.equal(me.name, 'Meera Salunke-Rao');
  });

  await app.tap('Sign out');
  await app.see('Forgot password?');
  await eventually(async () => assert.deepEqual(await tracesOfSession(app, accountOf('owner').signIn), []));
});

journey('a second tap on "Disable" throws out nobody else', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'owner' });
  const elsewhere = await signInElsewhere(sandbox, 'owner');
  const active = async () => (await elsewhere<{ data: unknown[] }>('GET', '/crew?status=active')).data.length;
  const before = await active();
  await app.tap('Settings');
  await app.tap('Crew Management');
  await app.find('Active').first().click();
  await app.settle();
  await app.tapTwice(app.page.getByRole('button', { name: 'Disable' }).first(), 450);
  await app.see('Crew status updated');
  await app.settle();
  assert.equal(await active(), before - 1);
});
