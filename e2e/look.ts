import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import fastifyStatic from '@fastify/static';
import { localDate, localMoment } from '@sandbox/core/time';
import Fastify from 'fastify';
import { root, run } from '../scripts/run';
import { lastWebBuild, webBuild } from '../scripts/webBuild';
import { App, sizes } from './harness/app';
import { launchBrowser } from './harness/browser';
import type { Person } from './harness/people';
import { type Sandbox, startSandbox } from './harness/sandbox';

const usage = `Takes a picture of the app, or of one component, and prints what is to read on it.

  npm run look -- [address] [texts to tap, one after another]
  npm run look -- some/file.tsx        draws the component that the file exports as "Look"

  --as owner|admin|cashier|waiter|cook|…   signs in first
  --size phone|tablet                      default phone
  --height 3000                            shows more of a long page
  --language en|hi                         default en
  --at 21:30                               the time of day, for device and server; default now
  --again                                  with the last build, however the sources have changed since
  --new                                    on a new device, which invites to set up a printer
  --out some/picture.png                   default e2e/artifacts/look/…

These can be given again and again. They are done after signing in, in their order, between the texts to tap:

  --control 'POST guest/order {"via": "table", "tableNumber": "3", …}'
                       a control of the sandbox: guests order, stock runs out, time passes. "$_id" in a later one stands
                       for the id in its answer. The answer of a GET is printed.
  --type 'Search=dosa'                     fills the field with this label or placeholder
  --network off|on                         takes the network away from the device, or gives it back
  --restart                                starts the app anew, so that it reads what nobody told it`;

const page = `<!DOCTYPE html><html lang="en"><head><meta name="viewport" content="width=device-width">
<style>html,body{height:100%;margin:0;overflow:hidden}#root{display:flex;height:100%}</style></head>
<body><div id="root"></div><script src="/look.js"></script></body></html>`;

/** The page around the component, with all that a component of the app may expect there. */
const entry = (file: string) => `
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { registerRootComponent } from 'expo';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { LanguageProvider } from '@/i18n';
import { DialogHost } from '@/platform/dialogs';
import { useAppFonts } from '@/platform/fonts';
import { ThemeProvider } from '@/theme';
import { Look } from ${JSON.stringify(file)};

const queryClient = new QueryClient();

registerRootComponent(() => useAppFonts() && (
  <SafeAreaProvider><QueryClientProvider client={queryClient}><LanguageProvider><ThemeProvider>
    <Look /><DialogHost />
  </ThemeProvider></LanguageProvider></QueryClientProvider></SafeAreaProvider>
));`;

/** Fills the folder with a page that holds nothing but the component. */
async function buildComponent(folder: string, file: string): Promise<void> {
  const entryFile = path.join(folder, 'entry.tsx');
  writeFileSync(path.join(folder, 'index.html'), page);
  writeFileSync(entryFile, entry(path.relative(folder, path.resolve(file)).replaceAll('\\', '/')));
  const options = {
    '--entry-file': entryFile,
    '--bundle-output': path.join(folder, 'look.js'),
    '--assets-dest': folder,
  };
  // One worker is enough: nearly everything comes from the bundler's cache, and starting more of them takes longer.
  const args = [
    'export:embed',
    '--platform',
    'web',
    '--dev',
    'false',
    '--minify',
    'false',
    '--max-workers',
    '1',
  ];
  const { ok, output } = await run('expo/bin/cli', [...args, ...Object.entries(options).flat()]);
  if (!ok) throw new Error(output);
}

interface Place {
  url: string;
  build: string;
  /** A component is drawn without a server behind it. */
  sandbox?: Sandbox;
  close(): void;
}

async function serveApp(again = false): Promise<Place> {
  const building = again ? lastWebBuild() : webBuild();
  const [build, sandbox] = await Promise.all([building, startSandbox(building)]);
  return { url: sandbox.url, build, sandbox, close: () => sandbox.close() };
}

async function serveComponent(file: string): Promise<Place> {
  mkdirSync(path.join(root, '.cache'), { recursive: true });
  const build = mkdtempSync(path.join(root, '.cache/look-'));
  const server = Fastify({ forceCloseConnections: true });
  const close = () => {
    void server.close();
    rmSync(build, { recursive: true });
  };
  try {
    await buildComponent(build, file);
    await server.register(fastifyStatic, { root: build });
    return { url: await server.listen({ port: 0, host: '127.0.0.1' }), build, close };
  } catch (error) {
    close();
    throw error;
  }
}

