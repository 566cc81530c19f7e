import { availableParallelism } from 'node:os';
import { stripVTControlCharacters } from 'node:util';
import { inParallel, root, run } from './run';

export interface Outcome {
  passed: number;
  /** One text for each failure: what went wrong, and what to do or where to look. */
  failures: string[];
  /** What somebody should look at, though it failed nothing. */
  remarks?: string[];
}

export interface Step {
  title: string;
  work(): Promise<Outcome>;
}

export const success: Outcome = { passed: 1, failures: [] };

/** Passes when the script ends well, and else shows what it said. */
export async function runStep(script: string, args: string[], cwd = root): Promise<Outcome> {
  const { ok, output } = await run(script, args, { cwd });
  return ok ? success : { passed: 0, failures: [output] };
}

/** Without the calls inside libraries and without the place of this folder. */
const shorten = (text: string) =>
  stripVTControlCharacters(text)
    .split('\n')
    .filter((line) => !/^\s+at .*(node_modules|node:)/.test(line))
    .join('\n')
    .replaceAll(`${root}/`, '')
    .trim();

async function carryOut({ title, work }: Step): Promise<Outcome> {
  const begin = performance.now();
  const {
    passed,
    failures,
    remarks = [],
  }: Outcome = await work().catch((error: Error) => ({
    passed: 0,
    failures: [error.message],
  }));
  const seconds = ((performance.now() - begin) / 1000).toFixed(1);
  const all = passed + failures.length;
  const count = all === 1 ? '' : failures.length ? `${failures.length} of ${all} failed, ` : `${all}, `;
  console.log(`${failures.length ? '✗' : '✓'} ${title} (${count}${seconds} s)`);
  return {
    passed,
    failures: failures.map((failure) => `✗ ${title}\n${shorten(failure)}`),
    remarks: remarks.map((remark) => `! ${title}\n${shorten(remark)}`),
  };
}

/** Carries out one group after the other, the steps of a group side by side. Ends with the count of everything. */
export async function carryOutAll(groups: Step[][]): Promise<void> {
  const outcomes: Outcome[] = [];
  for (const group of groups) outcomes.push(...(await inParallel(group, availableParallelism(), carryOut)));
  const failures = outcomes.flatMap((outcome) => outcome.failures);
  const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
  const remarks = outcomes.flatMap((outcome) => outcome.remarks ?? []);
  for (const text of [...remarks, ...failures]) console.log(`\n${text}`);
  console.log(`\n${passed} passed, ${failures.length} failed`);
  process.exitCode = failures.length > 0 ? 1 : 0;
}
