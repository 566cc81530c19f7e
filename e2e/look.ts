import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { root, run } from '../scripts/run';
import { webBuild } from '../scripts/webBuild';
import { App, sizes } from './harness/app';
import { launchBrowser } from './harness/browser';
import type { Person } from './harness/people';
import { startSandbox } from './harness/sandbox';

const usage = `Takes a picture of the app, or of one component, and prints what is to read on it.

  npm run look -- [address] [texts to tap, one after another]
  npm run look -- some/file.tsx        draws the component that the file exports as "Look"

  --as owner|admin|cashier|waiter|cook|…   signs in first
  --size phone|tablet                      default phone
  --height 3000                            shows more of a long page
  --language en|hi                         default en`;

const page = `<!DOCTYPE html><html lang="en"><head><meta name="viewport" content="width=device-width">
<style>html,body{height:100%;margin:0;overflow:hidden}#root{display:flex;height:100%}</style></head>
<body><div id="root"></div><script src="/look.js"></script></body></html>`;

/** What every component may expect around it. */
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

/** Builds a page that holds nothing but the component. */
async function componentBuild(file: string): Promise<string> {
  const folder = path.join(root, `.cache/look-${process.pid}`);
  mkdirSync(folder, { recursive: true });
  const entryFile = path.join(folder, 'entry.tsx');
  writeFileSync(path.join(folder, 'index.html'), page);
  writeFileSync(entryFile, entry(path.relative(folder, path.resolve(file)).replaceAll('\\', '/')));
  const options = {
    '--entry-file': entryFile,
    '--bundle-output': path.join(folder, 'look.js'),
    '--assets-dest': folder,
  };
  const args = ['export:embed', '--platform', 'web', '--dev', 'false', '--minify', 'false'];
  const { ok, output } = await run('expo/bin/cli', [...args, ...Object.entries(options).flat()]);
  if (!ok) throw new Error(output);
  return folder;
}

async function main() {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      as: { type: 'string' },
      size: { type: 'string', default: 'phone' },
      height: { type: 'string' },
      language: { type: 'string', default: 'en' },
      help: { type: 'boolean' },
    },
  });
  const size = values.size as keyof typeof sizes;
  if (values.help || !sizes[size]) return console.log(usage);
  const [first = '/'] = positionals;
  const component = first.endsWith('.tsx') ? first : null;
  const address = first.startsWith('/') && !component ? first : '/';
  const taps = positionals.filter((text) => text !== component && text !== address);
  const build = component ? await componentBuild(component) : await webBuild();
  const [browser, sandbox] = await Promise.all([launchBrowser(), startSandbox(build)]);
  const app = new App(browser, sandbox.url, build, {
    size,
    as: values.as as Person,
    path: address,
    storage: { tavolex_app_language: values.language },
  });

  const name = [
    component ? path.parse(component).name : positionals.join(' ') || 'start',
    values.as ?? 'nobody',
    size,
    values.language,
  ];
  const picture = `e2e/artifacts/look/${name.join('-').replace(/[^\p{L}\p{N}]+/gu, '-')}.png`;
  try {
    await app.start();
    if (values.height)
      await app.page.setViewportSize({ width: sizes[size].width, height: Number(values.height) });
    for (const text of taps) await app.tap(text);
    await app.page.waitForLoadState('networkidle');
    await app.page.waitForTimeout(500); // for what still moves
  } finally {
    await app.takePicture(path.join(root, picture));
    console.log([await app.text(), ...app.log, picture].join('\n\n').trim());
    await browser.close();
    sandbox.close();
    if (component) rmSync(build, { recursive: true });
  }
}

main().catch((error) => {
  console.error(`\n${error.message}\n`);
  process.exitCode = 1;
});
