import assert from 'node:assert/strict';
import { createHash } from 'node:crypto';
import { type App, eventually, journey } from '../harness';

/** A device whose lock is on, with the PIN 2580 and a minute's grace. */
const salt = '3c5e86b0-50a4-4c1f-9f3d-0a7be1f3a111';
const locked = {
  'secure:tavolex.applock.enabled.v1': 'true',
  'secure:tavolex.applock.timeoutMs.v1': '60000',
  'secure:tavolex.applock.pinSalt.v1': salt,
  'secure:tavolex.applock.pinHash.v1': createHash('sha256').update(`${salt}:2580`).digest('hex'),
};

async function enterPin(app: App, pin: string) {
  for (const digit of pin) await app.tap(`Digit ${digit}`);
}

async function leaveFor(app: App, seconds: number) {
  await app.background(true);
  await app.page.evaluate((ms) => {
    const now = Date.now;
    Date.now = () => now() + ms;
  }, seconds * 1000);
  await app.background(false);
}

/** Whether a finger that aims at these words hits them. */
async function canTouch(app: App, text: string): Promise<boolean> {
  return app.page
    .getByText(text, { exact: true })
    .click({ trial: true, timeout: 500 })
    .then(
      () => true,
      () => false,
    );
}

/** Looks, from the next start on, again and again whether the tab bar lies open. */
async function watchTabs(app: App) {
  await app.page.context().addInitScript(() => {
    setInterval(() => {
      const top = document.elementFromPoint(innerWidth * 0.6, innerHeight - 30);
      if (top?.closest('[aria-label=Reports]')) document.title = 'seen';
    }, 4);
  });
  return async () => (await app.page.title()) === 'seen';
}

journey('the lock covers everything until the right PIN', async ({ openApp }) => {
  const app = await openApp({ isNew: true, storage: locked });
  await app.see('Tavolex is locked');
  assert.equal(await canTouch(app, 'Forgot password?'), false);

  for (const wrong of ['0000', '1111', '2581', '0852', '9999']) {
    // All four stand there for half a second, which is too short to be looked for.
    await enterPin(app, wrong);
    await app.see('0 of 4 digits entered');
  }
  await enterPin(app, '2580');
  await app.signIn('cashier');

  // A sheet is open when the device is put aside.
  await app.see('Connect your printer');
  await leaveFor(app, 59);
  assert.equal(await canTouch(app, 'Skip for now'), true);
  await leaveFor(app, 60);
  await app.see('Tavolex is locked');
  assert.equal(await canTouch(app, 'Skip for now'), false);
  await enterPin(app, '2580');
  assert.equal(await canTouch(app, 'Skip for now'), true);

  // The screens are never seen on the way to the lock, and a sheet that opens by itself waits.
  const wereTabsSeen = await watchTabs(app);
  await app.restart();
  await app.see('Tavolex is locked');
  await app.page.waitForTimeout(1500);
  await app.seeNo('Connect your printer');
  assert.equal(await wereTabsSeen(), false);
  await enterPin(app, '2580');
  await app.tap('Skip for now');
  await eventually(async () => assert.equal(await wereTabsSeen(), true));
});
