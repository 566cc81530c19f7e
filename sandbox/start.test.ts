/*
 * Starts real sandboxes and talks to them over HTTP, to check how they take and release ports and
 * what being offline cuts.
 */
import { startSandbox } from './index';

/**
 * Port 0 lets the system pick a free one, so only the main port can clash.
 */
const printerPorts = { billing: 0, kitchen: 0, bar: 0 };

test('starts on free ports, says when a port is taken, and lets go of everything', async () => {
  const first = await startSandbox();
  const second = await startSandbox();
  const { status } = await fetch(`${second.url}/api/healthz`);
  expect(status).toBe(200);
  await expect(startSandbox({ port: first.port, printerPorts })).rejects.toMatchObject({
    code: 'EADDRINUSE',
  });
  await Promise.all([first.close(), second.close()]);
  // Starting on the same port again works only if closing has released it.
  const again = await startSandbox({ port: first.port, printerPorts });
  await again.close();
});

test('offline, the API is cut and the controls stay', async () => {
  const sandbox = await startSandbox();
  const control = (on: boolean) =>
    fetch(`${sandbox.url}/__sandbox/offline`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ on }),
    });
  await control(true);
  // Offline means that the request itself fails, not that an error status comes back.
  await expect(fetch(`${sandbox.url}/api/healthz`)).rejects.toThrow();
  await control(false);
  expect((await fetch(`${sandbox.url}/api/healthz`)).status).toBe(200);
  await sandbox.close();
});
