import { setTimeout as sleep } from 'node:timers/promises';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { authenticate, bearerToken, type Identity } from '../accounts/authenticate';
import { checkRight } from '../accounts/rights';
import { ApiError, invalid, notFound } from './errors';
import { readForm } from './form';
import { readInput } from './input';
import { pathBelowApi } from './paths';
import { type Call, RawReply, Reply, type RouteDefinition } from './route';
import { Turns } from './turns';
import type { World } from './world';

export const unknownRoute = (path: string) => notFound(`Route not found: ${path.split('/')[1] ?? ''}`);

/**
 * What every request of the API goes through, in this order: session, faults ordered by a test, rights, restaurant,
 * remembered replies, checks of the input, and only then the route's own work.
 */
export class Pipeline {
  private readonly turns = new Turns();

  constructor(private readonly world: World) {}

  async answer(definition: RouteDefinition, request: FastifyRequest, reply: FastifyReply): Promise<unknown> {
    const { world } = this;
    const path = pathBelowApi(request.url);
    if (definition.onlyWith && !world.options[definition.onlyWith]) throw unknownRoute(path);
    const identity =
      definition.right === 'public'
        ? undefined
        : authenticate(world, bearerToken(request.headers.authorization));
    request.logged.user = identity?.user._id ?? null;
    if (identity) world.presence.noteRequest(identity.session);

    const fault = world.faults.take(request.method, path);
    const delay = () => sleep(fault?.delayMs ?? 0);
    if (fault?.drop === 'before') return delay().then(() => dropRequest(request, reply));
    const answerFault = (status: number) =>
      reply.code(status).send(fault?.body ?? { success: false, message: 'Please try again.' });
    if (fault?.status !== undefined && !fault.afterWork) {
      await delay();
      return answerFault(fault.status);
    }
    // The work is done, but its reply gets lost on the way.
    request.logged.dropped = fault?.drop === 'after';

    const call = await readCall(world, identity, definition, request);
    if (identity) checkRight(definition.right, identity.user, identity.restaurant);
    refuseForeignRestaurant(call);

    const key = repeatKey(definition, identity, request);
    const answering = this.turns.run(key, () =>
      this.turns.run(definition.inTurn?.(call), async () => {
        // On a slow server the work itself takes long: a repeated request has to wait until it is done.
        if (fault?.delayMs) await delay();
        const kept = key && this.rememberedReply(key, definition, call);
        if (!kept) return this.work(definition, call, key);
        request.logged.replayed = true;
        return kept;
      }),
    );
    if (fault?.status === undefined) return sendAnswer(reply, await answering);
    // The fault's status is sent even if the work was refused.
    await answering.catch(() => {});
    return answerFault(fault.status);
  }

  private rememberedReply(key: string, { remember }: RouteDefinition, call: Call): string | undefined {
    const kept = this.world.repeats.find(key);
    const stillCounts = typeof remember !== 'function' || remember(call);
    return stillCounts ? kept : undefined;
  }

  private async work(definition: RouteDefinition, call: Call, key: string | undefined) {
    call.query = readInput(definition.query, call.query);
    call.body = readInput(definition.body, call.body);
    const result = definition.handle(call);
    // Only a promise is awaited: during an `await`, another request could change the records in this reply.
    const settled = result instanceof Promise ? await result : result;
    if (settled instanceof RawReply) return settled;
    const text = successText(settled);
    if (key) this.world.repeats.keep(key, text);
    return text;
  }
}

function successText(result: unknown): string {
  const members = result instanceof Reply ? result.members : { data: result ?? null };
  return JSON.stringify({ success: true, ...members });
}

export const sendResult = (reply: FastifyReply, result: unknown): FastifyReply =>
  sendAnswer(reply, result instanceof RawReply ? result : successText(result));

function sendAnswer(reply: FastifyReply, answer: RawReply | string): FastifyReply {
  return answer instanceof RawReply
    ? reply.code(answer.status).headers(answer.headers).send(answer.content)
    : reply.type('application/json; charset=utf-8').send(answer);
}

async function readCall(
  world: World,
  identity: Identity | undefined,
  definition: RouteDefinition,
  request: FastifyRequest,
): Promise<Call> {
  const isForm = request.isMultipart();
  if (isForm && !definition.multipart) {
    throw invalid('This can not be sent as a form.');
  }
  const form = isForm ? await readForm(request, definition.multipart) : undefined;
  if (form) {
    const sizes = Object.entries(form.files).map(([name, { mime, bytes }]) => [
      name,
      `[${mime}, ${bytes.length} bytes]`,
    ]);
    request.logged.body = { ...form.body, ...Object.fromEntries(sizes) };
  }
  return {
    ...identity,
    world,
    body: form ? form.body : request.body,
    files: form?.files ?? {},
    query: request.query,
    params: request.params,
    headers: request.headers,
  } as Call;
}

/** Other ids are looked up within the restaurant anyway. Only a restaurant's own id has to be checked here. */
function refuseForeignRestaurant({ restaurant, query, body }: Call): void {
  const named = (source: unknown) => (source as { restaurantId?: unknown } | undefined)?.restaurantId;
  const isForeign = (id: unknown) => Boolean(restaurant && id) && id !== restaurant._id;
  if (isForeign(named(query))) throw new ApiError(403, 'FORBIDDEN', 'This belongs to another restaurant.');
  if (isForeign(named(body))) throw invalid('This belongs to another restaurant.');
}

/** What makes two requests the same write; undefined when the reply isn't to be remembered. */
function repeatKey(
  definition: RouteDefinition,
  identity: Identity | undefined,
  request: FastifyRequest,
): string | undefined {
  const key = request.headers['idempotency-key'];
  const isRemembered = identity ? definition.remember !== false : definition.remember === true;
  if (!isRemembered || !key || request.method === 'GET') return undefined;
  return [identity?.restaurant._id ?? '', request.method, pathBelowApi(request.url), key].join(' ');
}

/** Closes the connection before anything was done. */
export function dropRequest(request: FastifyRequest, reply: FastifyReply): void {
  request.logged.dropped = true;
  reply.hijack();
  reply.raw.destroy();
}
