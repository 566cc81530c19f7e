import { type ChildProcess, fork } from 'node:child_process';
import path from 'node:path';
import type { FaultRule } from '@sandbox/core/faults';
import type { LoggedRequest } from '@sandbox/core/requestLog';
import type { Order } from '@sandbox/orders/types';
import type { PrintJob } from '@sandbox/printers/printers';
import { root } from '../../scripts/run';

/** 9100 "Billing", 9101 "Kitchen", 9102 "Bar" */
export type PrinterPort = 9100 | 9101 | 9102;

/** The restaurant's server and receipt printers of one journey. */
export class Sandbox {
  url = '';
  /** What the server's process has printed: its own faults. */
  output = '';

  constructor(private readonly process: ChildProcess) {
    const keep = (chunk: Buffer) => {
      this.output += chunk;
    };
    process.stdout?.on('data', keep);
    process.stderr?.on('data', keep);
  }

  close(): void {
    this.process.kill();
  }

  /** Any of the server's test controls: `control('POST', 'guest/order', {…})` gives the content of `data`. */
  async control<T = unknown>(method: string, control: string, body?: unknown): Promise<T> {
    const response = await fetch(`${this.url}/__sandbox/${control}`, {
      method,
      headers: body === undefined ? {} : { 'Content-Type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    const text = await response.text();
    if (!response.ok) throw new Error(`The sandbox refuses ${method} ${control}: ${response.status} ${text}`);
    return JSON.parse(text).data;
  }

  /** What the apps have asked of the server, oldest first; a path is given as "/orders/*". */
  requests(filter: { method?: string; path?: string } = {}): Promise<LoggedRequest[]> {
    return this.control('GET', `requests?${new URLSearchParams(filter)}`);
  }

  /** Every order in the server's books. */
  orders(): Promise<Order[]> {
    return this.control('GET', 'data/orders');
  }

  /** What lies on the printers, oldest first. */
  receipts(port?: PrinterPort): Promise<PrintJob[]> {
    return this.control('GET', `print-jobs${port ? `?port=${port}` : ''}`);
  }

  /** Makes the next matching request fail. */
  async fault(rule: FaultRule): Promise<void> {
    await this.control('POST', 'faults', rule);
  }

  /** Cuts every connection and refuses new ones, until told `false`. */
  async offline(on: boolean): Promise<void> {
    await this.control('POST', 'offline', { on });
  }

  /** Moves the server's clock on. */
  async passTime(advanceMs: number): Promise<void> {
    await this.control('POST', 'clock', { advanceMs });
  }
}

/** Starts a server of its own on free ports, which also serves the built app: it gets ready while that is still built. */
export function startSandbox(build: string | Promise<string>): Promise<Sandbox> {
  return new Promise((resolve, reject) => {
    const child = fork(path.join(__dirname, 'sandboxProcess.ts'), {
      cwd: root,
      execArgv: ['--import', 'tsx'],
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    });
    const sandbox = new Sandbox(child);
    child.once('message', ({ url }: { url: string }) => {
      sandbox.url = url;
      resolve(sandbox);
    });
    child.once('close', () => reject(new Error(`The sandbox doesn't start:\n${sandbox.output}`)));
    Promise.resolve(build).then(
      (folder) => child.send(folder),
      (error) => {
        reject(error);
        child.kill();
      },
    );
  });
}
