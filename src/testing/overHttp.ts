/*
 * Sends each request over a real connection and resolves with the status and parsed JSON once the
 * whole reply has arrived.
 */
import { request } from 'node:http';
import type { Server } from './transport';

/** Passes the client's requests on to a real server. */
export function overHttp(apiBase: string): Server {
  return ({ method, path, headers, body }) =>
    new Promise((resolve) => {
      // An empty reply is read as null, because JSON.parse throws on an empty text.
      const sent = request(`${apiBase}${path}`, { method, headers }, (reply) => {
        const pieces: Buffer[] = [];
        reply.on('data', (piece) => pieces.push(piece));
        reply.on('end', () =>
          resolve({
            status: reply.statusCode,
            body: JSON.parse(Buffer.concat(pieces).toString() || 'null'),
          }),
        );
      });
      // A failed connection resolves as 'lost' and doesn't reject.
      sent.on('error', () => resolve('lost'));
      sent.end(body === undefined ? undefined : JSON.stringify(body));
    });
}
