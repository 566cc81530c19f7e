import type { Page } from 'playwright-core';
import type { App, AppOptions } from '../harness/app';
import type { Sandbox } from '../harness/sandbox';

export interface Measure {
  what: string;
  values: number[];
  /** What 95 of 100 values may be at most. */
  goal?: number;
  /** Milliseconds when it's missing. */
  unit?: string;
}

export type Bench = (stage: {
  sandbox: Sandbox;
  openApp(options: AppOptions): Promise<App>;
}) => Promise<Measure[]>;

/** A cheap tablet, next to a developer's computer. */
const SLOWDOWN = 4;

export async function slowDown(page: Page): Promise<void> {
  // The compiler gives functions that are sent to the page their names with a helper that isn't there.
  await page.addInitScript('globalThis.__name = (named) => named');
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
}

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
