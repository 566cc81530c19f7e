/*
 * Takes the settings through the situations in which a change could get lost: a failed download, a
 * forced update during a sale, hours offline, a change made on another device and leaving a page
 * unsaved. The journeys work on the app as a user would, and set up faults, delays and published
 * versions on the sandbox before the step that is to meet them. Whether something has been kept is
 * then read from the server, the printers or the device's storage, as the screen alone could be
 * mistaken.
 */
import assert from 'node:assert/strict';
import type { User } from '@sandbox/accounts/types';
import type { Order } from '@sandbox/orders/types';
import type { Restaurant, RestaurantSettings } from '@sandbox/restaurant/types';
import { type App, addDish, eventually, journey, reviewOrder, type Sandbox } from '../harness';
import { accountOf, signInElsewhere } from '../harness/people';

/**
 * Offers a version far above the installed one unless the caller overrides it. An empty object
 * therefore means a plain update without notes or checksum, and a version code of 1 takes the
 * offer back.
 */
const publish = (sandbox: Sandbox, version: object) =>
  sandbox.control('PATCH', 'options', {
    appVersion: { latestVersionCode: 999, latestVersionName: '9.9.9', ...version },
  });

/** Leaves the app and comes back ten minutes later. */
async function comeBack(app: App): Promise<void> {
  // The last check is dated back to the distant past, so that the return to the app asks for
  // updates again without anybody waiting.
  await app.page.evaluate(() => localStorage.setItem('@tavolex/appUpdate/lastCheckAt', '1'));
  await app.background(true);
  await app.background(false);
}

const openedInstallers = async (app: App) => (await app.device.calls('installer.installApk')).length;

journey(
  'an update gets over a broken line, a wrong package and a missing permission',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'cashier', device: { 'installer.available': true } });
    // This has the 64 digits of a SHA-256 sum but can't be the sum of the package, so the download
    // succeeds and the comparison fails.
    await publish(sandbox, { releaseNotes: ['Faster bills'], apkSha256: 'ab'.repeat(32) });
    await app.page.route('**/app-update.apk', (route) => route.abort());
    await app.tap('Settings');
    await app.tap('Update application');
    await app.see('Faster bills');
    await app.see(/^Download failed \(/);
    await app.page.unroute('**/app-update.apk');
    await app.tap('Retry Download');
    await app.see('APK checksum does not match the published one');
    await app.tap('Later');

    // Published again without a checksum, so that the update now gets as far as the permission.
    await publish(sandbox, {});
    await app.device.set('installer.canInstallPackages', false);
    await app.tap('Update application');
    await app.see('Turn on "Allow from this source"');
    assert.equal((await app.device.calls('installer.openInstallPermissionSettings')).length, 1);
    assert.equal(await openedInstallers(app), 0);

    await app.device.set('installer.canInstallPackages', true);
    await app.background(true);
    await app.background(false);
    // Nothing is tapped here: coming back with the permission has to continue the installation.
    await eventually(async () => assert.equal(await openedInstallers(app), 1));
    // The user has cancelled the installer, and changes his mind.
    await app.tap('Update Now');
    await eventually(async () => assert.equal(await openedInstallers(app), 2));
  },
);

journey(
  'a forced update in the middle of a sale costs neither the sale nor its bill',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'cashier', printers: { billing: 9100, kitchen: 9101 } });
    await addDish(app, 'Malai Kulfi');
    await reviewOrder(app);
    await publish(sandbox, { forceUpdate: true });
    // The answer to the order takes three seconds, so the update screen appears while the sale is
    // still under way.
    await sandbox.fault({ method: 'POST', path: '/orders', delayMs: 3_000 });
    await sandbox.control('PUT', 'printers/9100', { mode: 'off' });
    const before = (await sandbox.orders()).length;
    const tickets = async () =>
      (await sandbox.receipts(9101)).filter(({ text }) => text.includes('Malai Kulfi')).length;
    await app.page.getByRole('button', { name: /^Collect ₹/ }).click();
    await comeBack(app);
    await app.see('Critical Update Required');
    // The update covers the sale, yet the order and its kitchen ticket must be completed behind
    // it, once each.
    await app.seeNo('Malai Kulfi');
    await eventually(async () => {
      assert.equal((await sandbox.orders()).length, before + 1);
      assert.equal(await tickets(), 1);
    }, 20_000);

    await publish(sandbox, { latestVersionCode: 1 });
    await comeBack(app);
    // The billing printer was off during the sale. The unprinted bill has to be offered as soon as
    // the update screen is gone.
    await app.see('Bill print failed');
    await sandbox.control('PUT', 'printers/9100', { mode: 'ok' });
    await app.tap('Retry');
    await eventually(async () => assert.equal((await sandbox.receipts(9100)).length, 1));
    // Retrying prints the bill alone. Neither the ticket nor the order may be repeated.
    assert.equal(await tickets(), 1);
    assert.equal((await sandbox.orders()).length, before + 1);
  },
);

