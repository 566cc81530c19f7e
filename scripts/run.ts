import { spawn } from 'node:child_process';
import path from 'node:path';

export const root = path.join(__dirname, '..');

export interface Finished {
  ok: boolean;
  output: string;
}

/** Runs a script of an installed package to its end, and keeps its output in case it fails. */
export function run(
  script: string,
  args: string[],
  { cwd = root, limitMs = 10 * 60_000, env = {} as NodeJS.ProcessEnv } = {},
) {
  return new Promise<Finished>((resolve) => {
    const child = spawn(process.execPath, [path.join(root, 'node_modules', script), ...args], {
      cwd,
      // Otherwise Expo would ask the network for news and wait for keys to be pressed.
      env: { ...process.env, EXPO_OFFLINE: '1', CI: '1', ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
      timeout: limitMs,
    });
    let output = '';
    const keep = (chunk: string) => {
      output += chunk;
    };
    child.stdout.setEncoding('utf8').on('data', keep);
    child.stderr.setEncoding('utf8').on('data', keep);
    child.on('close', (code, signal) => {
      if (signal) output += `\nEnded by ${signal}; it may run for ${limitMs / 60_000} minutes at most.\n`;
      resolve({ ok: code === 0, output });
    });
  });
}

/** Does the work for every item, in their order, never for more than `limit` at a time. */
export async function inParallel<T, R>(
  items: T[],
  limit: number,
  work: (item: T) => Promise<R>,
): Promise<R[]> {
  const results: R[] = [];
  const waiting = items.entries();
  const workOff = async () => {
    for (const [index, item] of waiting) results[index] = await work(item);
  };
  await Promise.all(Array.from({ length: limit }, workOff));
  return results;
}
