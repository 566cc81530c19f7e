import { spawn } from 'node:child_process';
import path from 'node:path';
import { startSandbox } from '@sandbox/index';
import { root } from './run';

/** The same at each start: the bundler begins anew when the app's settings change. */
const sandboxPort = 8091;

async function main() {
  const { url } = await startSandbox({ port: sandboxPort });
  const expo = spawn(
    process.execPath,
    [path.join(root, 'node_modules/expo/bin/cli'), 'start', '--web', '--offline', ...process.argv.slice(2)],
    { cwd: root, stdio: 'inherit', env: { ...process.env, APP_API_URL: url } },
  );
  expo.on('close', (code) => process.exit(code ?? 0));
}

main().catch((error) => {
  console.error(
    `\n${error.code === 'EADDRINUSE' ? `Port ${error.port} is in use; the sandbox needs it.` : error.message}\n`,
  );
  process.exit(1);
});
