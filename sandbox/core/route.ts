import type { Static, TSchema } from '@sinclair/typebox';
import type { Restaurant, User } from '../accounts/types';
import type { World } from './world';

/**
 * Who may call a route: "public" needs no session; "staff" every signed-in user; "admin" owner, superadmin, subadmin
 * or staff role ADMIN; "manager" the first three; "owner" the owner; "inventory" an admin of a restaurant that keeps stock.
 */
export type Right = 'public' | 'staff' | 'admin' | 'manager' | 'owner' | 'inventory';

export interface Call<Body = unknown, Query = unknown> {
  world: World;
  /** Restaurant and user of the token. On a public route both are unset: don't touch them there. */
  restaurant: Restaurant;
  user: User;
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

export interface RouteDefinition {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Below "/api", with ":name" for parameters. */
  path: string;
  right: Right;
  body?: TSchema;
  query?: TSchema;
  multipart?: boolean;
  /** false: the reply is never remembered for repeats. A function: asked at each repeat whether the remembered reply still counts. */
  remember?: boolean | ((call: Call) => boolean);
  /** Gives the content of `data`, or a `Reply` where the body has further top-level members. */
  handle(call: Call): unknown;
}

/** A success body with members of its own at the top level instead of only `data`. */
export class Reply {
  constructor(readonly members: Record<string, unknown>) {}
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
