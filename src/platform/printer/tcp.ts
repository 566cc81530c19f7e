import type { TcpPrinterAddress } from '@/platform/printer/address';
import type { Limits } from './limits';
import { PrinterError } from './printerError';

/** What the socket libraries of Android and Node.js have in common. */
export interface TcpSocket {
  on(event: 'error', listener: (error: Error | string) => void): unknown;
  on(event: 'close', listener: () => void): unknown;
  write(bytes: Uint8Array, encoding: undefined, done: (error?: Error | null) => void): unknown;
  /** Reads and drops what a printer answers: unread, it would keep the connection from closing. */
  resume(): unknown;
  end(): unknown;
  destroy(): unknown;
}

export interface TcpLibrary {
  createConnection(
    options: TcpPrinterAddress & { connectTimeout?: number },
    onConnect: () => void,
  ): TcpSocket;
}

/**
 * Opens a connection for these bytes alone and closes it, for most printers serve one client at a time. Without bytes it
 * only finds out whether the printer is there. Resolves when all was handed over and the connection closed cleanly.
 */
export function sendOverTcp(
  tcp: TcpLibrary,
  target: TcpPrinterAddress,
  bytes: Uint8Array,
  limits: Limits,
): Promise<void> {
  return new Promise((resolve, reject) => {
    let stage: 'connecting' | 'sending' | 'closing' = 'connecting';
    const printer = `${target.host}:${target.port}`;
    const fail = (reason: string) => {
      clearTimeout(timer);
      reject(new PrinterError(`${reason} (${printer})`, stage === 'connecting'));
      socket.destroy();
    };
    // Where several printers are off, the library on Android makes the others wait for a while before it calls them, so
    // it gets the limit itself. This timer is for what that limit leaves out, such as looking up the host's name.
    let timer = setTimeout(() => fail('The printer does not answer'), 3 * limits.connectMs);
    const socket = tcp.createConnection({ ...target, connectTimeout: limits.connectMs }, () => {
      clearTimeout(timer);
      timer = setTimeout(() => fail('The printer takes too long'), limits.sendMs(bytes.length));
      if (bytes.length === 0) {
        stage = 'closing';
        socket.end();
        return;
      }
      stage = 'sending';
      socket.write(bytes, undefined, (error) => {
        // An error is reported by its own event too.
        if (error) return;
        stage = 'closing';
        socket.end();
      });
    });
    socket.resume();
    socket.on('error', (error) => fail(typeof error === 'string' ? error : error.message));
    socket.on('close', () => {
      if (stage !== 'closing') return fail('The printer closed the connection');
      clearTimeout(timer);
      resolve();
    });
  });
}
