/*
 * Checks the sources without running them: the TypeScript compiler under three configurations, and
 * Biome. Run directly, the list is one group of its own; scripts/test.ts puts the same list into
 * its first group.
 */
import { run } from './run';
import { carryOutAll, runStep, type Step, success } from './steps';

const types = (title: string, config: string): Step => ({
  title: `Types: ${title}`,
  work: () => runStep('typescript/bin/tsc', ['-p', config, '--pretty', 'false']),
});

const lint: Step = {
  title: 'Lint',
  async work() {
    const args = ['check', '--error-on-warnings', '--reporter=concise', '--max-diagnostics=none'];
    const { ok, output } = await run('@biomejs/biome/bin/biome', args);
    // Keeps what comes before the heading of Biome's summary; without that heading, the whole
    // output stays.
    const [findings] = output.split('\ncheck ━');
    return ok
      ? success
      : { passed: 0, failures: [`${findings}\n"npm run format" mends the format and the order of imports.`] };
  },
};

export const checks = [
  types('Android and unit tests', 'tsconfig.json'),
  types('browser', 'tsconfig.web.json'),
  types('sandbox, journeys and scripts', 'tsconfig.node.json'),
  lint,
];

if (require.main === module) void carryOutAll([checks]);
