import assert from 'node:assert/strict';
import { journey } from '../harness';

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
    assert.equal(await app.page.getByText(loaded).count(), 0, `${name} is too quick`);
    await app.see(loaded);
    await app.settle();
    assert.equal((await field.boundingBox())?.y, before?.y, name);
    await sandbox.control('DELETE', 'faults');
    await app.restart();
  }
});
