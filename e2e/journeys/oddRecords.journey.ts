import { type App, journey } from '../harness';

type Sent = Record<string, unknown>;

const isRecord = (value: unknown): value is Sent =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Puts copies of the records before their list, each with one member that can't be used. */
function withOddOnes(list: unknown[]): unknown[] {
  const [first] = list;
  if (!isRecord(first)) return [null, 7, { key: 'odd', name: 'Odd' }, ...list];
  const odd = Object.keys(first)
    .filter((name) => name !== '_id' && name !== 'id')
    .flatMap((name, place) =>
      [{ odd: true }, 7, true].map((value, kind) => {
        const id = `0dd${kind}${place}`.padEnd(24, '0');
        return { ...first, _id: id, ...(first.id !== undefined && { id }), [name]: value };
      }),
    );
  return [null, ...odd, ...list];
}

/** A server of another version: every list that it sends has odd records. */
async function sendOddRecords(app: App): Promise<void> {
  await app.page.context().route(/\/api\/(?!auth\/)/, async (route) => {
    if (route.request().method() !== 'GET') return route.fallback();
    const response = await route.fetch().catch(() => null);
    if (!response) return route.abort();
    const body: unknown = await response.json().catch(() => null);
    if (!isRecord(body)) return route.fulfill({ response });
    const { data } = body;
    const members = isRecord(data) ? Object.entries(data) : [];
    const lists = members.map(([name, value]) => [name, Array.isArray(value) ? withOddOnes(value) : value]);
    const json = {
      ...body,
      data: Array.isArray(data) ? withOddOnes(data) : data && Object.fromEntries(lists),
    };
    return route.fulfill({ response, json });
  });
}

const IN_SETTINGS = ['Delivery Settings', 'CRM', 'Crew Management', 'Reviews', 'Ingredients', 'Menu recipes'];
const IN_MENU = ['Purchase orders', 'Vendors', 'Wastage'];

journey('one odd record in a list closes no screen', async ({ openApp }) => {
  const app = await openApp({ as: 'owner', size: 'tablet' });
  await sendOddRecords(app);
  await app.restart();
  const look = async () => {
    await app.rest();
    await app.seeNo('Something went wrong');
  };
  const visit = async (name: string) => {
    await app.tap(name);
    await look();
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();
  };
  for (const tab of ['Orders', 'Reports', 'Settings']) {
    await app.tap(tab);
    await look();
  }
  for (const name of IN_SETTINGS) await visit(name);
  await app.tap('Billing');
  for (const name of IN_MENU) {
    await app.tap('Menu');
    await visit(name);
  }
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await app.see('Select table');
  await look();
});

journey('one odd order closes neither Online Orders nor the cook’s board', async ({ openApp }) => {
  const [till, board] = await Promise.all([openApp({ as: 'cashier' }), openApp({ as: 'cook' })]);
  await Promise.all([till, board].map(sendOddRecords));
  await Promise.all([till.restart(), board.restart()]);
  await till.tap('Menu');
  await till.tap('Online Orders');
  await till.see('Nisha');
  await till.seeNo('Something went wrong');
  await board.see(/^Order #1046/);
  await board.seeNo('Something went wrong');
});
