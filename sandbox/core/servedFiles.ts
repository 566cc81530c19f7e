import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { notFound } from './errors';
import type { World } from './world';

/** "bytes=100-" and "bytes=-500" too; "unsatisfiable" when it lies behind the end; undefined: send everything. */
export function readRange(
  header: string | undefined,
  size: number,
): { from: number; to: number } | 'unsatisfiable' | undefined {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header?.trim() ?? '') ?? [];
  if (!first && !last) return undefined;
  const from = first ? Number(first) : Math.max(0, size - Number(last));
  const to = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (from >= size) return 'unsatisfiable';
  return from <= to ? { from, to } : undefined;
}

/** Pictures and packages, without a session; part of a file on request, so that a download can go on. */
export function serveFiles(app: FastifyInstance, world: World): void {
  const send = async (request: FastifyRequest, reply: FastifyReply) => {
    const file = world.files.get(request.url.split('?')[0] ?? '');
    if (!file) throw notFound('File not found.');
    const bytes = typeof file.bytes === 'function' ? await file.bytes() : file.bytes;
    const size = bytes.length;
    const range = readRange(request.headers.range, size);
    reply.header('Accept-Ranges', 'bytes');
    if (range === 'unsatisfiable') return reply.code(416).header('Content-Range', `bytes */${size}`).send();
    reply.type(file.mime);
    if (!range) return reply.send(bytes);
    reply.code(206).header('Content-Range', `bytes ${range.from}-${range.to}/${size}`);
    return reply.send(bytes.subarray(range.from, range.to + 1));
  };
  app.get('/uploads/*', send);
  app.get('/downloads/*', send);
}
