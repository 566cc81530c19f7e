/*
 * Measures, on a slowed tablet and then a slowed phone, how a long dish list scrolls and how soon
 * each typed letter changes it. Both sizes use the same sandbox data, but each opens an app of its
 * own and closes it before the next. A reload separates scrolling from searching, so the search
 * begins on a freshly loaded list.
 */
import { type Bench, type Measure, scrollThrough, slowDown, timeSearch } from './measure';

const search = {
  placeholder: 'Search dishes, categories…',
  // The head with the search field, and the records below it.
  list: ':has(> * > * > input[placeholder^="Search dishes"])',
  words: ['paneer', 'dal', 'kulfi', 'masala'],
};

/** The whole menu of 1,000 dishes, as its owner manages it. */
export const bench: Bench = async ({ sandbox, openApp }) => {
  await sandbox.control('POST', 'reset', { extraDishes: 927 });
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ as: 'owner', size });
    const open = async () => {
      await app.tap('Menu');
      await app.tap('Menu manage');
      await app.see('1000 items');
      await app.page.waitForTimeout(3000);
    };
    await slowDown(app.page);
    // The helper that slowDown adds as a start script exists only in pages loaded after it, so the
    // reload has to follow.
    await app.page.reload();
    await open();
    measures.push(...(await scrollThrough(app.page, size)));
    measures.push(...(await scrollThrough(app.page, `${size}, very fast`, 400)));
    await app.page.reload();
    await open();
    measures.push({
      what: `${size}: letter to the found dishes`,
      values: await timeSearch(app.page, search),
      goal: 100,
    });
    await app.close();
  }
  return measures;
};
