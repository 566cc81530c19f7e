import { playJourneys } from './harness/journey';

async function main() {
  const played = await playJourneys(process.argv.slice(2).join(' '), ({ title, ms, failure }) => {
    console.log(`${failure ? '✗' : '✓'} ${title}  ${(ms / 1000).toFixed(1)} s`);
    if (failure) console.log(`\n${failure}\n`);
  });
  const failed = played.filter(({ failure }) => failure).length;
  console.log(`\n${played.length - failed} passed, ${failed} failed`);
  process.exitCode = failed > 0 ? 1 : 0;
}

main().catch((error) => {
  console.error(`\n${error.message}\n`);
  process.exitCode = 1;
});
