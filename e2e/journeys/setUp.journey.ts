/*
 * Walks through setting up a restaurant: the first sign-in, printers, taxes, the first dish and
 * the first bill. What the screen reports is checked against the papers that arrived at two
 * simulated printers, on ports 9100 for bills and 9101 for the kitchen, and against the settings
 * the server has stored. The later journeys restart the app, switch printers off, cut the network
 * or change settings from a second session in between, so the order of their steps matters.
 */
import assert from 'node:assert/strict';
import { type App, eventually, journey, type Sandbox } from '../harness';
import { addDish, addPhoto, inSheet, reviewOrder } from '../harness/cashier';
import { signInElsewhere } from '../harness/people';

async function openSettings(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Printing & billing');
  await app.see('Connect printer first.');
}

/**
 * The first entry found in a paper names it, and a paper with none of these words is left out of
 * the list. The dish stands for both the bill and the ticket of a sale; the port tells them apart.
 */
const KINDS = ['Printer test', 'Test line item', 'KOT test line', 'Malai Kulfi'];

/** Names each paper from a printer by words that only this kind of paper has. */
const papers = async (sandbox: Sandbox, port: 9100 | 9101): Promise<string[]> =>
  (await sandbox.receipts(port)).flatMap(({ text }) => KINDS.find((words) => text.includes(words)) ?? []);

const leaveSettings = (app: App) => app.page.getByLabel(/back$/i).click();

journey('a new owner finds the way to the first dish and the first printed bill', async (stage) => {
  const { sandbox } = stage;
  const account = { email: 'anita@spice.test', password: 'Spicy2024' };
  await fetch(`${sandbox.url}/api/auth/register`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...account, name: 'Anita Rao', restaurantName: 'Spice Route' }),
  });
  await sandbox.control('POST', 'approve', { email: account.email });

  // She double-clicks everything, as she does on a computer.
  const app = await stage.openApp({ size: 'smallPhone', isNew: true });
  await app.type('Email', account.email);
  await app.type('Password', account.password);
  await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();
  await app.find('Set up printer').dblclick();
  await app.find('Scan & connect printer').dblclick();
  await app.find('Billing BT').dblclick();
  await app.see('Ready: Billing BT');
  await app.tap('3. Test print');
  // The whole list is compared, so a second test page would fail here.
  await eventually(async () => assert.deepEqual(await papers(sandbox, 9100), ['Printer test']));

  await app.tap('Tax');
  // A rate above 100 is refused, and for 0 the page points to the switch instead. An empty field
  // falls back to 5, which is what the field shows after saving.
  await app.type('Default GST %', '101');
  await app.tap('Save tax & invoice settings');
  await app.tap('OK');
  await app.type('Default GST %', '0');
  await app.see('To charge none, switch GST billing off');
  await app.type('Default GST %', '');
  // The spaces and the small letters are there on purpose: the bill further down has to carry
  // SPICE.
  await app.type('Invoice prefix', ' spice ');
  await app.tap('Save tax & invoice settings');
  await app.see('Billing settings saved');
  assert.equal(await app.page.getByLabel('Default GST %').inputValue(), '5');
  await leaveSettings(app);

  await app.find('Add your first item').dblclick();
  await app.see('Search dishes, categories…');
  // The same words lead on from two places, first to the list of dishes and then to the form for a
  // new one. Waiting for the search field keeps the two apart.
  await app.find('Add your first item').dblclick();
  await addPhoto(app);
  await app.type('Item name', 'Masala Chai');
  await app.type('Price (₹)', '20');
  await app.type('Category', 'Drinks');
  await app.find('Create item').dblclick();
  // One item, although the button was clicked twice.
  await app.see('1 item');
  // The new page has a button at the same place: the second tap must not press it, which would show complaints about empty
  // fields.
  await app.find('Add new item').dblclick();
  await app.see('Square photo works best.');
  await app.page.getByLabel(/back$/i).filter({ visible: true }).click();
  await app.page.getByLabel(/back$/i).filter({ visible: true }).click();

  await addDish(app, 'Masala Chai');
  await reviewOrder(app);
  // 20 plus the default 5% makes 21.
  await app.tap('Collect ₹21');
  await eventually(async () => {
    // The test page came from the same printer, so the bill is picked out by its total. The
    // pattern then checks the order of name, invoice number, dish and amount across line breaks;
    // the number must be the restaurant's first.
    const bill = (await sandbox.receipts(9100)).find(({ text }) => text.includes('TOTAL'));
    assert.match(bill?.text ?? '', /Spice Route[\s\S]*SPICE-\d{8}-000001[\s\S]*Masala Chai[\s\S]*21\.00/);
  }, 20_000);
});

