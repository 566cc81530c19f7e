import assert from 'node:assert/strict';
import type { Customer } from '@sandbox/customers/types';
import { type App, addDish, eventually, journey, reviewOrder, type Stage } from '../harness';

const openHub = async (app: App) => {
  await app.tap('Menu');
  await app.tap('CRM');
};

const openTab = (app: App, name: string) => app.page.getByRole('tab', { name, exact: true }).click();

const goBack = (app: App) => app.page.getByLabel(/back$/i).filter({ visible: true }).last().click();

const chip = (app: App, name: string) =>
  app.page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();

async function openCustomer(app: App, phone: string, name: string): Promise<void> {
  await openHub(app);
  await openTab(app, 'Customers');
  await app.type('Search name or phone', phone);
  await app.tap(name);
  await app.see('Lifetime value');
}

const inBooks = async ({ sandbox }: Stage, phone: string): Promise<Customer[]> =>
  (await sandbox.control<Customer[]>('GET', 'data/customers')).filter((one) => one.phone === phone);

journey('a guest who is added at one till is greeted at the other, and added once', async (stage) => {
  const [office, till] = await Promise.all([
    stage.openApp({ as: 'owner', size: 'smallPhone' }),
    stage.openApp({ as: 'cashier', size: 'tablet' }),
  ]);
  await openHub(office);
  await office.tap('Add');
  await office.type('Full name *', 'मीरा जोशी');
  await office.type('Mobile *', '+91 98220 45678');
  await office.type('Date of birth (YYYY-MM-DD)', '14-03-1988');
  await office.type('Allergies', 'Peanuts');
  await office.tap('Save customer');
  await office.see('Please write dates as year, month and day: 1988-03-14.');
  await office.tap('OK');
  await office.type('Date of birth (YYYY-MM-DD)', '1988-03-14');
  await office.page.getByRole('button', { name: 'Save customer' }).dblclick();
  await office.see('Customer added');
  await office.see('Peanuts');
  await goBack(office);
  await office.see('Quick actions');

  await addDish(till, 'Masala Dosa');
  await reviewOrder(till);
  await till.type('10-digit mobile', '9822045678');
  await till.see('Existing customer found');
  assert.equal(await till.page.getByPlaceholder('Customer name').inputValue(), 'मीरा जोशी');

  // The office doesn't know this customer yet, and types her in a second time: it is led to her page.
  await office.tap('Add');
  await office.type('Full name *', 'Mira');
  await office.type('Mobile *', '9822045678');
  await office.tap('Save customer');
  await office.see('This number belongs to मीरा जोशी.');
  await office.tap('Open');
  await office.see('1988-03-14');
  const [known, ...others] = await inBooks(stage, '9822045678');
  assert.deepEqual([known?.name, known?.primarySource, others.length], ['मीरा जोशी', 'manual', 0]);
});

journey('two devices change the same customer, one of them without network', async (stage) => {
  const asha = '9000000301';
  const [phone, tablet] = await Promise.all([
    stage.openApp({ as: 'owner', size: 'phone' }),
    stage.openApp({ as: 'admin', size: 'tablet' }),
  ]);
  await Promise.all([
    openCustomer(phone, asha, 'Asha Kelkar'),
    openCustomer(tablet, '+91 90000 00301', 'Asha Kelkar'),
  ]);

  await phone.offline(true);
  await phone.type('Staff note', 'Comes with a pram');
  await phone.tap('Add note');
  await phone.see('Changes will sync');
  await chip(phone, 'No onion').click();
  await phone.page.getByRole('button', { name: 'Edit' }).first().click();
  await phone.type('Preferred table', '4');
  await phone.tap('Save');
  await phone.page.getByRole('dialog').waitFor({ state: 'detached' });
  // The tablet's note has reached the phone's page by itself.
  await phone.see('Comes with a pram');
  assert.equal(await chip(phone, 'No onion').getAttribute('aria-pressed'), 'true');

  await tablet.type('Staff note', 'Her son is four');
  await tablet.tap('Add note');
  await tablet.see('Note saved');
  await chip(tablet, 'Less spicy').click();
  await chip(tablet, 'VIP').click();
  await tablet.page.getByRole('button', { name: 'Edit' }).first().click();
  await tablet.type('Allergies', 'Peanuts');
  await tablet.type('Phone', '9000000302');
  await tablet.tap('Save');
  await tablet.see('This number belongs to Rohit Bhide.');
  await tablet.tap('OK');
  await tablet.type('Phone', asha);
  await tablet.tap('Save');
  await tablet.see('Profile updated');

  await phone.offline(false);
  await phone.see('Her son is four');
  await eventually(async () => {
    const [customer] = await inBooks(stage, asha);
    assert.deepEqual(customer?.notes.map(({ text }) => text).toSorted(), [
      'Comes with a pram',
      'Her son is four',
      'Prefers the garden',
    ]);
    assert.deepEqual(customer.tags.toSorted(), ['Family', 'Less spicy', 'No onion']);
    assert.deepEqual([customer.preferredTable, customer.allergies], ['4', 'Peanuts']);
  });
  await phone.see('Peanuts');
  await chip(phone, 'Notes').click();
  assert.equal(await phone.page.getByText('Comes with a pram').count(), 1);

  // The server refuses this change after it has waited. The message names the customer, and the page shows the old number
  // again.
  await phone.offline(true);
  await phone.page.getByRole('button', { name: 'Edit' }).first().click();
  await phone.type('Phone', '9000000302');
  await phone.tap('Save');
  await phone.see('9000000302');
  await phone.offline(false);
  await phone.see('This number belongs to Rohit Bhide.');
  await phone.see(asha);
  await phone.seeNo('9000000302');
});

journey('a customer who was added without network is seen to wait, then found', async (stage) => {
  const app = await stage.openApp({ as: 'owner' });
  await openHub(app);
  await app.tap('Add');
  await app.type('Full name *', 'Nandini Rao');
  await app.offline(true);
  await app.type('Mobile *', '9822011111');
  await app.tap('Save customer');
  await app.see('Changes will sync');
  await openTab(app, 'Customers');
  await app.see('New, waiting for the network');
  await app.offline(false);
  await app.seeNo('New, waiting for the network');
  await app.type('Search name or phone', 'nandini');
  await app.tap('Nandini Rao');
  await app.see('No orders linked yet.');
  assert.equal((await inBooks(stage, '9822011111')).length, 1);
});
