import type { Page } from 'playwright-core';
import type { App, AppOptions } from '../harness/app';
import type { Sandbox } from '../harness/sandbox';

export interface Measure {
  what: string;
  values: number[];
  /** The value that 95 of 100 measurements must not exceed. */
  goal?: number;
  /** Milliseconds if it is missing. */
  unit?: string;
}

export type Bench = (stage: {
  sandbox: Sandbox;
  openApp(options: AppOptions): Promise<App>;
}) => Promise<Measure[]>;

/** How many times slower a cheap tablet is than a developer's computer. */
const SLOWDOWN = 4;

export async function slowDown(page: Page): Promise<void> {
  // The compiler adds calls of a helper to functions that are sent to the page, where that helper doesn't exist.
  await page.addInitScript('globalThis.__name = (named) => named');
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
}

/** Some seconds after each start the app reads everything once more. What is measured meanwhile depends on chance. */
export const untilAllIsRead = (page: Page): Promise<void> => page.waitForTimeout(14_000);

/** In the page: milliseconds from `event` to the picture in which the text at `place` has changed. */
export async function paintAfter(
  page: Page,
  { event, place }: { event: string; place: string },
  act: () => Promise<void>,
): Promise<number> {
  await page.evaluate(
    ([eventName, selector]) => {
      const read = () => document.querySelector(selector!)?.textContent ?? '';
      const before = read();
      let beganAt = 0;
      addEventListener(eventName!, ({ timeStamp }) => (beganAt = timeStamp), { capture: true, once: true });
      const scheduler = (globalThis as { scheduler?: { postTask(work: () => void, options: object): void } })
        .scheduler;
      const painted = new Promise<number>((resolve, reject) => {
        setTimeout(() => reject(new Error(`Nothing changed at ${selector}`)), 10_000);
        const observer = new MutationObserver(() => {
          if (read() === before) return;
          observer.disconnect();
          requestAnimationFrame(() =>
            scheduler?.postTask(() => resolve(performance.now() - beganAt), { priority: 'user-blocking' }),
          );
        });
        observer.observe(document.body, { subtree: true, childList: true, characterData: true });
      });
      Object.assign(globalThis, { painted });
    },
    [event, place],
  );
  await act();
  return page.evaluate(() => (globalThis as unknown as { painted: Promise<number> }).painted);
}

/** How long each picture took while a list was scrolled to its end, and on how many of them a row was missing. */
export async function scrollThrough(page: Page, what: string, pointsEach = 120): Promise<Measure[]> {
  const { frames, bare } = await page.evaluate(async (step) => {
    const lists = [...document.querySelectorAll<HTMLElement>('div')].filter(
      (view) =>
        view.scrollHeight > view.clientHeight + 2000 && getComputedStyle(view).overflowY !== 'visible',
    );
    const list = lists.at(-1)!;
    const { left, top, width, height } = list.getBoundingClientRect();
    const isOpen = (y: number) => {
      const under = document.elementFromPoint(left + width / 4, y);
      return !!under && under.clientHeight > 1000;
    };
    // The space between two rows doesn't count as a missing row.
    const isBareAt = (share: number) => isOpen(top + height * share) && isOpen(top + height * share + 24);
    const times: number[] = [];
    let without = 0;
    list.scrollTop = 0;
    await new Promise((resolve) => setTimeout(resolve, 1000));
    let last = performance.now();
    while (list.scrollTop + list.clientHeight < list.scrollHeight - 200) {
      await new Promise(requestAnimationFrame);
      const now = performance.now();
      times.push(now - last);
      last = now;
      if ([0.1, 0.5, 0.9].some(isBareAt)) without += 1;
      list.scrollTop += step;
    }
    return { frames: times.slice(1), bare: without };
  }, pointsEach);
  return [
    { what: `${what}: pictures while scrolling`, values: frames, goal: 100 },
    {
      what: `${what}: of these over 100 ms`,
      values: [frames.filter((ms) => ms > 100).length],
      goal: 0,
      unit: '',
    },
    { what: `${what}: of these without a row`, values: [bare], goal: 0, unit: '' },
  ];
}

interface Search {
  placeholder: string;
  /** The place in which the records change. */
  list: string;
  words: readonly string[];
}

/** From each letter typed into the search field to the picture with the found records. */
export async function timeSearch(page: Page, { placeholder, list, words }: Search): Promise<number[]> {
  const field = page.getByPlaceholder(placeholder);
  const times: number[] = [];
  await field.click();
  for (const word of words) {
    for (const letter of word.slice(0, 3)) {
      await page.waitForTimeout(700);
      times.push(await paintAfter(page, { event: 'input', place: list }, () => page.keyboard.press(letter)));
    }
    await page.waitForTimeout(700);
    await field.fill('');
  }
  return times;
}

/** The longest times during which the page couldn't react while somebody did this. */
export async function timePauses(page: Page, act: () => Promise<void>): Promise<number[]> {
  await page.evaluate(() => {
    const pauses: number[] = [];
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) pauses.push(duration);
    }).observe({ entryTypes: ['longtask'] });
    Object.assign(globalThis, { pauses });
  });
  await act();
  return page.evaluate(() => [0, ...(globalThis as unknown as { pauses: number[] }).pauses]);
}

/** Long lists draw only a part of their records, so these are read where the app keeps them: `appCache` in the page. */
export function findCache(page: Page): Promise<void> {
  return page.evaluate(() => {
    // biome-ignore lint/suspicious/noExplicitAny: React's inner tree, in which the app's cache hangs
    type Node = any;
    const root: Node = document.getElementById('root');
    const waiting: Node[] = [root[Object.keys(root).find((key) => key.startsWith('__reactContainer'))!]];
    for (let node = waiting.pop(); node; node = waiting.pop()) {
      const client = node.memoizedProps?.client;
      if (client?.getQueryData) {
        Object.assign(globalThis, { appCache: client });
        return;
      }
      waiting.push(...[node.sibling, node.child].filter(Boolean));
    }
    throw new Error('The app has no cache.');
  });
}

/** Counts events and the milliseconds of script that they cost, what they lead to included. */
export async function watch({ page }: App) {
  const devTools = await page.context().newCDPSession(page);
  // Only time on the processor counts, not the time in which other programs had it.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const scriptMs = async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return 1000 * metrics.find(({ name }) => name === 'ScriptDuration')!.value;
  };
  await devTools.send('Network.enable');
  let events = 0;
  devTools.on('Network.webSocketFrameReceived', ({ response }) => {
    if (response.payloadData.startsWith('42[')) events += 1;
  });
  const before = await scriptMs();
  return async () => ({ events, each: ((await scriptMs()) - before) / Math.max(1, events) });
}
