const { default: Sequencer } = require('@jest/test-sequencer');

/**
 * These take longest, so all others fit in beside them. Jest guesses by the size of a file, and on a fresh clone knows no
 * better.
 */
const FIRST = ['dineInEvenings', 'brokenInput', 'isolation', 'randomRun'];

const placeOf = ({ path }) => {
  const place = FIRST.findIndex((name) => path.endsWith(`${name}.test.ts`));
  return place < 0 ? FIRST.length : place;
};

module.exports = class LongestFirst extends Sequencer {
  async sort(tests) {
    return [...(await super.sort(tests))].sort((one, other) => placeOf(one) - placeOf(other));
  }
};
