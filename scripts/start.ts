/*
 * Serves the built browser app and the sandbox from one port, then prints where to find them and
 * whom to sign in as. The port is read first, then the app is built or taken from an earlier
 * build, and only then does the server start. Whatever fails on the way ends in the handler at the
 * bottom, with exit code 1.
 */
import { readFileSync } from 'node:fs';
import { networkInterfaces } from 'node:os';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { isPortInUse, samplePeople, startSandbox } from '@sandbox/index';
import { findFreePort, readPort } from './ports';
import { withSamplePrinters } from './samplePrinters';
import { markUsed, webBuild } from './webBuild';

/** Where browsers find a server that listens here; "0.0.0.0" stands for every network of this machine. */
function addressesOf(host: string): string[] {
  if (host !== '0.0.0.0') return [host];
  const own = Object.values(networkInterfaces()).flatMap((addresses = []) => addresses);
  return own.filter(({ family }) => family === 'IPv4').map(({ address }) => address);
}

async function main() {
  const { values } = parseArgs({
    options: { port: { type: 'string', default: '8090' }, host: { type: 'string', default: '127.0.0.1' } },
  });
  // Read before the build, so that a mistyped port is reported at once.
  const wanted = readPort(values.port);
  const staticDir = await webBuild(() => console.log('Building the browser app …'));
  // Only the text in memory gets the sample printers; the kept build stays as it was.
  const firstPage = withSamplePrinters(readFileSync(path.join(staticDir, 'index.html'), 'utf8'));
  const { port } = await startSandbox({ port: wanted, host: values.host, staticDir, firstPage });
  // Once an hour is well within the six hours after which another build would delete this folder.
  setInterval(() => markUsed(staticDir), 60 * 60_000);

  // The README has the passwords of these people. The others only fill the list of the crew.
  const people = samplePeople
    .slice(0, 10)
    .filter(({ isActive }) => isActive !== false)
    .map(({ name, role, staffRole, signIn }) => [name, (staffRole ?? role).toLowerCase(), signIn]);
  const line = (cells: string[]) => `  ${cells.map((cell) => cell.padEnd(18)).join('')}`;
  const urls = addressesOf(values.host).map((address) => `http://${address}:${port}`);
  console.log(`
TAVOLEX POS runs with a sample restaurant:

${urls.map((url) => `  ${url}`).join('\n')}

Sign in as one of these; their passwords are in README.md.

${people.map(line).join('\n')}

Printed receipts appear on ${urls[0]}/__sandbox/receipts. Ctrl+C ends it.
`);
}

main().catch(async (error) => {
  // The search for a free port begins at 8092, one above devPort.
  const message = isPortInUse(error)
    ? `Port ${error.port} is in use. Choose another one: npm start -- --port ${await findFreePort()}`
    : error.message;
  console.error(`\n${message}\n`);
  process.exit(1);
});
