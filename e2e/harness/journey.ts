import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import path from 'node:path';
import { stripVTControlCharacters } from 'node:util';
import type { Browser } from 'playwright-core';
import { inParallel, root } from '../../scripts/run';
import { webBuild } from '../../scripts/webBuild';
import { App, type AppOptions } from './app';
import { launchBrowser } from './browser';
import { type Sandbox, startSandbox } from './sandbox';

export interface Stage {
  /** The restaurant's server, fresh from its sample data and used by this journey alone. */
  sandbox: Sandbox;
  /** Opens the app on one more device. */
  openApp(options?: AppOptions): Promise<App>;
}

interface Journey {
  file: string;
  title: string;
  limitMs: number;
  play(stage: Stage): Promise<void>;
}

export interface Played {
  title: string;
  ms: number;
  /** Why it failed and where to look, or null. */
  failure: string | null;
  /** Why it failed among other journeys, if it then passed alone. */
  failedAmongOthers?: string;
}

/** Their journeys take longest, so all others fit in beside them. */
const FIRST = ['quickTaps', 'ways', 'withoutInternet'];

const journeys: Journey[] = [];
let loading = '';

export function journey(
  title: string,
  play: (stage: Stage) => Promise<void>,
  { limitMs = 120_000 } = {},
): void {
  journeys.push({ file: loading, title, play, limitMs });
}

/** Calls `check` again and again until it no longer throws. After `withinMs` the last error is thrown. */
export async function eventually<T>(check: () => T | Promise<T>, withinMs = 10_000): Promise<T> {
  const end = Date.now() + withinMs;
  for (;;) {
    try {
      return await check();
    } catch (error) {
      if (Date.now() > end) throw error;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
}

function load(part: string): void {
  const folder = path.join(root, 'e2e/journeys');
  for (const file of readdirSync(folder).filter((name) => name.endsWith('.journey.ts'))) {
    loading = file.replace('.journey.ts', '');
    require(path.join(folder, file));
  }
  const wanted = part.toLowerCase();
  const chosen = journeys.filter(({ file, title }) => `${file} ${title}`.toLowerCase().includes(wanted));
  if (chosen.length === 0) throw new Error(`No journey has "${part}" in its file or title.`);
  const isFirst = ({ file }: Journey) => Number(FIRST.includes(file));
  journeys.splice(0, journeys.length, ...chosen.sort((one, other) => isFirst(other) - isFirst(one)));
}

async function withinLimit(work: Promise<void>, limitMs: number): Promise<void> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`Not finished after ${limitMs / 1000} s.`)), limitMs);
  });
  await Promise.race([work, limit]).finally(() => clearTimeout(timer));
}

/** Keeps pictures and logs of all apps, and returns where they are. */
async function keepTraces(folder: string, apps: App[], sandbox?: Sandbox): Promise<void> {
  mkdirSync(folder, { recursive: true });
  if (sandbox?.output) writeFileSync(path.join(folder, 'sandbox.log'), sandbox.output);
  for (const [index, app] of apps.entries()) {
    const name = path.join(folder, `${index + 1}-${app.size}`);
    await app.takePicture(`${name}.png`).catch(() => {
      // An app that was ended or hangs gives no picture. Its log says why.
    });
    writeFileSync(`${name}.log`, app.log.join('\n'));
    await app.saveRecording(`${name}.zip`).catch(() => undefined);
  }
}

/** The error's message with the journeys' own names for places, and the lines of journeys that led to it. */
function describe(error: unknown, apps: App[]): string {
  if (!(error instanceof Error)) return String(error);
  let text = stripVTControlCharacters(error.stack ?? error.message).replaceAll(`${root}/`, '');
  for (const [place, name] of apps.flatMap((app) => [...app.names])) text = text.replaceAll(place, name);
  const lines = text.split('\n');
  return lines.filter((line) => !/^\s+at /.test(line) || line.includes('e2e/journeys/')).join('\n');
}

async function play(browser: Browser, build: string, journey: Journey, isAlone = false): Promise<Played> {
  const begin = performance.now();
  const { file, title } = journey;
  const name = `${title}${isAlone ? ' alone' : ''}`;
  const traces = `e2e/artifacts/${file}/${name.replace(/[^\p{L}\p{N}]+/gu, '-')}`;
  rmSync(path.join(root, traces), { recursive: true, force: true });
  const apps: App[] = [];
  let sandbox: Sandbox | undefined;
  let failure: string | null = null;
  try {
    sandbox = await startSandbox(build);
    const { url } = sandbox;
    const openApp = async (options: AppOptions = {}) => {
      const app = new App(browser, url, build, options);
      apps.push(app);
      await app.start();
      return app;
    };
    await withinLimit(journey.play({ sandbox, openApp }), journey.limitMs);
    const slipped = apps.flatMap((app) => app.errors);
    if (slipped.length > 0) throw new Error(`The app let an error slip: ${slipped.join('; ')}`);
  } catch (error) {
    await keepTraces(path.join(root, traces), apps, sandbox);
    failure = `${describe(error, apps)}\n\nPictures and logs: ${traces}/`;
  }
  await Promise.all(apps.map((app) => app.close()));
  sandbox?.close();
  return { title: `${file}: ${title}`, ms: performance.now() - begin, failure };
}

/** Journeys wait most of the time, so each processor has room for one. */
const MOST_AT_ONCE = 8;

/** If more fail, the computer is not to blame. */
const MOST_PLAYED_AGAIN = 5;

/**
 * Plays the journeys whose file or title contains `part`, some side by side. Where few fail, they are played once more,
 * alone: on a computer that is busy enough even a sound app doesn't answer in time.
 */
export async function playJourneys(part = '', onPlayed = (_: Played) => {}): Promise<Played[]> {
  load(part);
  const build = await webBuild();
  const browser = await launchBrowser();
  const atOnce = Math.min(MOST_AT_ONCE, availableParallelism());
  const played = await inParallel(journeys, atOnce, async (journey) => {
    const result = await play(browser, build, journey);
    onPlayed(result);
    return result;
  });
  const failed = played.filter(({ failure }) => failure);
  if (journeys.length > atOnce && failed.length <= MOST_PLAYED_AGAIN)
    for (const first of failed) {
      const alone = await play(browser, build, journeys[played.indexOf(first)]!, true);
      onPlayed(alone);
      if (alone.failure) continue;
      first.failedAmongOthers = first.failure!;
      first.failure = null;
    }
  await browser.close();
  return played;
}
