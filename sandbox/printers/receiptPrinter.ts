import { once } from 'node:events';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { EscPosReader, type Paper } from './escposReader';

/**
 * "off" refuses connections; "slow" reads 1 kB a second; "break" closes the connection in the middle of a ticket, whose
 * first half is on the paper by then.
 */
export type PrinterMode = 'ok' | 'off' | 'slow' | 'break';

const SLOW_STEP_MS = 100;
const SLOW_STEP_BYTES = 102;

/** A network printer that takes raw ESC/POS from anyone. */
export class ReceiptPrinter {
  mode: PrinterMode = 'ok';
  /** Connections that the mode still counts for; then the printer is "ok" again. */
  private remaining = Number.POSITIVE_INFINITY;
  private server: Server | null = null;
  private readonly sockets = new Set<Socket>();

  constructor(
    readonly name: string,
    /** The port by which it is known. Where several sandboxes run, it really listens on another one. */
    readonly port: number,
    private listeningPort: number,
    private readonly onPaper: (paper: Paper) => void,
  ) {}

  /** Where it really listens. */
  get address(): { host: string; port: number } {
    return { host: '127.0.0.1', port: this.listeningPort };
  }

  async open(): Promise<void> {
    if (this.server) return;
    // The server's end stays open until everything was read, and only then answers that the client has closed.
    const server = createServer({ allowHalfOpen: true }, (socket) => void this.serve(socket));
    server.listen(this.listeningPort, this.address.host);
    await once(server, 'listening');
    this.server = server;
    this.listeningPort = (server.address() as AddressInfo).port;
  }

  close(): void {
    this.server?.close();
    this.server = null;
    for (const socket of this.sockets) socket.destroy();
  }

  async setMode(mode: PrinterMode, times = Number.POSITIVE_INFINITY): Promise<void> {
    this.mode = mode;
    this.remaining = times;
    if (mode === 'off') this.close();
    else await this.open();
  }

  /** The mode that holds for a new connection. */
  async countConnection(): Promise<PrinterMode> {
    const { mode } = this;
    this.remaining -= 1;
    if (this.remaining <= 0) await this.setMode('ok');
    return mode;
  }

  private async serve(socket: Socket): Promise<void> {
    const reader = new EscPosReader(this.onPaper);
    this.sockets.add(socket);
    let mode: PrinterMode | null = null;
    try {
      for await (const bytes of socket) {
        // A connection that sends nothing only asks whether the printer is there, and doesn't count.
        mode ??= await this.countConnection();
        if (mode === 'break') {
          reader.push(bytes.subarray(0, Math.ceil(bytes.length / 2)));
          socket.resetAndDestroy();
        } else if (mode === 'slow') await readSlowly(socket, reader, bytes);
        else reader.push(bytes);
      }
    } catch {
      // The client went away, or the printer broke off.
    }
    socket.destroy();
    this.sockets.delete(socket);
    reader.end();
  }
}

async function readSlowly(socket: Socket, reader: EscPosReader, bytes: Buffer): Promise<void> {
  for (let at = 0; at < bytes.length && !socket.destroyed; at += SLOW_STEP_BYTES) {
    await new Promise((resolve) => setTimeout(resolve, SLOW_STEP_MS));
    reader.push(bytes.subarray(at, at + SLOW_STEP_BYTES));
  }
}
