import assert from 'node:assert/strict';
import { samplePeople } from '@sandbox/accounts/seed';
import { type App, eventually, journey, tracesOfSession } from '../harness';

async function signIn(app: App, name: string, password: string) {
  await app.type('Email', name);
  await app.type('Password', password);
  await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();
}

const announcement = {
  id: 'privacy',
  title: 'We have a new privacy policy',
  ctaText: 'Read it',
  ctaAction: { type: 'screen', value: 'PrivacyPolicy' },
  showOncePerDevice: true,
};

journey('a new restaurant registers, is approved and gets a new password', async ({ sandbox, openApp }) => {
  const app = await openApp({ isNew: true });
  // The second tap must not press the button that leads back to the sign-in.
  await app.find('Create Account').dblclick();
  await app.tap('Continue signup');
  await app.see('What is your restaurant or brand name?');
  await app.type('Restaurant name', 'Spice Route');
  await app.tap('Continue signup');
  await app.type('Mobile number', '+91 98765 43210');
  await app.tap('Continue to account setup');
  await app.type('Owner name', 'Anita Rao');
  await app.type('Business email', 'anita@spice.test');
  await app.tap('Continue to password');
  await app.type('Password', 'spicy2024');
  await app.tap('Create account');
  await app.see('Include at least one uppercase letter.');
  await app.tap('Back');
  await app.see('Your details');
  await app.page.keyboard.press('Escape'); // the Back key
  await app.tap('Continue to account setup');
  await app.tap('Continue to password');
  await app.type('Password', 'Spicy2024');
  await app.tap('Create account');
  await app.see('Account created');
  await app.see('Your account has been submitted for review.');
  await app.tap('Got it');

  await signIn(app, 'anita@spice.test', 'Spicy2024');
  await app.see('Your account is still waiting for approval.');
  await sandbox.control('POST', 'approve', { email: 'anita@spice.test' });
  await sandbox.control('PATCH', 'options', { announcement });
  await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();
  await app.tap('Skip for now');
  await app.tap('Read it');
  await app.see('Information we process');

  // On a second device she has forgotten the password, and the link of the e-mail leads to a new one.
  await sandbox.control('PATCH', 'options', { announcement: null });
  const tablet = await openApp({ size: 'tablet', isNew: true });
  await tablet.type('Email', 'Anita@Spice.test');
  await tablet.tap('Forgot password?');
  await tablet.tap('Send link');
  await tablet.see('a link to a new password is on its way');
  await tablet.tap('OK');
  const [sent] = await sandbox.control<{ code: string }[]>('GET', 'codes');
  const reset = await fetch(`${sandbox.url}/api/auth/reset-password-otp`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ resetToken: sent!.code, newPassword: 'Hotter2025' }),
  });
  assert.equal(reset.status, 200);
  await signIn(tablet, 'anita@spice.test', 'Hotter2025');
  await tablet.see('Skip for now');

  // The new password has ended the phone's session, whatever page was open there.
  await app.background(true);
  await app.background(false);
  await app.see('Forgot password?');
  await eventually(async () => assert.deepEqual(await tracesOfSession(app, 'anita@spice.test'), []));
  await app.tap('Create Account');
  await app.type('Restaurant name', 'Spice Route 2');
  await app.tap('Continue signup');
  assert.equal(await app.page.getByLabel('Mobile number').inputValue(), '98765 43210');
});

journey(
  'whoever signs in gets their own screens, and hears why when it fails',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ storage: { tavolex_app_language: 'hi' } });
    const owner = samplePeople[0]!;
    // On a phone held sideways, the button is far below the message: the page must scroll up to it.
    await app.page.setViewportSize({ width: 800, height: 360 });
    await signIn(app, owner.signIn, 'wrong');
    const answer = app.page.getByText('E-mail or password is wrong.');
    await eventually(async () => assert.ok((await answer.boundingBox())!.y > 0));
    const former = samplePeople.find(({ isActive }) => isActive === false)!;
    await signIn(app, former.signIn, former.password);
    await app.see('Your account is switched off.');
    await app.offline(true);
    await signIn(app, owner.signIn, owner.password);
    await app.see('Cannot reach TavolEX servers. Check internet');
    await app.offline(false);
    await signIn(app, owner.signIn, owner.password);
    await app.see('सेटिंग्स');

    // The next morning the server is down: the till opens all the same, and nobody has to sign in again.
    await app.kill();
    await sandbox.offline(true);
    await app.start();
    await app.see('सेटिंग्स');
    await sandbox.offline(false);

    const staff = samplePeople.filter(({ isActive }) => isActive !== false);
    const oneOfEach = new Map(staff.map((person) => [person.staffRole ?? person.role, person]));
    await Promise.all(
      [...oneOfEach.values()].map(async ({ signIn: name, password, staffRole }) => {
        const device = await openApp();
        await signIn(device, name, password);
        await device.see(staffRole === 'COOK' ? 'KDS' : 'Settings');
      }),
    );
  },
);
