/*
 * Joins the routes, the test controls, the stored files and the browser app into one Fastify
 * server around a world. A request first passes the visitor check, then CORS, then the part that
 * its address picks. Below /api it is logged, read and handed to a `Pipeline`; below /__sandbox a
 * control answers it directly, outside the log. Each of these two parts registers its hooks and
 * body parsers in a plugin of its own, so they don't reach the other. Errors thrown on the way end
 * in `answerError`, which gives them one JSON shape.
 */
import cors from '@fastify/cors';
import multipart from '@fastify/multipart';
import fastifyStatic from '@fastify/static';
import Fastify, {
  type FastifyError,
  type FastifyInstance,
  type FastifyReply,
  type FastifyRequest,
} from 'fastify';
import { qrPng } from '@/paper/qrBitmap';
import { ApiError, invalid, notFound } from './errors';
import { readInput } from './input';
import { pathBelowApi } from './paths';
import { maxPictureBytes } from './pictures';
import { dropRequest, Pipeline, sendResult, unknownRoute } from './pipeline';
import type { LoggedRequest } from './requestLog';
import type { ControlDefinition, RouteDefinition } from './route';
import { serveFiles } from './servedFiles';
import { isoTime } from './time';
import { isWelcome } from './visitors';
import type { World } from './world';

declare module 'fastify' {
  interface FastifyRequest {
    /**
     * Set by the first hook below /api. Elsewhere, and when a browser asks its CORS question, it
     * is unset in spite of the type.
     */
    logged: LoggedRequest;
  }
}

interface ServerParts {
  routes: RouteDefinition[];
  controls: ControlDefinition[];
  /** Folder of the built browser app. */
  staticDir?: string;
  /** Served in place of that folder's index.html. */
  firstPage?: string;
}

/** The web server around a world. It isn't listening yet. */
export async function buildServer(world: World, parts: ServerParts): Promise<FastifyInstance> {
  // Base64 makes 4 characters of 3 bytes, a factor of about 1.33; with 1.4 some room is left for
  // the JSON around the picture.
  const app = Fastify({
    // A picture of the greatest size, in Base64 inside JSON.
    bodyLimit: Math.ceil(maxPictureBytes * 1.4),
    forceCloseConnections: true,
    exposeHeadRoutes: false,
    frameworkErrors: answerError,
    routerOptions: { maxParamLength: 500 },
  });
  app.setErrorHandler(answerError);
  // Must be registered before CORS: hooks run in that order, and the CORS plugin would otherwise
  // answer a foreign page's preflight before this check.
  app.addHook('onRequest', async ({ headers }) => {
    if (!isWelcome(headers)) {
      throw new ApiError(
        403,
        'FORBIDDEN',
        'The sample restaurant answers only at localhost or an IP address.',
      );
    }
  });
  await app.register(cors, {
    origin: true,
    methods: ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'],
    exposedHeaders: ['Content-Disposition'],
  });
  await app.register(async (api) => addRoutes(api, world, parts.routes), { prefix: '/api' });
  await app.register(async (sandbox) => addControls(sandbox, world, parts.controls), {
    prefix: '/__sandbox',
  });
  serveFiles(app, world);
  app.get('/v1/create-qr-code/', (request, reply) => {
    const { data = '', size = '' } = request.query as Record<string, string | undefined>;
    // "300x300" gives 300, "20" gives 50 and "5000" gives 1000. A missing size, one that is no
    // number, and 0 give 250.
    const width = Math.min(1000, Math.max(50, Number.parseInt(size, 10) || 250));
    const picture = qrPng(data, width);
    if (!picture) throw invalid('This text is too long for a QR code.');
    return reply.type('image/png').send(Buffer.from(picture));
  });
  await serveApp(app, parts);
  return app;
}

