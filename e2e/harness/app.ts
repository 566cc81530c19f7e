import { statSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import type { Browser, BrowserContext, Locator, Page, Request } from 'playwright-core';
import { printerSettings } from '../../scripts/samplePrinters';
import { Device } from './device';
import { accountOf, type Person } from './people';
import type { PrinterPort } from './sandbox';

export const sizes = {
  phone: { width: 360, height: 800 },
  smallPhone: { width: 360, height: 640 },
  sideways: { width: 640, height: 360 },
  tablet: { width: 1280, height: 800 },
};

/** The app's settings of a device on which somebody has worked before: it doesn't invite to set up a printer. */
export const knownDevice = {
  'tavolex-printer-onboarding-v1': '{"state":{"completed":true,"skipped":true},"version":0}',
};

export interface AppOptions {
  size?: keyof typeof sizes;
  /** Nobody has worked on the device yet: whoever signs in is invited to set up a printer. */
  isNew?: boolean;
  /** The sandbox's printers that the device prints on: `{ billing: 9100, kitchen: 9101 }`. */
  printers?: Partial<Record<'billing' | 'kitchen', PrinterPort>>;
  /** Answers of the device stand-ins that hold from the start: `{ 'biometrics.hasHardware': true }`. */
  device?: Record<string, unknown>;
  /** What the key-value store holds before the first start. */
  storage?: Record<string, string>;
  /** What the device's clock shows at the first start, in milliseconds; else the real time. */
  nowMs?: number;
  /** Signs in at the first start. */
  as?: Person;
  /** The address it starts at, such as "/?gallery". */
  path?: string;
}

export interface Place {
  x: number;
  y: number;
}

const FINGER_DOWN_MS = 60;

/** While a dialog is open, only what is in it can be touched. */
const reachable = '[role=dialog][aria-modal] *, body:not(:has([role=dialog][aria-modal])) *';

/**
 * Tells the page that its network has changed. Chromium only cuts the requests: it doesn't send all the events that a
 * device would, and a new page starts without them.
 */
function tellNetworkState(offline: boolean): void {
  Object.defineProperty(navigator, 'onLine', { configurable: true, value: !offline });
  dispatchEvent(new Event(offline ? 'offline' : 'online'));
  (navigator as { connection?: EventTarget }).connection?.dispatchEvent(new Event('change'));
}

interface Line {
  isUp: boolean;
  sockets: WebSocket[];
}

// In the page since its start: the app's realtime library keeps the `WebSocket` that it finds then.
declare const __line: Line;

/** Lets the page's realtime connections be ended, which a browser can't do from outside. */
function layLine(isUp: boolean): void {
  const line: Line = { isUp, sockets: [] };
  Object.assign(globalThis, { __line: line });
  globalThis.WebSocket = class extends WebSocket {
    constructor(...given: ConstructorParameters<typeof WebSocket>) {
      super(...given);
      line.sockets.push(this);
      if (!line.isUp) this.close();
      // Before the app's own listener.
      this.addEventListener('message', (event) => line.isUp || event.stopImmediatePropagation());
    }

    override send(data: string): void {
      if (line.isUp) super.send(data);
    }
  };
}

/** While the line is down, new connections end at once, and those that are open bring nothing. */
function changeLine({ isUp, breaks }: { isUp: boolean; breaks: boolean }): void {
  __line.isUp = isUp;
  if (breaks) for (const socket of __line.sockets.splice(0)) socket.close();
}

/** One installation of the app: the built app in a browser, with a storage of its own. */
export class App {
  /** The running app; another one after each start, so don't keep it. */
  page!: Page;
  readonly device: Device;
  readonly size: keyof typeof sizes;
  /** What the page has written to the browser's console. */
  readonly log: string[] = [];
  /** Errors that the app didn't catch. A journey fails if there are any. */
  readonly errors: string[] = [];
  /**
   * Playwright reports an element by its long search expression. These are the names that journeys use, for the messages.
   */
  readonly names = new Map<string, string>();
  private context?: BrowserContext;
  /** Requests that have no answer yet. */
  private readonly pending = new Set<Request>();
  private isOffline = false;
  private hasLine = true;
  /**
   * Takes requests and answers none while the line is silent. If they were only held back, they would still be sent when the
   * page closes. It ends with the process.
   */
  private readonly silence = createServer((request) => this.hasLine && request.destroy())
    .listen(0)
    .unref();

  constructor(
    private readonly browser: Browser,
    /** Where the app is served, and the folder that it's served from. */
    private readonly url: string,
    private readonly build: string,
    private readonly options: AppOptions,
  ) {
    const { size = 'phone', device = {} } = options;
    this.size = size;
    this.device = new Device(() => this.page, { ...device });
  }

  /** Starts the app; the first time as newly installed. */
  async start(): Promise<void> {
    const isNew = !this.context;
    this.context ??= await this.install();
    this.page = await this.context.newPage();
    this.page.setDefaultTimeout(30_000);
    this.listen(this.page);
    await this.device.prepare(this.page);
    await this.page.addInitScript(layLine, this.hasLine);
    if (this.isOffline) await this.page.addInitScript(tellNetworkState, true);
    await this.page.goto(new URL(this.options.path ?? '/', this.url).href);
    if (isNew && this.options.as) await this.signIn(this.options.as);
  }

  private async install(): Promise<BrowserContext> {
    const { isNew, printers, storage, nowMs } = this.options;
    const settings = { ...(!isNew && knownDevice), ...(printers && printerSettings(printers)), ...storage };
    const stored = Object.entries(settings).map(([name, value]) => ({ name, value }));
    const context = await this.browser.newContext({
      viewport: sizes[this.size],
      hasTouch: true,
      // As on a phone: with fewer dots Chromium moves letters to whole ones, and texts wrap elsewhere.
      deviceScaleFactor: 2,
      locale: 'en-IN',
      timezoneId: 'Asia/Kolkata',
      storageState: { cookies: [], origins: [{ origin: new URL(this.url).origin, localStorage: stored }] },
    });
    if (process.env.RECORD) await context.tracing.start({ screenshots: true, snapshots: true });
    if (nowMs !== undefined) await context.clock.setSystemTime(nowMs);
    return context;
  }

  async signIn(person: Person): Promise<void> {
    const { signIn, password } = accountOf(person);
    await this.type('Email', signIn);
    await this.type('Password', password);
    await this.page.getByRole('button', { name: 'Sign In', exact: true }).click();
    await this.page.getByPlaceholder('Your password').waitFor({ state: 'detached' });
  }

  private listen(page: Page): void {
    this.pending.clear();
    page.on('request', (request) => this.pending.add(request));
    page.on('requestfinished', (request) => this.pending.delete(request));
    page.on('requestfailed', (request) => this.pending.delete(request));
    page.on('console', (message) => this.log.push(`${message.type()}: ${message.text()}`));
    page.on('requestfailed', (request) =>
      this.log.push(`no answer: ${request.method()} ${request.url()} (${request.failure()?.errorText})`),
    );
    page.on('response', (response) => {
      if (response.status() >= 400) this.log.push(`${response.status()}: ${response.url()}`);
    });
    page.on('pageerror', (error) => {
      this.log.push(`uncaught: ${error.stack}`);
      this.errors.push(error.message);
    });
  }

  /** Ends the app at once, as Android does when it needs the memory. What it has stored stays. */
  async kill(): Promise<void> {
    await this.page.close();
  }

  async restart(): Promise<void> {
    await this.kill();
    await this.start();
  }

  /** Removes the app with everything that it has stored. */
  async close(): Promise<void> {
    await this.context?.close();
  }

  /** Puts the app into the background, or back in front. */
  async background(on: boolean): Promise<void> {
    await this.page.evaluate(
      (state) => {
        Object.defineProperty(document, 'visibilityState', { configurable: true, value: state });
        document.dispatchEvent(new Event('visibilitychange'));
      },
      on ? 'hidden' : 'visible',
    );
  }

  /** Takes the network away from this device. The app's own files stay within reach, as on a phone. */
  async offline(on: boolean): Promise<void> {
    const fileOf = (url: URL) =>
      path.join(this.build, url.pathname === '/' ? 'index.html' : decodeURIComponent(url.pathname));
    const isAppFile = (url: URL) => statSync(fileOf(url), { throwIfNoEntry: false })?.isFile() ?? false;
    if (on) {
      await this.context!.route(isAppFile, (route) =>
        route.fulfill({ path: fileOf(new URL(route.request().url())) }),
      );
    }
    await this.context!.setOffline(on);
    if (!on) await this.context!.unrouteAll({ behavior: 'wait' });
    this.isOffline = on;
    await this.page.evaluate(tellNetworkState, on);
  }

  /**
   * Takes the internet away and leaves the Wi-Fi with its printers.
   * - "off": the device knows it. Requests fail at once, and the realtime connection ends.
   * - "broken": the same, but the device believes that it has internet.
   * - "silent": the device believes that it has internet. Requests get no answer, and the realtime connection stands but
   *   brings nothing, until the app gives it up after 45 seconds.
   */
  async internet(state: 'on' | 'off' | 'broken' | 'silent'): Promise<void> {
    const context = this.context!;
    this.hasLine = state === 'on';
    await context.unrouteAll();
    this.silence.closeAllConnections();
    if (state !== 'on') {
      await context.route(/\/(api|socket\.io)\//, (route) => {
        const url = new URL(route.request().url());
        if (state !== 'silent' || url.pathname.includes('socket.io')) return route.abort();
        url.port = String((this.silence.address() as AddressInfo).port);
        return route.continue({ url: url.href });
      });
    }
    await this.page.evaluate(changeLine, { isUp: this.hasLine, breaks: state !== 'silent' });
    this.isOffline = state === 'off';
    await this.page.evaluate(tellNetworkState, this.isOffline);
  }

  /** Something that a finger can reach, with exactly this text or label. */
  find(name: string): Locator {
    const labelled = `[aria-label=${JSON.stringify(name)}]`;
    const text = this.page.getByText(name, { exact: true }).and(this.page.locator(`:not(${labelled} *)`));
    const anything = this.page.locator(labelled).or(text).and(this.page.locator(reachable));
    return this.visible(anything, name);
  }

  async tap(name: string): Promise<void> {
    await this.find(name).click();
  }

  /** Taps like somebody who knows the way by heart: at each of these places, whatever lies there by then. */
  async tapBlindly(places: readonly Place[], everyMs: number): Promise<void> {
    const session = await this.context!.newCDPSession(this.page);
    const begin = Date.now();
    const sent: Promise<unknown>[] = [];
    const send = async (type: 'touchStart' | 'touchEnd', atMs: number, touchPoints: Place[]) => {
      await new Promise((resolve) => setTimeout(resolve, begin + atMs - Date.now()));
      // On a busy machine the tap arrives late, but with the time at which it was meant.
      const timestamp = (begin + atMs) / 1000;
      // Not awaited: the answer only comes when the app has handled the tap, and the next tap doesn't wait for that.
      sent.push(session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp }));
    };
    for (const [index, place] of places.entries()) {
      await send('touchStart', index * everyMs, [place]);
      await send('touchEnd', index * everyMs + FINGER_DOWN_MS, []);
    }
    await Promise.all(sent);
    await session.detach();
  }

  /** Taps twice on the same spot, where something else may lie the second time. */
  async tapTwice(target: Locator, everyMs: number): Promise<void> {
    const place = await this.placeOf(target);
    await this.tapBlindly([place, place], everyMs);
  }

  /** Its middle, as soon as it can be tapped. */
  async placeOf(target: Locator): Promise<Place> {
    await target.click({ trial: true });
    const { x, y, width, height } = (await target.boundingBox())!;
    return { x: x + width / 2, y: y + height / 2 };
  }

  /** Fills the field with this label or placeholder. */
  async type(field: string, text: string): Promise<void> {
    const labelled = this.page.getByLabel(field, { exact: true });
    const either = labelled.or(this.page.getByPlaceholder(field, { exact: true }));
    await this.visible(either.and(this.page.locator('input, textarea')), field).fill(text);
  }

  /** Waits until this text, or a text that contains it, is on the screen. */
  async see(text: string | RegExp): Promise<void> {
    await this.visible(this.page.getByText(text).or(this.page.getByLabel(text)), text)
      .first()
      .waitFor();
  }

  /** Waits until no text on the screen contains this one. */
  async seeNo(text: string | RegExp): Promise<void> {
    await this.visible(this.page.getByText(text), text).first().waitFor({ state: 'hidden' });
  }

  /** Waits until the app has loaded what it shows. This has a limit, since some apps never stop asking. */
  async settle(): Promise<void> {
    const begin = Date.now();
    let quietSince = begin;
    while (Date.now() - quietSince < 500 && Date.now() - begin < 10_000) {
      // The next picture is only drawn when the page has finished its work.
      await this.page.evaluate(() => new Promise(requestAnimationFrame));
      if (this.pending.size > 0) quietSince = Date.now();
    }
  }

  /** Buttons that accept, reject or end something take no tap until they have stood for half a second as they are. */
  async rest(): Promise<void> {
    await this.page.waitForTimeout(700);
  }

  async takePicture(file: string): Promise<void> {
    await this.page.screenshot({ path: file, scale: 'css' });
  }

  /** Everything that the app did since it was installed, for Playwright's viewer. */
  async saveRecording(file: string): Promise<void> {
    if (process.env.RECORD) await this.context?.tracing.stop({ path: file });
  }

  /** Everything to read on the screen. */
  text(): Promise<string> {
    return this.page.locator('body').innerText();
  }

  private visible(places: Locator, name: string | RegExp): Locator {
    const place = places.filter({ visible: true });
    this.names.set(String(place), `"${name}"`);
    return place;
  }
}
