/*
 * Runs the benchmarks one after another against a web build and prints a table for each. All of
 * them share one browser and one sandbox, so data that one bench puts into the sandbox can still
 * be there for the next. Before each bench the same fixed piece of work is timed, and its row
 * stands first in the table. If anything fails, a picture of the app opened last is taken, and the
 * browser and the sandbox are closed in either case.
 */
import { existsSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { Browser } from 'playwright-core';
import { root } from '../scripts/run';
import { webBuild } from '../scripts/webBuild';
import { type Bench, type Measure, slowDown } from './bench/measure';
import { App } from './harness/app';
import { launchBrowser } from './harness/browser';
import { startSandbox } from './harness/sandbox';

/*
 * Tells how fast the app is on a cheap tablet: npm run bench [part of a file's name]
 * A file in e2e/bench that ends with ".bench.ts" measures one area.
 */

const at = (sorted: readonly number[], share: number) =>
  sorted[Math.min(sorted.length - 1, Math.floor(share * sorted.length))] ?? Number.NaN;

function rowOf({ what, goal, unit = 'ms', values }: Measure) {
  // Sorts a copy, so the bench's own list keeps its order, and by number, because the default sort
  // compares as text.
  const sorted = [...values].sort((a, b) => a - b);
  const figure = (value: number) => `${Math.round(value)} ${unit}`.trim();
  // Of 12 values the median is the one at index 6, and floor(0.95 × 12) = 11 is already the worst.
  // Without values every figure is NaN, which counts as MISSED when there is a goal.
  return {
    measured: what,
    median: figure(at(sorted, 0.5)),
    '95 of 100 within': figure(at(sorted, 0.95)),
    worst: figure(at(sorted, 1)),
    values: values.length,
    goal: goal === undefined ? '' : figure(goal),
    '': goal === undefined ? '' : at(sorted, 0.95) <= goal ? 'reached' : 'MISSED',
  };
}

/** Measures this computer itself, with work that is always the same. Without it, figures of two days can't be compared. */
async function fixedWork(browser: Browser): Promise<Measure> {
  const page = await browser.newPage();
  await slowDown(page);
  const values: number[] = [];
  for (let round = 0; round < 12; round += 1) {
    values.push(
      await page.evaluate(() => {
        const begin = performance.now();
        // 10,007 is a prime, so the remainders give 10,000 different ids in a scrambled but
        // repeatable order.
        const rows = Array.from({ length: 10_000 }, (_, place) => ({ id: `${(place * 7919) % 10_007}` }));
        const copy: typeof rows = JSON.parse(JSON.stringify(rows));
        copy.sort((one, other) => one.id.localeCompare(other.id));
        return performance.now() - begin;
      }),
    );
  }
  await page.close();
  return { what: 'a fixed piece of work', values };
}

async function main(part = '') {
  const folder = path.join(root, 'e2e/bench');
  const files = readdirSync(folder).filter((name) => name.endsWith('.bench.ts') && name.includes(part));
  // With BENCH_BUILD set, that folder is measured and nothing is built.
  const build = process.env.BENCH_BUILD ?? (await webBuild(() => console.log('Building …')));
  if (!existsSync(build)) throw new Error(`No build in ${build}`);
  const [browser, sandbox] = await Promise.all([launchBrowser(), startSandbox(build)]);
  const apps: App[] = [];
  const openApp: Parameters<Bench>[0]['openApp'] = async (options) => {
    const app = new App(browser, sandbox.url, build, options);
    // Remembered before it starts, so that a start that fails can be pictured too.
    apps.push(app);
    await app.start();
    return app;
  };
  try {
    for (const file of files) {
      // Loaded only when its turn comes. The file has to export a function called bench.
      const { bench } = require(path.join(folder, file)) as { bench: Bench };
      console.log(`\n${file.replace('.bench.ts', '')}, the processor slowed down`);
      const work = await fixedWork(browser);
      console.table([work, ...(await bench({ sandbox, openApp }))].map(rowOf));
    }
  } catch (error) {
    await apps.at(-1)?.takePicture(path.join(root, 'e2e/artifacts/bench.png'));
    throw error;
  } finally {
    await browser.close();
    sandbox.close();
  }
}

main(process.argv[2]).catch((error) => {
  console.error(error);
  process.exit(1);
});