async function addRoutes(api: FastifyInstance, world: World, routes: RouteDefinition[]): Promise<void> {
  // A file above the limit doesn't throw here: it arrives cut off and marked as truncated.
  await api.register(multipart, { limits: { fileSize: maxPictureBytes }, throwFileSizeLimit: false });
  api.removeContentTypeParser('application/json');
  // Both settings refuse JSON whose keys would reach into an object's prototype, such as
  // "__proto__".
  const readJson = api.getDefaultJsonParser('error', 'error');
  api.addContentTypeParser('application/json', { parseAs: 'string' }, (request, text, done) =>
    // Clients send the header for JSON also with a write that has no body.
    text === '' ? done(null, undefined) : readJson(request, String(text), done),
  );

  // Runs before the body is read, so the entry starts with null there. The log holds this same
  // object, and the hooks below fill it in: a request is listed while it still runs, and one whose
  // body can't be parsed keeps null.
  api.addHook('onRequest', async (request, reply) => {
    request.logged = {
      at: isoTime(world.now()),
      method: request.method,
      path: pathBelowApi(request.url),
      query: request.query,
      headers: request.headers,
      body: null,
      status: null,
      replayed: false,
      dropped: false,
      user: null,
    };
    world.log.add(request.logged);
    if (world.offline) dropRequest(request, reply);
  });
  api.addHook('preHandler', async (request) => {
    request.logged.body = request.body ?? null;
  });
  api.addHook('onSend', async (request, reply) => {
    const { logged } = request;
    // A browser first asks whether it may send a request: that isn't logged.
    if (!logged) return;
    logged.status = reply.statusCode;
    // Asked again because the world may have gone offline while the request ran. The work is then
    // done and its status logged, but the client sees only a broken connection.
    logged.dropped ||= world.offline;
    if (logged.dropped) reply.raw.destroy();
  });
  // The router prefers a more exact path whatever the order of registration. This catches unknown
  // paths, and known ones called with a method they don't have.
  api.all('/*', async (request) => {
    throw unknownRoute(pathBelowApi(request.url));
  });

  const pipeline = new Pipeline(world);
  for (const definition of routes) {
    api.route({
      method: definition.method,
      url: definition.path,
      handler: (request, reply) => pipeline.answer(definition, request, reply),
    });
  }
}

/**
 * Controls go past the `Pipeline` and the hooks of /api, so they can still be called while the
 * world is offline.
 */
function addControls(sandbox: FastifyInstance, world: World, controls: ControlDefinition[]): void {
  // Only for types without a parser of their own: JSON still arrives parsed and plain text as a
  // string.
  sandbox.addContentTypeParser('*', { parseAs: 'buffer' }, (_request, bytes, done) => done(null, bytes));
  sandbox.all('/*', async () => {
    throw notFound('There is no such control.');
  });
  for (const definition of controls) {
    sandbox.route({
      method: definition.method,
      url: definition.path,
      handler: async (request, reply) => {
        const result = await definition.handle({
          world,
          body: definition.body ? readInput(definition.body, request.body) : request.body,
          query: readInput(definition.query, request.query),
          params: request.params as Record<string, string>,
        });
        return sendResult(reply, result);
      },
    });
  }
}

/** The browser app: its files, and its first page for every address that the app itself understands. */
async function serveApp(app: FastifyInstance, { staticDir, firstPage }: ServerParts): Promise<void> {
  // `sendFile` exists only once the static plugin is registered, so this may be called only when
  // `staticDir` is set.
  const sendPage = (reply: FastifyReply) =>
    firstPage ? reply.type('text/html; charset=utf-8').send(firstPage) : reply.sendFile('index.html');
  if (staticDir) {
    await app.register(fastifyStatic, { root: staticDir, index: false });
    app.get('/', (_request, reply) => sendPage(reply));
  }
  app.setNotFoundHandler((request, reply) => {
    // "/tables/5?at=1.2" counts as a page, since the query is cut off first; "/logo.png" ends like
    // a file and gets a 404, not HTML.
    const isPage = request.method === 'GET' && !/\.\w+$/.test(request.url.split('?')[0] ?? '');
    if (staticDir && isPage) return sendPage(reply);
    throw notFound('Page not found.');
  });
}

/**
 * Serves both as the error handler and for errors that Fastify meets before a route is chosen. An
 * error that is neither an `ApiError` nor a refusal by the framework becomes a 500 with a general
 * sentence.
 */
function answerError(error: FastifyError | ApiError, _request: FastifyRequest, reply: FastifyReply): void {
  const refusal = error instanceof ApiError ? error : readFrameworkError(error);
  // Only the place of the fault is printed: its message could quote what a guest or a cashier has typed.
  if (!refusal) console.error('The sandbox failed:', error.stack?.match(/^ +at .*$/gm)?.join('\n'));
  const { status, code, message, extra } =
    refusal ?? new ApiError(500, 'FAILED', 'Something went wrong on the server. Please try again.');
  reply.code(status).send({ success: false, code, message, ...extra });
}

/** Refusals by the web server itself: broken JSON, too large, a type that isn't understood, a broken address. */
function readFrameworkError(error: FastifyError): ApiError | undefined {
  // An ordinary exception has no `statusCode` and so counts as 500: undefined makes the caller
  // print it as a fault.
  const status = error.statusCode ?? 500;
  if (status >= 500) return undefined;
  if (status === 404) return notFound('Page not found.');
  const message = status === 413 ? 'The request is too large.' : 'The request could not be read.';
  return invalid(message);
}
