/*
 * Runs everything that tests the project, in three groups: bundles, static checks and the Android
 * project, then the unit tests, then the journeys. A group begins when the one before has ended,
 * even if steps in it failed. Each step hands an Outcome to carryOutAll, which prints the
 * failures, counts them and sets the exit code.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import path from 'node:path';
import { playJourneys } from '../e2e/harness/journey';
import { androidScript, compileForPhone } from './androidBuild';
import { checkAndroidProject } from './androidProject';
import { checks } from './check';
import { root, run } from './run';
import { carryOutAll, type Outcome, type Step, success } from './steps';
import { webBuild } from './webBuild';

async function inTemporaryFolder(work: (folder: string) => Promise<Outcome>): Promise<Outcome> {
  const folder = mkdtempSync(path.join(tmpdir(), 'tavolex-'));
  // The folder goes whether the work succeeds or rejects, and the result or the error is passed
  // on.
  return work(folder).finally(() => rmSync(folder, { recursive: true, force: true }));
}

const browserBundle: Step = {
  title: 'Browser bundle',
  work: () => webBuild().then(() => success),
};

const androidBundle: Step = {
  title: 'Android bundle',
  // A rejection of either part becomes the step's failure in carryOut.
  work: () =>
    androidScript()
      .then(compileForPhone)
      .then(() => success),
};

const androidProject: Step = {
  title: 'Android project',
  work: () => inTemporaryFolder(checkAndroidProject),
};

interface JestReport {
  numPassedTests: number;
  testResults: {
    message: string;
    assertionResults: { status: string; fullName: string; failureMessages: string[] }[];
  }[];
}

const unitTests: Step = {
  title: 'Unit tests',
  work: () =>
    inTemporaryFolder(async (folder) => {
      const file = path.join(folder, 'report.json');
      // Leaves one processor free where there are several: 8 give 7 workers, 1 still gives 1.
      const workers = Math.max(1, availableParallelism() - 1);
      const args = ['--json', `--outputFile=${file}`, '--silent', `--maxWorkers=${workers}`];
      // The first time on a small computer they take a quarter of an hour.
      const { ok, output } = await run('jest/bin/jest.js', args, { limitMs: 30 * 60_000 });
      // Without a report, Jest's own output is all there is to show.
      if (!existsSync(file)) return { passed: 0, failures: [output] };
      const report: JestReport = JSON.parse(readFileSync(file, 'utf8'));
      const failures = report.testResults.flatMap(({ message, assertionResults }) => {
        const failed = assertionResults.filter(({ status }) => status === 'failed');
        if (failed.length > 0)
          return failed.map((test) => [test.fullName, ...test.failureMessages].join('\n'));
        // A file that can't be loaded has a message but no tests.
        return message ? [message] : [];
      });
      // Jest can end badly though no test failed; without this line the step would then count as
      // passed.
      if (!ok && failures.length === 0) failures.push(output);
      return { passed: report.numPassedTests, failures };
    }),
};

const journeys: Step = {
  title: 'Journeys in the browser',
  async work() {
    const played = await playJourneys();
    const failures = played.flatMap(({ title, failure }) => (failure ? [`${title}\n${failure}`] : []));
    const remarks = played.flatMap(({ title, failedAmongOthers: first }) =>
      first ? [`${title}\nPassed only when it was played alone. At first:\n${first}`] : [],
    );
    // A journey gives at most one failure, so the rest passed: 12 played with 2 failures make 10.
    return { passed: played.length - failures.length, failures, remarks };
  },
};

// The test runner takes these signs in a path for a pattern, and finds no tests.
if (/[()[\]{}!]/.test(root)) {
  console.error('\nMove the project to a folder without brackets or !\n');
  process.exit(1);
}

// After a release build, its settings may still be exported in this shell: file of the push service, channel, version.
for (const name of Object.keys(process.env)) if (name.startsWith('APP_')) delete process.env[name];

// Must come after the deletion above, because the programs started by these steps inherit
// process.env.
void carryOutAll([[androidBundle, browserBundle, ...checks, androidProject], [unitTests], [journeys]]);