journey(
  'after hours without a network every change is in the books, or named with the reason',
  async ({ sandbox, openApp }) => {
    const till = await openApp({ as: 'cashier', size: 'tablet' });
    const office = await openApp({ as: 'owner', size: 'smallPhone' });
    await office.tap('Settings');
    await office.tap('Menu manage');
    await office.type('Search dishes, categories…', 'masala chai');
    await till.offline(true);
    await office.offline(true);

    await addDish(till, 'Malai Kulfi');
    await reviewOrder(till);
    await till.page.getByRole('button', { name: /^Collect ₹/ }).click();
    // The order list is empty again, so for the cashier the sale is over although the server
    // hasn't heard of it.
    await till.see('No items yet');
    await till.tap('Settings');
    await till.tap('Pending sync');
    await till.see('1 item(s) waiting to sync');
    await till.see('ORDERS (1)');

    await office.page.getByRole('switch', { name: /In stock/ }).click();
    await office.see('Changes will sync');
    const reason = 'The menu is locked for today’s stock count.';
    // Set before the devices come back, so that the queued change meets the refusal at its first
    // attempt.
    await sandbox.fault({ method: 'PUT', path: '/menu/*', status: 422, body: { message: reason } });
    await till.offline(false);
    await office.offline(false);
    await till.see('Everything is synced');
    await office.see(reason);
    // The message has been seen where the owner happened to be. The failed change must also be
    // kept in the list, with its reason.
    await office.page.getByLabel(/back$/i).filter({ visible: true }).click();
    await office.tap('Pending sync');
    await office.see('FAILED (1)');
    await office.see(reason);

    await office.tap('Sync now');
    await office.see('All caught up');
    const dishes = await sandbox.control<{ name: string; isAvailable: boolean }[]>('GET', 'data/dishes');
    // The refusal no longer applies on the second attempt, and the switch made offline finally
    // reaches the books.
    assert.equal(dishes.find(({ name }) => name === 'Masala Chai')?.isAvailable, false);
  },
);

/**
 * The rows have no meaning of their own; they are joined into one list of the names to tap.
 */
const screens = [
  ['Online Orders', 'Delivery Settings', 'Global QR & settings', 'CRM', 'Crew Management', 'Reviews'],
  ['Help & Contact', 'Printing & billing', 'Notifications', 'Security & App Lock', 'UPI & Store Location'],
  ['Profile', 'Pending sync', 'KOT & Printer Diagnostics', 'Menu manage', 'Ingredients', 'Menu recipes'],
].flat();

journey('settings lead everywhere, and a sign-out leaves nothing of its user', async ({ openApp }) => {
  const app = await openApp({ as: 'owner' });
  await app.tap('Settings');
  for (const name of screens) {
    await app.tap(name);
    // The search field belongs to the list of settings. That it disappears and returns shows that
    // each entry led somewhere and back.
    await app.page.getByLabel('Search settings…').waitFor({ state: 'hidden' });
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();
    await app.page.getByLabel('Search settings…').waitFor();
  }

  await app.tap('Hindi');
  await app.see('भाषा बदल गई!');
  await app.type('सेटिंग्स खोजें…', 'wallpaper');
  await app.see('ऐसी कोई सेटिंग नहीं मिली।');
  // The search has to work in the language just chosen, and this word leads back to the choice of
  // language.
  await app.type('सेटिंग्स खोजें…', 'भाषा');
  await app.tap('English');
  await app.tap('Clear search');

  const traces = () =>
    app.page.evaluate(() => Object.keys(localStorage).filter((key) => /secure_|cached_user/.test(key)));
  // Without this check, the empty list after the sign-out would also pass if the keys had other
  // names.
  assert.notDeepEqual(await traces(), []);
  await app.tap('Sign out');
  await app.page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await app.page.getByPlaceholder('Your password').waitFor();
  await eventually(async () => assert.deepEqual(await traces(), []));
});