journey(
  'bills and tickets come out of their own printers, also with the other one off',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'owner' });
    await openSettings(app);
    await app.tap('Scan for printers');
    await app.tap('Billing BT');
    await app.see('Ready: Billing BT');
    // The last part of an address can't exceed 255, so this one has to be refused before the right
    // one is typed.
    await app.type('IP address', '127.0.0.256');
    await app.tap('Save & test network printer');
    await app.tap('OK');
    await app.type('IP address', '127.0.0.1');
    await app.type('Port', '9101');
    await app.type('Printer name', 'Kitchen LAN');
    await app.tap('Kitchen');
    await app.tap('Save & test network printer');
    await app.see('Network printer saved');
    await app.tap('Test KOT');
    await app.see('Test KOT sent');
    await app.tap('Test bill');
    await app.see('Test bill sent');
    assert.deepEqual(await papers(sandbox, 9100), ['Test line item']);
    // Saving the network printer already printed a test page, hence two papers here and one at the
    // billing printer.
    assert.deepEqual(await papers(sandbox, 9101), ['Printer test', 'KOT test line']);

    // The next morning the kitchen's printer is still off. The billing printer must work all the same.
    await sandbox.control('PUT', 'printers/9101', { mode: 'off' });
    // After a restart the app has to find its printers again from what it has stored.
    await app.restart();
    await openSettings(app);
    await app.see('Ready: Billing BT');
    await app.tap('Thermal test');
    await app.see('Thermal test sent');
    await app.tap('Test KOT');
    await app.see('Print was not acknowledged. Check the kitchen printer.');
    await app.tap('OK');
    // The failure at the kitchen must not make the billing printer look disconnected.
    await app.see('Ready: Billing BT');
    assert.deepEqual(await papers(sandbox, 9100), ['Test line item', 'Printer test']);

    // Now the billing printer is off, and the kitchen's works.
    await sandbox.control('PUT', 'printers/9101', { mode: 'ok' });
    await sandbox.control('PUT', 'printers/9100', { mode: 'off' });
    await app.restart();
    await openSettings(app);
    // Saved, not ready: the app still knows the printer but can't reach it.
    await app.see('Saved: Billing BT');
    await app.tap('Reconnect printer');
    await app.see('Reconnect failed');
    await app.tap('OK');
    await app.tap('Test KOT');
    await app.see('Test KOT sent');
    await sandbox.control('PUT', 'printers/9100', { mode: 'ok' });
    await app.tap('Reconnect printer');
    await app.see('Ready: Billing BT');

    await leaveSettings(app);
    await addDish(app, 'Malai Kulfi');
    await reviewOrder(app);
    await app.tap('Collect ₹78.75');
    await eventually(async () => {
      // The papers of the earlier tests stay in the lists, so only the last one of each printer is
      // compared.
      assert.equal((await papers(sandbox, 9100)).at(-1), 'Malai Kulfi');
      assert.equal((await papers(sandbox, 9101)).at(-1), 'Malai Kulfi');
    }, 20_000);

    // "Disconnect" only concerns the billing printer.
    await openSettings(app);
    await app.tap('Disconnect');
    await app.see('No printer selected');
    await app.see('Kitchen LAN');
  },
);

