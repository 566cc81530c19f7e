import { parseArgs } from 'node:util';
import { samplePeople, startSandbox } from '@sandbox/index';
import { markUsed, webBuild } from './webBuild';

async function main() {
  const { values } = parseArgs({
    options: { port: { type: 'string', default: '8090' }, host: { type: 'string', default: '127.0.0.1' } },
  });
  const staticDir = await webBuild(() => console.log('Building the browser app …'));
  const { url } = await startSandbox({ port: Number(values.port), host: values.host, staticDir });
  setInterval(() => markUsed(staticDir), 60 * 60_000);

  // The README has their passwords. Whoever comes after them only fills the list of the crew.
  const people = samplePeople
    .slice(0, 10)
    .filter(({ isActive }) => isActive !== false)
    .map(({ name, role, staffRole, signIn }) => [name, (staffRole ?? role).toLowerCase(), signIn]);
  const line = (cells: string[]) => `  ${cells.map((cell) => cell.padEnd(18)).join('')}`;
  console.log(`
TAVOLEX POS runs with a sample restaurant:

  ${url}

Sign in as one of these; their passwords are in README.md.

${people.map(line).join('\n')}

Printed receipts appear on ${url}/__sandbox/receipts. Ctrl+C ends it.
`);
}

main().catch((error) => {
  const inUse = error.code === 'EADDRINUSE';
  console.error(
    inUse
      ? `\nPort ${error.port} is in use. Choose another one: npm start -- --port ${error.port + 1}\n`
      : `\n${error.message}\n`,
  );
  process.exit(1);
});
