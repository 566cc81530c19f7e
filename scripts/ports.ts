import { createServer } from 'node:net';

/** The sandbox beside `npm run dev`. The same at each start: the bundler begins anew when the app's settings change. */
export const devPort = 8091;

export function readPort(text: string): number {
  const port = Number(text);
  if (text.trim() === '' || !Number.isInteger(port) || port < 0 || port > 65_535) {
    throw new Error(`"${text}" is no port. Choose a number such as 8092.`);
  }
  return port;
}

const isFree = (port: number): Promise<boolean> =>
  new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)));
  });

export async function findFreePort(): Promise<number> {
  let port = devPort + 1;
  while (!(await isFree(port))) port += 1;
  return port;
}
