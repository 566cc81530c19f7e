import { getNativeDeviceId } from '@/platform/deviceId';
import { getDefaultApiBaseUrl } from '@/server/http/baseUrl';
import { isRecord, readText } from '@/utils/serverValues';
import { AuthSessionManager } from './AuthSessionManager';
import { restaurantIdOf, restaurantOf } from './authUser';
import { normalizeAuthUser } from './normalizeAuthUser';
import { getStoredTenantConfigSync } from './tenantConfig';
import type { AuthUser, RestaurantSettings } from './user';

interface SignInReply {
  /** '' when the server sent none. */
  accessToken: string;
  refreshToken: string | null;
  user: AuthUser | null;
}

/** Reads the reply to a sign-in, which wraps its fields in `data` or not. */
export function readSignInReply(body: unknown): SignInReply {
  const outer = isRecord(body) ? body : {};
  const inner = isRecord(outer.data) ? outer.data : outer;
  const record = inner.user || outer.user;
  const user = isRecord(record) ? record : null;
  const permissions = inner.permissions ?? outer.permissions ?? user?.permissions;
  return {
    accessToken: readText(inner.token || inner.accessToken || outer.token || outer.accessToken),
    refreshToken: readText(inner.refreshToken || outer.refreshToken) || null,
    user: user && normalizeAuthUser(permissions ? { ...user, permissions } : user),
  };
}

/** Starts the session of a sign-in; rejects when it cannot be stored. */
export async function establishFromLoginResponse(reply: SignInReply, reason: string): Promise<void> {
  const tenant = getStoredTenantConfigSync();
  await AuthSessionManager.establishSession({
    accessToken: reply.accessToken,
    refreshToken: reply.refreshToken,
    tenantKey: tenant?.restaurantCode?.toUpperCase() || (tenant?.tenantId ? String(tenant.tenantId) : null),
    apiBaseUrl: tenant?.apiBaseUrl || getDefaultApiBaseUrl(),
    deviceId: await getNativeDeviceId().catch(() => null),
    // A sign-in without a user record removes the stored one: otherwise the earlier user would be taken for this one.
    userJson: reply.user && JSON.stringify(reply.user),
    reason,
  });
}

/** The user record of GET /auth/me; null when the reply holds none. */
export function readUserReply(body: unknown): AuthUser | null {
  const outer = isRecord(body) ? body : {};
  const isBare = typeof outer._id === 'string' || Boolean(outer.email);
  const record = outer.data || outer.user || (isBare ? outer : null);
  if (!isRecord(record)) return null;
  const permissions = [record.permissions, outer.permissions].find(Array.isArray);
  return normalizeAuthUser(permissions ? { ...record, permissions } : record);
}

/**
 * A reply may leave out settings that the device already knows, or hold only the restaurant's id: the known settings stay,
 * and those in the reply replace them. `newer` were set on this device after the server was asked, and win over both.
 */
export function keepRestaurantSettings(
  user: AuthUser,
  previous: AuthUser | null,
  newer: RestaurantSettings = {},
): AuthUser {
  const isSame = restaurantIdOf(user) === restaurantIdOf(previous);
  const known = isSame ? restaurantOf(previous) : null;
  const restaurant = restaurantOf(user) ?? known;
  if (!restaurant) return user;
  const settings = { ...known?.settings, ...restaurant.settings, ...newer };
  return { ...user, restaurant: { ...restaurant, settings } };
}
