import { spawnSync } from 'node:child_process';
import path from 'node:path';
import { root } from './run';
import { isRelease, releaseFaults, sampleSettings } from './settings';

/** Writes the Android project, or brings it up to date. */
export const preparation = [
  'prebuild',
  ...['--platform', 'android', '--no-install', '--template', './node_modules/expo/template.tgz'],
];

function expo(args: string[]): void {
  const cli = path.join(root, 'node_modules/expo/bin/cli');
  const { status } = spawnSync(process.execPath, [cli, ...args], { cwd: root, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

function main(args: string[]): void {
  // Settings that make a release useless are reported before the build, not found on the phone.
  const faults = isRelease(args) ? releaseFaults(process.env) : [];
  if (faults.length > 0) {
    console.error(`\n${faults.join('\n')}\n`);
    process.exit(1);
  }
  if (!process.env.APP_API_URL)
    console.warn('\nAPP_API_URL is not set: the app that is built now will have no server.');
  const samples = sampleSettings(process.env);
  if (samples.length > 0)
    console.warn(`\nThese settings still have their sample value: ${samples.join(', ')}.\n`);
  expo(preparation);
  expo(['run:android', ...args]);
}

if (require.main === module) main(process.argv.slice(2));
