import assert from 'node:assert/strict';
import type { Master } from '@sandbox/inventory/types';
import type { Material } from '@sandbox/stock/types';
import { type App, eventually, journey, type Stage } from '../harness';

async function openMasters(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Inventory settings');
  await app.tap('Inventory masters');
}

const addRecord = (app: App) => app.page.getByRole('button', { name: 'Add master' }).first().click();

async function taxGroups({ sandbox }: Stage) {
  const masters = await sandbox.control<Master[]>('GET', 'data/masters');
  return masters.filter(({ type, isActive }) => type === 'tax-groups' && isActive).map(({ name }) => name);
}

journey(
  'a tax group is made, changed and given up, with lost replies and without a network',
  async (stage) => {
    const { sandbox, openApp } = stage;
    const app = await openApp({ as: 'owner', size: 'smallPhone' });
    await sandbox.fault({ path: '/inventory-masters/dashboard', times: 2, status: 500 });
    await openMasters(app);
    await app.tap('Retry');
    const value = await app.page.getByText(/^₹[\d.]+L$/).innerText();
    await app.tap('Ingredient master');
    await app.see(`${value} Value`);
    await app.tap('Back');

    await app.tap('Tax groups');
    await addRecord(app);
    await app.type('Name', 'Luxury');
    await app.tap('Save changes');
    await app.see('Fill all required fields.');
    await app.tap('OK');
    await app.type('Tax %', 'forty');
    await app.tap('Save changes');
    await app.see('Tax %: enter a number.');
    await app.tap('OK');
    await app.type('Tax %', '37,5');
    await app.type('CGST %', '20');
    await sandbox.fault({ path: '/inventory-masters/tax-groups', method: 'POST', drop: 'after' });
    await app.tap('Save changes');
    await app.see('GST 37.5%');
    await eventually(async () => assert.equal((await taxGroups(stage)).length, 6), 20_000);

    await app.tap('Luxury');
    await app.type('CGST %', '');
    await app.tap('Save changes');
    await eventually(async () => {
      const [edit] = await sandbox.requests({ method: 'PUT', path: '/inventory-masters/tax-groups/*' });
      assert.deepEqual(edit?.body, { cgstPercent: '' });
    });

    await app.tap('Luxury');
    await app.see('Deactivate');
    await app.offline(true);
    await app.tap('Deactivate');
    await app.page.getByRole('dialog').getByText('Deactivate', { exact: true }).click();
    await app.seeNo('Luxury');
    await addRecord(app);
    await app.type('Name', 'Super luxury');
    await app.type('Tax %', '40');
    await app.tap('Save changes');
    await app.see('Waiting for the network');
    await app.see('Super luxury');
    await app.offline(false);
    await app.seeNo('Waiting for the network');
    await app.see('Super luxury');
    const names = await taxGroups(stage);
    assert.deepEqual(
      [names.includes('Luxury'), names.filter((name) => name === 'Super luxury').length],
      [false, 1],
    );
  },
);

journey('the library is installed, and its ingredients are added and linked', async (stage) => {
  const { sandbox, openApp } = stage;
  const materials = () => sandbox.control<Material[]>('GET', 'data/materials');
  // "Foil" contains the letters of "oil", and must not be taken for one.
  const [first, second] = await materials();
  await sandbox.control('PATCH', `data/materials/${first!._id}`, { name: 'Aluminium Foil' });
  await sandbox.control('PATCH', `data/materials/${second!._id}`, { name: 'Chicken', minThreshold: 3 });

  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  await app.tap('Menu');
  await app.tap('Inventory settings');
  await app.tap('Tavolex Master Library');
  await app.tap('Sweet shop');
  await app.tap('Install setup');
  await app.page.getByRole('dialog').getByText('Install setup', { exact: true }).click();
  await app.see('Library setup installed');
  await app.see('Reinstall setup');
  const [install] = await sandbox.requests({ method: 'POST', path: '/inventory-masters/library/install' });
  assert.deepEqual(install?.body, { businessType: 'sweet_shop', force: false, skipIngredients: true });

  await app.tap('Browse & import ingredients');
  await app.type('Search library items', 'prawn');
  await app.tap('Add');
  await app.see('Ingredient added from library');
  await app.see('ADDED');

  await app.type('Search library items', 'ghee');
  await app.see('DAIRY · KG · GST 12% · —');
  await app.offline(true);
  await app.tap('Add');
  await app.see('Changes will sync');
  await app.see('ADDED');
  await app.offline(false);
  await eventually(async () => assert.ok((await materials()).some(({ name }) => name === 'Ghee')), 20_000);
  await app.see('ADDED');

  await app.tap('Map existing ingredients');
  await app.see('Aluminium Foil');
  await app.page.getByRole('button', { name: 'Apply library data' }).nth(1).click();
  await app.see('Chicken linked to library');
  await app.page.getByRole('button', { name: /^Apply \d+ matches$/ }).click();
  await app.tap('Apply all');
  await app.see(/^\d+ linked · 0 skipped$/);
  await app.see(/ unlinked · 0 with library match$/);
  const linked = await materials();
  const keyOf = (name: string) => linked.find((material) => material.name === name)?.libraryKey;
  assert.ok(!keyOf('Aluminium Foil'));
  assert.ok(keyOf('Chicken') && keyOf('Tomato') && keyOf('Prawns'));
  assert.equal(linked.find(({ name }) => name === 'Chicken')?.minThreshold, 3);
});
