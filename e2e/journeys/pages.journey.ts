import assert from 'node:assert/strict';
import type { Locator } from 'playwright-core';
import { eventually, journey } from '../harness';
import { sizes } from '../harness/app';

const PAGES = [
  {
    name: 'Menu recipes',
    slow: '/ingredient-mappings*',
    steady: 'Search dishes, categories…',
    loaded: /^Recipe coverage \d/,
  },
  {
    name: 'Ingredients',
    slow: '/raw-materials*',
    steady: 'Search ingredient, SKU or supplier',
    loaded: /^Usage \d/,
  },
  {
    name: 'Online Orders',
    slow: '/online-orders',
    steady: 'Search order, customer, phone…',
    loaded: /^Accept all \d/,
  },
  { name: 'CRM', slow: '/crm*', steady: 'VIP', loaded: /^₹\d/ },
];

journey('what is touched first stays where it is while a slow server answers', async (stage) => {
  const { sandbox, openApp } = stage;
  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  for (const { name, slow, steady, loaded } of PAGES) {
    await sandbox.fault({ path: slow, times: 0, delayMs: 3000 });
    await app.tap('Menu');
    await app.tap(name);
    const field = app.page.getByPlaceholder(steady).or(app.page.getByRole('button', { name: steady }));
    const before = await field.boundingBox();
    assert.equal(
      await app.page.getByText(loaded).filter({ visible: true }).count(),
      0,
      `${name} is too quick`,
    );
    await app.see(loaded);
    await app.settle();
    assert.equal((await field.boundingBox())?.y, before?.y, name);
    await sandbox.control('DELETE', 'faults');
    await app.restart();
  }
});

journey(
  'a page keeps in place what lies under the finger, and tells when the network is missing',
  async ({ openApp }) => {
    const app = await openApp({ as: 'owner', size: 'smallPhone' });
    await app.tap('Menu');
    await app.tap('Purchase entry');
    const button = app.page.getByRole('button', { name: 'Create purchase order' });
    const widthOf = async () => (await button.boundingBox())!.width;
    await app.see('Incoming value');
    assert.ok((await widthOf()) > 150);
    await app.page.getByRole('button', { name: 'Receive stock' }).nth(1).scrollIntoViewIfNeeded();
    await eventually(async () => assert.equal(await widthOf(), 56));
    await app.page.setViewportSize(sizes.sideways);
    await eventually(async () => {
      const sort = (await app.page.getByRole('button', { name: 'Sort orders' }).boundingBox())!;
      assert.ok(sort.x + sort.width < (await button.boundingBox())!.x);
    });
    await app.page.setViewportSize(sizes.smallPhone);

    await app.tap('Back');
    await app.tap('Menu');
    await app.tap('Purchase orders');
    await app.tap('Create PO');
    const offers = app.page.getByRole('button', { name: /Add$/ });
    // While the page still slides in, Playwright would scroll it to reach the button.
    await offers.first().waitFor();
    await app.settle();
    const second = await offers.nth(1).boundingBox();
    await offers.first().click();
    await app.see('Add all (14)');
    assert.deepEqual(await offers.first().boundingBox(), second);

    await app.tap('Back');
    await app.tap('Leave');
    await app.tap('Back');
    await app.offline(true);
    await app.tap('Menu');
    await app.tap('Wastage');
    await app.see('Network unavailable. Check your connection and try again.');
  },
);

/** What lists with a floating button and a high head say on a small phone. */
const LISTS = [
  {
    name: 'Ingredients',
    path: '/raw-materials*',
    records: 'materials',
    loading: 'Loading ingredients…',
    search: 'Search ingredient, SKU or supplier',
    noHit: ['No matches', 'Try a different search or filter.'],
    empty: ['No ingredients yet. Tap Add to create one.'],
  },
  {
    name: 'Menu manage',
    path: '/menu*',
    records: 'dishes',
    loading: 'Loading menu…',
    search: 'Search dishes, categories…',
    noHit: ['No matches', 'Clear filters'],
    empty: ['No menu items yet', 'Add your first item'],
  },
  {
    name: 'Purchase orders',
    path: '/purchases*',
    records: 'purchases',
    loading: 'Loading purchase orders…',
    search: 'Search PO number or supplier…',
    noHit: ['No matches', 'Try another search or filter.'],
    empty: ['No purchase orders yet', 'Create purchase order'],
  },
  {
    name: 'Purchase entry',
    path: '/purchases*',
    records: 'purchases',
    loading: 'Mark received to update stock and save the purchase bill in one step.',
    search: 'Search supplier or PO number…',
    noHit: ['No matches', 'Try another search or filter.'],
    empty: ['No purchase orders yet', /^Create your first purchase order/],
  },
];

/** Whether nothing cuts it off or covers it: Playwright calls it visible then too. */
const isWhole = (place: Locator) =>
  place.evaluate((element) => {
    const { left, top, right, bottom } = element.getBoundingClientRect();
    const corners = [
      [left + 1, top + 1],
      [right - 1, bottom - 1],
    ] as const;
    return corners.every(([x, y]) => element.contains(document.elementFromPoint(x, y)));
  });

journey('a list that shows no records says why, in full view on a small phone', async (stage) => {
  const { sandbox, openApp } = stage;
  for (const { name, path, records, loading, search, noHit, empty } of LISTS) {
    // From the start: a menu that has come once is kept on the device.
    await sandbox.fault({ path, times: 0, delayMs: 60_000 });
    const app = await openApp({ as: 'owner', size: 'smallPhone' });
    const open = async () => {
      await app.restart();
      await app.tap('Menu');
      await app.tap(name);
    };
    const read = async (words: readonly (string | RegExp)[]) => {
      for (const text of words) {
        const place = app.page.getByText(text, { exact: true }).filter({ visible: true }).last();
        await eventually(async () => assert.ok(await isWhole(place), `${name}: "${text}" is cut off`));
      }
    };
    await open();
    await read([loading]);
    await sandbox.control('DELETE', 'faults');

    await sandbox.fault({ path, times: 0, status: 500 });
    await open();
    await read(['Could not load this', 'Retry']);
    await sandbox.control('DELETE', 'faults');

    await open();
    await app.type(search, 'zzz');
    await read(noHit);

    const before = await sandbox.control('GET', `data/${records}`);
    await sandbox.control('PUT', `data/${records}`, []);
    await open();
    await read(empty);
    await sandbox.control('PUT', `data/${records}`, before);
    await app.close();
  }
});

journey('a sheet keeps the focus that an earlier one gives back', async ({ openApp }) => {
  const app = await openApp({ as: 'cashier' });
  await app.tap('Menu');
  await app.tap('Sort menu items');
  const sheet = app.page.getByRole('dialog');
  await sheet.waitFor();
  await app.settle();
  await app.page.evaluate(() => document.querySelector<HTMLElement>('#root [tabindex="0"]')!.focus());
  await app.page.keyboard.press('Enter');
  await app.rest();
  assert.equal(await sheet.count(), 1);
});
