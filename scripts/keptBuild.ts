import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs';
import path from 'node:path';
import { root, run } from './run';

const keepMs = 6 * 60 * 60_000;
const unfinished = 'unfinished-';

/** Everything that the app is made of. */
const sources = [
  'index.ts',
  'app.config.ts',
  'buildSettings.ts',
  'plugins',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
  'tsconfig.json',
  'public',
  'src',
  'assets',
];
const isForTestsOnly = (file: string) => /\.test\.tsx?$|\/fakes\//.test(file);

type Platform = 'web' | 'android';

const buildsOf = (platform: Platform) => path.join(root, '.cache', platform);

function filesBelow(entry: string): string[] {
  const full = path.join(root, entry);
  if (!existsSync(full)) return [];
  if (!statSync(full).isDirectory()) return [entry];
  return readdirSync(full)
    .sort()
    .flatMap((name) => filesBelow(`${entry}/${name}`));
}

function fingerprint(env: NodeJS.ProcessEnv): string {
  const hash = createHash('sha1');
  for (const file of sources.flatMap(filesBelow)) {
    if (!isForTestsOnly(file)) hash.update(`\0${file}\0`).update(readFileSync(path.join(root, file)));
  }
  for (const [name, value] of Object.entries(env).sort()) {
    if (/^(APP|EXPO_PUBLIC)_/.test(name)) hash.update(`\0${name}=${value}`);
  }
  return hash.digest('hex').slice(0, 16);
}

/** Builds that weren't used for long are deleted: call this now and then while serving one. */
export function markUsed(folder: string): void {
  utimesSync(folder, new Date(), new Date());
}

function removeOldBuilds(builds: string): void {
  for (const name of readdirSync(builds)) {
    const folder = path.join(builds, name);
    const age = Date.now() - (statSync(folder, { throwIfNoEntry: false })?.mtimeMs ?? 0);
    if (age > keepMs) rmSync(folder, { recursive: true, force: true });
  }
}

/** Returns the folder of the app built from the present sources; builds only when they have changed. */
export async function keptBuild(
  platform: Platform,
  { args = [], onBuild = () => {} }: { args?: string[]; onBuild?: () => void } = {},
): Promise<string> {
  const builds = buildsOf(platform);
  // After a build for a phone, its server's address may still be exported in this shell: builds for tests must not talk to
  // it.
  const env = { ...process.env, APP_API_URL: '' };
  const before = fingerprint(env);
  const folder = path.join(builds, before);
  if (!existsSync(folder)) {
    onBuild();
    const fresh = path.join(builds, unfinished + process.pid);
    rmSync(fresh, { recursive: true, force: true });
    const exported = ['export', '-p', platform, '--output-dir', fresh, ...args];
    // A unit test that needs a build would pass on its own environment.
    const production = { NODE_ENV: 'production', BABEL_ENV: 'production' } as const;
    const { ok, output } = await run('expo/bin/cli', exported, { env: { ...env, ...production } });
    if (!ok) throw new Error(`The app can't be built for ${platform}:\n\n${output.trim()}`);
    removeOldBuilds(builds);
    // The sources were changed during the build, so nobody can say which version is in it: only this call uses it.
    if (fingerprint(env) !== before) {
      const mixed = `${folder}-${process.pid}`;
      renameSync(fresh, mixed);
      return mixed;
    }
    try {
      renameSync(fresh, folder);
    } catch (error) {
      // Another process has finished the same build first.
      if (!existsSync(folder)) throw error;
      rmSync(fresh, { recursive: true });
    }
  }
  markUsed(folder);
  return folder;
}

/** The newest build, whatever has changed since; null when there is none. */
export function lastBuild(platform: Platform): string | null {
  const builds = buildsOf(platform);
  const folders = existsSync(builds)
    ? readdirSync(builds).filter((name) => !name.startsWith(unfinished))
    : [];
  const builtAt = (name: string) =>
    statSync(path.join(builds, name, 'metadata.json'), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const newest = folders.sort((a, b) => builtAt(b) - builtAt(a))[0];
  return newest ? path.join(builds, newest) : null;
}
