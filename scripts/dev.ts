import { spawn, spawnSync } from 'node:child_process';
import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { isPortInUse, startSandbox } from '@sandbox/index';
import { devPort } from './ports';
import { root } from './run';
import { withSamplePrinters } from './samplePrinters';

/** Files that are served as they are, with the sample printers laid ready. */
const publicFolder = '.cache/public';

function preparePublicFolder(): void {
  const folder = path.join(root, publicFolder);
  cpSync(path.join(root, 'public'), folder, { recursive: true });
  const page = path.join(folder, 'index.html');
  writeFileSync(page, withSamplePrinters(readFileSync(page, 'utf8')));
}

/** Without a desktop there is nothing to open a browser with, and Expo would end over it. */
function hasDesktop(): boolean {
  return process.platform !== 'linux' || !spawnSync('xdg-open', ['--version']).error;
}

async function startServer() {
  try {
    return await startSandbox({ port: devPort });
  } catch (error) {
    if (!isPortInUse(error)) throw error;
    return startSandbox();
  }
}

async function main() {
  preparePublicFolder();
  const { url } = await startServer();
  console.log(`Printed receipts appear on ${url}/__sandbox/receipts.\n`);
  const expo = spawn(
    process.execPath,
    [path.join(root, 'node_modules/expo/bin/cli'), 'start', '--web', '--localhost', ...process.argv.slice(2)],
    {
      cwd: root,
      stdio: 'inherit',
      // Expo doesn't accept "--offline" together with "--localhost".
      env: {
        ...(!hasDesktop() && { BROWSER: 'none' }),
        ...process.env,
        APP_API_URL: url,
        EXPO_OFFLINE: '1',
        EXPO_PUBLIC_FOLDER: publicFolder,
      },
    },
  );
  expo.on('close', (code) => process.exit(code ?? 0));
}

main().catch((error) => {
  console.error(`\n${error.message}\n`);
  process.exit(1);
});