journey('what is changed elsewhere holds at a till that is never restarted', async ({ sandbox, openApp }) => {
  const till = await openApp({ as: 'waiter' });
  const owner = await signInElsewhere(sandbox, 'owner');
  const order = (customerName: string, tableNumber: string) =>
    sandbox.control<Order>('POST', 'guest/order', {
      via: 'table',
      tableNumber,
      customerName,
      items: [{ name: 'Masala Chai', quantity: 50 }],
    });
  const statusOf = async ({ _id }: Order) => (await sandbox.orders()).find((one) => one._id === _id)?.status;
  await till.tap('Settings');
  await till.seeNo('Menu manage');

  const { signIn } = accountOf('waiter');
  const people = await sandbox.control<User[]>('GET', 'data/users');
  // The account's sign-in name may be an email address or a phone number, so both are compared.
  const waiter = people.find(({ email, phone }) => [email, phone].includes(signIn));
  await sandbox.control('PATCH', `data/users/${waiter?._id}`, { staffRole: 'ADMIN' });
  await owner('PUT', '/restaurant', { settings: { autoAcceptTableQrOrders: true } });
  // Going to the background and back takes the place of a restart: the new role and the new
  // setting have to be picked up here.
  await till.background(true);
  await till.background(false);
  await till.see('Menu manage');
  const first = await order('Ravi', '2');
  await eventually(async () => assert.equal(await statusOf(first), 'confirmed'));

  await owner('PUT', '/restaurant', { settings: { autoAcceptTableQrOrders: false } });
  await till.background(true);
  await till.background(false);
  await till.rest();
  const second = await order('Joker', '1');
  await till.see('Joker');
  // The till has already shown this order, so a pending status means that it was left to the
  // staff, not that it was read too early.
  assert.equal(await statusOf(second), 'pending');
});

journey('what an owner has switched isn’t lost without a question', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  const owner = await signInElsewhere(sandbox, 'owner');
  const back = () =>
    app.page
      .getByLabel(/^(Go back|Back)$/)
      .last()
      .click();
  /** Goes, and thinks better of it. */
  const stays = async (go: () => Promise<void>) => {
    await go();
    await app.see('Leave without saving?');
    await app.tap('Cancel');
    await app.seeNo('Leave without saving?');
  };
  const leaves = async (go: () => Promise<void>) => {
    await go();
    await app.tap('Leave');
  };
  // Returns the action instead of doing it, so it can be handed to the two helpers above or called
  // at once with a second pair of brackets.
  const openTab = (name: string) => () => app.page.getByRole('tab', { name, exact: true }).click();
  const taxes = async () =>
    (await owner<{ data: { settings: RestaurantSettings } }>('GET', '/restaurant')).data.settings.gstMode;
  const deliveries = async () =>
    (await owner<{ data: { onlineOrdering: Restaurant['delivery'] } }>('GET', '/restaurant/online-ordering'))
      .data.onlineOrdering;

  await app.tap('Settings');
  await app.tap('Printing & billing');
  await openTab('Tax')();
  await app.tap('GST inclusive');
  await stays(openTab('KOT'));
  await stays(back);
  await leaves(openTab('KOT'));
  await app.see('Quick KOT texts');
  // The discarded change must really be gone: the same way out now raises no question.
  await openTab('Tax')();
  await openTab('KOT')();
  await app.see('Quick KOT texts');
  await openTab('Tax')();
  await app.tap('GST inclusive');
  // He leaves while it is being saved.
  await sandbox.fault({ method: 'PUT', path: '/restaurant', delayMs: 1_500 });
  await app.tap('Save tax & invoice settings');
  // Going back during a save asks nothing, and the save must still reach the server.
  await back();
  await app.see('UPI & Store Location');
  await eventually(async () => assert.equal(await taxes(), 'inclusive'));

  await app.tap('Delivery Settings');
  await app.tap('Temporary close');
  await app.type('Fri, closes', '9 pm');
  await app.offline(true);
  await app.tap('Save delivery settings');
  // The time is checked on the device, as there is no network at this point.
  await app.see('Enter times from 00:00 to 23:59, like 09:00 and 22:00.');
  await app.tap('OK');
  await app.type('Fri, closes', '21:00');
  await stays(back);
  await app.tap('Save delivery settings');
  await app.see('Changes will sync');
  // A change that waits for the sync counts as saved, so leaving asks nothing.
  await back();
  await app.see('UPI & Store Location');
  await app.offline(false);
  await eventually(async () => {
    const { temporarilyClosed, businessHours } = await deliveries();
    assert.deepEqual([temporarilyClosed, businessHours.friday.close], [true, '21:00']);
  });

  await app.tap('UPI & Store Location');
  await app.tap('Allow pay at counter');
  await sandbox.fault({ method: 'PUT', path: '/restaurant', status: 500 });
  await app.tap('Save UPI & Location');
  await app.tap('OK');
  // A failed save leaves the change unsaved, so the question has to come again.
  await stays(back);
  // What he switches while the rest is being saved isn't saved with it.
  await sandbox.fault({ method: 'PUT', path: '/restaurant', delayMs: 5_000 });
  await app.tap('Save UPI & Location');
  await app.tap('Allow online/UPI payment');
  await leaves(back);

  await app.tap('Billing');
  await app.tap('Menu');
  await app.tap('Inventory settings');
  await app.tap('Dhaba mode');
  await stays(back);
  await app.tap('Save changes');
  await app.see('Inventory settings saved');
  // After a successful save the way back is free again.
  await back();
  await app.see('No items yet');
});
