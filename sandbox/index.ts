import type { AddressInfo } from 'node:net';
import { prepareSampleAccounts } from './accounts/seed';
import { resetWorld } from './core/seed';
import { buildServer } from './core/server';
import { World } from './core/world';
import { createPrinters, type PrinterPorts, type Printers, printerControls } from './printers';
import { attachRealtime } from './realtime/attach';
import { controls, routes } from './routes';

export { samplePeople } from './accounts/seed';

interface StartOptions {
  /** 0 stands for any free port. */
  port?: number;
  /** Other machines reach the sandbox only when told so: its controls need no session. */
  host?: string;
  /** Folder of the built browser app. */
  staticDir?: string;
  /** Served in place of that folder's index.html. */
  firstPage?: string;
  /** Address of the public ordering site; only used to build links. */
  publicSite?: string;
  /** Without them: the usual ports 9100 to 9102, but any free ones beside a server on any free port. */
  printerPorts?: PrinterPorts;
}

export interface Sandbox {
  url: string;
  port: number;
  world: World;
  printers: Printers;
  close(): Promise<void>;
}

/** Windows keeps some ports for itself, and answers EACCES. */
export const isPortInUse = (error: unknown) =>
  ['EADDRINUSE', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '');

async function openPrinters({ port, printerPorts }: StartOptions): Promise<Printers> {
  if (printerPorts) return createPrinters({ ports: printerPorts });
  if (port) {
    try {
      return await createPrinters();
    } catch (error) {
      // Another sandbox uses these ports, so the printers take any free ones. The app reaches them through this server
      // anyway.
      if (!isPortInUse(error)) throw error;
    }
  }
  return createPrinters({ ports: { billing: 0, kitchen: 0, bar: 0 } });
}

/** Starts the sandbox with the sample restaurant. A port in use rejects: see `isPortInUse`. */
export async function startSandbox(options: StartOptions = {}): Promise<Sandbox> {
  const { port = 0, host = '127.0.0.1', staticDir, firstPage, publicSite } = options;
  await prepareSampleAccounts();
  const world = new World(publicSite);
  resetWorld(world);
  const printers = await openPrinters(options);
  const allControls = [...controls, ...printerControls(printers)];
  const app = await buildServer(world, { routes, controls: allControls, staticDir, firstPage });
  const closeRealtime = attachRealtime(app.server, world);
  const ticking = setInterval(() => world.tick(), 1000);
  const close = async () => {
    clearInterval(ticking);
    printers.close();
    closeRealtime();
    await app.close();
  };
  try {
    await app.listen({ port, host });
  } catch (error) {
    await close();
    throw error;
  }
  const { port: openPort } = app.server.address() as AddressInfo;
  return { url: `http://${host}:${openPort}`, port: openPort, world, printers, close };
}