journey('two tablets that set taxes and quick texts in turn lose nothing', async ({ sandbox, openApp }) => {
  const elsewhere = await signInElsewhere(sandbox, 'owner');
  const stored = async () =>
    (await elsewhere<{ data: { settings: Record<string, unknown> } }>('GET', '/restaurant')).data.settings;
  const change = (settings: object) => elsewhere('PUT', '/restaurant', { settings });

  const app = await openApp({ as: 'owner', size: 'tablet' });
  await openSettings(app);
  await app.tap('Tax');
  await app.see('Next invoice preview');
  // The tax page is already open and shows the old rate. Saving the prefix from there must not put
  // that rate back.
  await change({ defaultGstPercent: 18, kotPrefix: 'K' });
  await app.type('Invoice prefix', 'pune');
  // The first attempt ends in an error that the owner confirms. The second must succeed and still
  // leave 18 and K from the other session in place.
  await sandbox.fault({ method: 'PUT', path: '/restaurant', status: 502, afterWork: true, times: 2 });
  await app.tap('Save tax & invoice settings');
  await app.tap('OK');
  await app.tap('Save tax & invoice settings');
  await app.see('Billing settings saved');
  const { defaultGstPercent, kotPrefix, invoicePrefix, nextBillNumber } = await stored();
  assert.deepEqual([defaultGstPercent, kotPrefix, invoicePrefix], [18, 'K', 'PUNE']);
  await app.see(String(nextBillNumber));
  assert.equal(await app.page.getByLabel('Default GST %').inputValue(), '18');

  // GST was switched off elsewhere. Switched on again, it is included in the prices as before.
  await change({ gstMode: 'inclusive', gstEnabled: false });
  await app.tap('KOT');
  // The tap that follows turns GST on only if the page knows that it is off, so the tab is left
  // and opened again first.
  await app.tap('Tax');
  await app.tap('Enable GST billing');
  await app.tap('Save tax & invoice settings');
  await eventually(async () => {
    const { gstEnabled, gstMode } = await stored();
    assert.deepEqual([gstEnabled, gstMode], [true, 'inclusive']);
  });

  await change({ kotQuickTexts: ['No onion', 'Less spicy'] });
  await app.tap('KOT');
  await app.see('Less spicy');
  // The page has seen two texts when a third is added elsewhere. Its own additions must build on
  // the server's list: No onion, Less spicy and Jain, plus Extra butter, minus No onion, gives the
  // three expected below, in that order.
  await change({ kotQuickTexts: ['No onion', 'Less spicy', 'Jain'] });
  await app.type('Add quick text', 'Extra butter');
  await app.offline(true);
  await app.tap('Add');
  await app.tap('OK');
  await app.offline(false);
  // The text is not typed again, so the failed attempt must have left it in the field.
  await app.tap('Add');
  await app.see('Jain');
  await app.tap('Remove No onion');
  await eventually(async () =>
    assert.deepEqual((await stored()).kotQuickTexts, ['Less spicy', 'Jain', 'Extra butter']),
  );

  // A greeting and a switch are changed without a network. The page must go on showing both.
  await app.page.getByRole('tab', { name: 'Billing' }).last().click();
  await app.offline(true);
  await app.tap('Namaste & Welcome');
  await app.see('Changes will sync');
  await app.tap('Default ON at checkout');
  // The restart happens while still offline, so the greeting can only come from what the device
  // has kept.
  await app.restart();
  await openSettings(app);
  const greeting = app.page.getByRole('radio', { name: 'Namaste & Welcome', checked: true });
  const receiptsOn = app.page.getByRole('switch', { name: 'Default ON at checkout', checked: true });
  await greeting.waitFor();
  await app.offline(false);
  // The two changes are stored under different addresses on the server, and both have to arrive by
  // themselves once the network is back.
  await eventually(async () => {
    type Receipts = { data: { settings: { defaultOn: boolean } } };
    const receipts = await elsewhere<Receipts>('GET', '/receipt-delivery/whatsapp/entitlements');
    assert.deepEqual(
      [(await stored()).billMessagePreset, receipts.data.settings.defaultOn],
      ['namaste', true],
    );
  }, 20_000);
  await greeting.waitFor();
  await receiptsOn.waitFor();

  // If the server refuses a switch, it goes back.
  const receipts = app.page.getByRole('switch', { name: 'Enable WhatsApp receipts' });
  const settings = '/receipt-delivery/whatsapp/settings';
  // A refusal with 422 is final, unlike a broken line: the change must not wait for a later sync,
  // and the switch has to return to on.
  await sandbox.fault({ method: 'PUT', path: settings, status: 422, body: { message: 'Not now' } });
  await receipts.click();
  await inSheet(app, 'OK').click();
  await app.page.getByRole('switch', { name: 'Enable WhatsApp receipts', checked: true }).waitFor();
});
