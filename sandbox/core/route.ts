import type { Static, TSchema } from '@sinclair/typebox';
import type { Session } from '../accounts/sessions';
import type { User } from '../accounts/types';
import type { Restaurant } from '../restaurant/types';
import type { ApiError } from './errors';
import type { RouteSwitch } from './options';
import type { World } from './world';

/**
 * Who may call a route: "public" needs no session; "staff" every signed-in user; "admin" owner, superadmin, subadmin
 * or staff role ADMIN; "manager" the first three; "owner" the owner; "inventory" an admin of a restaurant that keeps stock.
 */
export type Right = 'public' | 'staff' | 'admin' | 'manager' | 'owner' | 'inventory';

export interface Call<Body = unknown, Query = unknown> {
  world: World;
  /** Restaurant, user and session of the token. On a public route they are unset: don't touch them there. */
  restaurant: Restaurant;
  user: User;
  session: Session;
  /** Only members that the schema names, numbers and flags in their real type; {} when nothing was sent. */
  body: Body;
  query: Query;
  params: Record<string, string>;
  files: Record<string, UploadedFile>;
  headers: Record<string, string | undefined>;
}

export interface UploadedFile {
  bytes: Buffer;
  mime: 'image/jpeg' | 'image/png' | 'image/webp';
}

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface RouteDefinition {
  method: Method;
  /** Below "/api", with ":name" for parameters. */
  path: string;
  right: Right;
  body?: TSchema;
  query?: TSchema;
  /** Accepts multipart/form-data beside JSON; where needed with an own refusal of files that are no picture. */
  multipart?: boolean | { refusePicture(reason: string): ApiError };
  /** With this switch off the route answers as if the server didn't know it. */
  onlyWith?: RouteSwitch;
  /**
   * false: the reply is never remembered for repeats; true: also without a session. A function: asked at each repeat,
   * before the body is checked, whether the remembered reply still counts.
   */
  remember?: boolean | ((call: Call) => boolean);
  /**
   * Calls for which this gives the same text run one after another, in the order of their arrival. Called before the
   * body is checked.
   */
  inTurn?(call: Call): string | undefined;
  /** Gives the content of `data`, or a `Reply` where the body has further top-level members. */
  handle(call: Call): unknown;
}

/** A success body with members of its own at the top level instead of only `data`. */
export class Reply {
  constructor(readonly members: Record<string, unknown>) {}
}

/** A reply without the usual envelope: bytes, a page, or a bare JSON text. */
export class RawReply {
  constructor(
    readonly content: Buffer | string,
    readonly headers: Record<string, string>,
    readonly status = 200,
  ) {}
}

/** Types the handler's `body` and `query` by their schemas. */
export function route<B extends TSchema, Q extends TSchema>(
  definition: Omit<RouteDefinition, 'body' | 'query' | 'handle'> & {
    body?: B;
    query?: Q;
    handle(call: Call<Static<B>, Static<Q>>): unknown;
  },
): RouteDefinition {
  return definition as unknown as RouteDefinition;
}

interface ControlCall<Body = unknown, Query = unknown> {
  world: World;
  body: Body;
  query: Query;
  params: Record<string, string>;
}

/** A control for tests. It needs no session and sees every restaurant. */
export interface ControlDefinition {
  method: Method;
  /** Below "/__sandbox". */
  path: string;
  /** Without one the body arrives as it was sent; bytes as a Buffer. */
  body?: TSchema;
  query?: TSchema;
  handle(call: ControlCall): unknown;
}

export function control<B extends TSchema, Q extends TSchema>(
  definition: Omit<ControlDefinition, 'body' | 'query' | 'handle'> & {
    body?: B;
    query?: Q;
    handle(call: ControlCall<Static<B>, Static<Q>>): unknown;
  },
): ControlDefinition {
  return definition as unknown as ControlDefinition;
}
