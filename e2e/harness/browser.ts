import { execFile } from 'node:child_process';
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';
import { type Browser, chromium } from 'playwright-core';
import { root } from '../../scripts/run';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const missing =
  'No browser found for the journeys. Install Chromium or Google Chrome, or set CHROMIUM_PATH to its program file.';

interface Program {
  file: string;
  env?: Record<string, string>;
}

function isProgram(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The package holds a browser for Linux on x64. It is unpacked once, by whoever needs it first. */
async function unpackedBrowser(): Promise<Program> {
  const { version } = JSON.parse(
    readFileSync(path.join(root, 'node_modules/@sparticuz/chromium/package.json'), 'utf8'),
  );
  const folder = path.join(root, `.cache/chromium-${version}`);
  if (!existsSync(folder)) {
    mkdirSync(path.dirname(folder), { recursive: true });
    const fresh = mkdtempSync(`${folder}-`);
    // The package unpacks into the temporary folder, and adds the libraries only where these variables name the platform
    // that it was made for.
    await promisify(execFile)(
      process.execPath,
      ['-e', 'import("@sparticuz/chromium").then((packed) => packed.default.executablePath())'],
      { cwd: root, env: { ...process.env, TMPDIR: fresh, AWS_EXECUTION_ENV: 'AWS_Lambda_nodejs20.x' } },
    );
    try {
      renameSync(fresh, folder);
    } catch (error) {
      if (!existsSync(folder)) throw error;
      rmSync(fresh, { recursive: true });
    }
  }
  return { file: path.join(folder, 'chromium'), env: { LD_LIBRARY_PATH: path.join(folder, 'al2023/lib') } };
}

/** Null on Windows and Mac, where Playwright knows the places of installed browsers. */
async function findBrowser(): Promise<Program | null> {
  const chosen = process.env.CHROMIUM_PATH;
  if (chosen) {
    if (!isProgram(chosen)) throw new Error(`CHROMIUM_PATH names "${chosen}", which is no program.`);
    return { file: chosen };
  }
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  const found = folders.flatMap((folder) => names.map((name) => path.join(folder, name))).find(isProgram);
  if (found) return { file: found };
  if (process.platform !== 'linux') return null;
  if (process.arch !== 'x64') throw new Error(missing);
  return unpackedBrowser();
}

/** The fonts of the app's packages and no others, so that every script shows and pages look alike on each machine. */
function fontSettings(): string {
  const cache = path.join(root, '.cache/fonts');
  const file = path.join(cache, 'fonts.conf');
  const alias = (family: string, font: string) =>
    `<alias><family>${family}</family><prefer><family>${font}</family></prefer></alias>`;
  mkdirSync(cache, { recursive: true });
  writeFileSync(
    file,
    `<?xml version="1.0"?><fontconfig>
<dir>${path.join(root, 'node_modules/@expo-google-fonts')}</dir><cachedir>${cache}</cachedir>
${alias('sans-serif', 'Plus Jakarta Sans')}${alias('system-ui', 'Plus Jakarta Sans')}${alias('monospace', 'Roboto Mono')}
</fontconfig>`,
  );
  return file;
}

export async function launchBrowser(): Promise<Browser> {
  const program = await findBrowser();
  const launch = (place: { executablePath: string } | { channel: 'chrome' | 'msedge' }) =>
    chromium.launch({
      ...place,
      // As root, for example in a container, Chromium starts only without its own sandbox.
      chromiumSandbox: false,
      env: { ...process.env, ...program?.env, FONTCONFIG_FILE: fontSettings() },
    });
  if (!program) {
    return launch({ channel: 'chrome' })
      .catch(() => launch({ channel: 'msedge' }))
      .catch((cause) => {
        throw new Error(missing, { cause });
      });
  }
  try {
    return await launch({ executablePath: program.file });
  } catch (cause) {
    throw new Error(`The browser "${program.file}" doesn't start. Set CHROMIUM_PATH to another one.`, {
      cause,
    });
  }
}