type Step = (app: App, place: Place) => Promise<void>;

/** "POST guest/order {…}" */
function controlStep(text: string, last: { _id?: string }): Step {
  const [, method, control, body] = /^\s*([A-Z]+)\s+\/?(\S+)\s*([\s\S]*)$/.exec(text) ?? [];
  if (!method || !control) throw new Error(`Not a control: ${text}`);
  const withId = (part: string) => part.replaceAll('$_id', last._id ?? '$_id');
  return async (_, { sandbox }) => {
    if (!sandbox) throw new Error('A component is drawn without the sandbox: it has no controls.');
    const sent = body ? JSON.parse(withId(body)) : undefined;
    const answer = await sandbox.control<{ _id?: string } | null>(method, withId(control), sent);
    if (method === 'GET') console.log(JSON.stringify(answer, null, 2));
    if (answer?._id) last._id = answer._id;
  };
}

function typeStep(text: string): Step {
  const [field = '', ...value] = text.split('=');
  return (app) => app.type(field, value.join('='));
}

/** The moment of today at which the restaurant's clocks show this. */
function readClock(time: string): number {
  if (!/^([01]\d|2[0-3]):[0-5]\d$/.test(time))
    throw new Error(`--at takes a time such as 21:30, not "${time}".`);
  return localMoment(localDate(Date.now()), time);
}

function readArguments() {
  const { values, positionals, tokens } = parseArgs({
    allowPositionals: true,
    tokens: true,
    options: {
      as: { type: 'string' },
      size: { type: 'string', default: 'phone' },
      height: { type: 'string' },
      language: { type: 'string', default: 'en' },
      at: { type: 'string' },
      out: { type: 'string' },
      control: { type: 'string', multiple: true },
      type: { type: 'string', multiple: true },
      network: { type: 'string', multiple: true },
      restart: { type: 'boolean', multiple: true },
      again: { type: 'boolean' },
      new: { type: 'boolean' },
      help: { type: 'boolean' },
    },
  });
  const [first = ''] = positionals;
  const component = first.endsWith('.tsx') ? first : null;
  const address = !component && first.startsWith('/') ? first : '/';
  const isPlace = component !== null || address === first;
  const last = {};
  const firstText = tokens.find(({ kind }) => kind === 'positional');
  const steps = tokens.flatMap((token): Step[] => {
    if (token.kind === 'option-terminator' || (isPlace && token === firstText)) return [];
    if (token.kind === 'positional') return [(app) => app.tap(token.value)];
    const { name, value = '' } = token;
    if (name === 'control') return [controlStep(value, last)];
    if (name === 'type') return [typeStep(value)];
    if (name === 'restart') return [(app) => app.restart()];
    if (name === 'network') return [(app) => app.offline(value === 'off')];
    return [];
  });
  return { ...values, size: values.size as keyof typeof sizes, positionals, component, address, steps };
}

async function main() {
  const options = readArguments();
  const { as, size, height, language, component, address, steps } = options;
  if (options.help || !sizes[size]) return console.log(usage);

  const nowMs = options.at === undefined ? undefined : readClock(options.at);
  const name = [component ? path.parse(component).name : options.positionals.join(' ') || 'start'];
  name.push(as ?? 'nobody', size, language);
  const file = `${name.join('-').replace(/[^\p{L}\p{N}]+/gu, '-')}.png`;
  const picture = options.out ?? path.relative('', path.join(root, 'e2e/artifacts/look', file));

  const [browser, place] = await Promise.all([
    launchBrowser(),
    component ? serveComponent(component) : serveApp(options.again),
  ]);
  const app = new App(browser, place.url, place.build, {
    size,
    as: as as Person,
    path: address,
    isNew: options.new,
    nowMs,
    storage: { tavolex_app_language: language },
  });
  try {
    if (nowMs !== undefined) await place.sandbox?.control('POST', 'reset', { now: nowMs });
    await app.start();
    const stretch = async () => {
      if (height) await app.page.setViewportSize({ width: sizes[size].width, height: Number(height) });
    };
    await stretch();
    for (const step of steps) await step(app, place);
    // If a step has started the app anew, the page has its usual height again.
    await stretch();
    await app.settle();
  } finally {
    await app.takePicture(path.resolve(picture));
    console.log([await app.text(), ...app.log, picture].join('\n\n').trim());
    await browser.close();
    place.close();
  }
}

main().catch((error) => {
  console.error(`\n${error.message}\n`);
  // The browser and the server may still run, and would keep this process alive.
  process.exit(1);
});
