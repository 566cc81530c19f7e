import { execFile } from 'node:child_process';
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';
import { keptBuild } from './keptBuild';
import { root } from './run';

const compilers: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'osx-bin/hermesc',
  linux: 'linux64-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/** Returns the file with the Android app's script, built from the present sources. */
export async function androidScript(): Promise<string> {
  // As text: a real build turns it into bytecode for the phone's engine.
  const build = await keptBuild('android', { args: ['--no-bytecode', '--no-minify'] });
  const folder = path.join(build, '_expo/static/js/android');
  return path.join(folder, readdirSync(folder).find((name) => name.endsWith('.js'))!);
}

/** Rejects with the compiler's words when the phone's engine can't read the script. */
export async function compileForPhone(script: string): Promise<void> {
  const compiler = path.join(root, 'node_modules/hermes-compiler/hermesc', compilers[process.platform]!);
  // Nobody runs the result, so it needn't be fast.
  await promisify(execFile)(compiler, ['-w', '-O0', '-emit-binary', '-out', `${script}.hbc`, script]);
}
