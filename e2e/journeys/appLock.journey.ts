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

/** Whether a finger can touch this text, or something else lies above it. */
async function canTouch(app: App, text: string): Promise<boolean> {
  return app.page
    .getByText(text, { exact: true })
    .click({ trial: true, timeout: 500 })
    .then(
      () => true,
      () => false,
    );
}

const untilTouchable = (app: App, text: string) => app.find(text).click({ trial: true });

/** From the next start on, looks again and again whether the tab bar can be seen. */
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
    // After the fourth digit the dots stay for half a second only: a journey can't rely on seeing them.
    await enterPin(app, wrong);
    await app.see('0 of 4 digits entered');
  }
  await enterPin(app, '2580');
  await app.signIn('cashier');

  // The device is put aside while a sheet is open.
  await app.see('Connect your printer');
  await leaveFor(app, 59);
  await untilTouchable(app, 'Skip for now');
  await leaveFor(app, 60);
  await app.see('Tavolex is locked');
  assert.equal(await canTouch(app, 'Skip for now'), false);
  await enterPin(app, '2580');
  await untilTouchable(app, 'Skip for now');

  // Until the lock is there, the screens must not be seen for a moment, and a sheet that opens by itself has to wait.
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
