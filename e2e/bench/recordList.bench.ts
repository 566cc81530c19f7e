import { type Bench, type Measure, scrollThrough, slowDown, timeSearch } from './measure';

const search = {
  placeholder: 'Search PO number or supplier…',
  // The head with the search field, and the records below it.
  list: ':has(> * > * > input[placeholder^="Search PO"])',
  words: ['rice', 'curd', 'tin', 'paneer'],
};

/** 1,000 records of the kit's list, in a page of the gallery. */
export const bench: Bench = async ({ openApp }) => {
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ size, path: '/?gallery' });
    await slowDown(app.page);
    await app.page.reload();
    await app.tap('Hub');
    await app.page.waitForTimeout(3000);
    measures.push(...(await scrollThrough(app.page, size)));
    measures.push(...(await scrollThrough(app.page, `${size}, very fast`, 400)));
    await app.page.reload();
    await app.tap('Hub');
    await app.page.waitForTimeout(3000);
    measures.push({
      what: `${size}: letter to the found records`,
      values: await timeSearch(app.page, search),
      goal: 100,
    });
    await app.close();
  }
  return measures;
};
