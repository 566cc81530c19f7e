import { Type } from '@sinclair/typebox';
import { ApiError, invalid } from '../core/errors';
import { storePicture } from '../core/pictures';
import { type RouteDefinition, route } from '../core/route';
import { FilledText } from '../core/schemas';
import { bearerToken } from './authenticate';
import { hashPassword, isPassword } from './passwords';
import { findByEmail, findByPhone, refuseTaken, userView } from './people';
import { Email } from './registration';
import { isOwner } from './rights';

const OptionalText = Type.Optional(Type.String());

/** Sessions, and everything about one's own account. */
export const accountsRoutes: RouteDefinition[] = [
  route({ method: 'GET', path: '/healthz', right: 'public', handle: () => ({ status: 'ok' }) }),

  route({
    method: 'POST',
    path: '/auth/login',
    right: 'public',
    body: Type.Object({ email: FilledText, password: FilledText }),
    async handle({ world, body }) {
      const byPhone = findByPhone(world, body.email);
      const user = findByEmail(world, body.email) ?? (byPhone?.crew ? byPhone : undefined);
      if (!(await isPassword(user?.passwordHash, body.password)) || !user) {
        throw new ApiError(400, 'LOGIN_FAILED', 'E-mail or password is wrong.');
      }
      if (user.registration !== 'approved') {
        throw new ApiError(403, 'FORBIDDEN', 'Your account is still waiting for approval.');
      }
      if (!user.isActive)
        throw new ApiError(403, 'FORBIDDEN', 'Your account is switched off. Ask the owner.');
      const tokens = world.sessions.start(user, world.options.accessSeconds);
      return { ...tokens, user: userView(world, user), permissions: user.permissions };
    },
  }),
  route({
    method: 'POST',
    path: '/auth/refresh',
    right: 'public',
    body: Type.Object({ refreshToken: FilledText }),
    handle({ world, body: { refreshToken } }) {
      const { accessSeconds, refreshGraceSeconds } = world.options;
      const session = world.sessions.ofRefreshToken(refreshToken, refreshGraceSeconds);
      if (!world.users.find(session.restaurantId, session.userId)?.isActive) {
        world.sessions.end(session);
        throw new ApiError(401, 'TOKEN_REVOKED', 'Your account is switched off.');
      }
      return world.sessions.refresh(session, refreshToken, accessSeconds);
    },
  }),
  route({
    method: 'POST',
    path: '/auth/logout',
    // Signing out works with an expired token too.
    right: 'public',
    handle({ world, headers }) {
      const session = world.sessions.ofOldAccessToken(bearerToken(headers.authorization));
      if (session) world.sessions.end(session);
    },
  }),

  route({
    method: 'GET',
    path: '/auth/me',
    right: 'staff',
    handle: ({ world, user }) => userView(world, user),
  }),
  route({
    method: 'PUT',
    path: '/auth/profile',
    right: 'staff',
    multipart: true,
    body: Type.Object({ name: Type.Optional(FilledText), email: Type.Optional(Email) }),
    handle({ world, user, body, files }) {
      const { name = user.name, email = user.email } = body;
      refuseTaken(world, { email }, user);
      const picture = files.profilePicture;
      const profilePicture = picture ? storePicture(world, 'people', picture) : user.profilePicture;
      if (picture) world.files.delete(user.profilePicture);
      world.users.patch(user, { name: name.trim(), email: email.trim(), profilePicture });
      return userView(world, user);
    },
  }),
  route({
    method: 'PUT',
    path: '/auth/password',
    right: 'staff',
    remember: false,
    body: Type.Object({ currentPassword: FilledText, newPassword: FilledText }),
    async handle({ world, user, session, body }) {
      if (!(await isPassword(user.passwordHash, body.currentPassword))) {
        throw invalid('Current password is wrong.');
      }
      world.users.patch(user, { passwordHash: await hashPassword(body.newPassword) });
      world.sessions.endAll(user._id, session);
      return world.sessions.refresh(session, session.tokens.refreshToken, world.options.accessSeconds);
    },
  }),
  route({
    method: 'DELETE',
    path: '/auth/me',
    right: 'staff',
    body: Type.Object({ confirmDelete: OptionalText, password: OptionalText }),
    async handle({ world, user, body }) {
      if (body.confirmDelete !== 'DELETE') {
        throw invalid('Please type DELETE to confirm.');
      }
      // Kitchen staff sign in with their number alone, so clients don't ask them for a password here.
      if (user.email && !(await isPassword(user.passwordHash, body.password ?? ''))) {
        throw invalid('The password is wrong.');
      }
      const leaving = isOwner(user) ? world.users.all(user.restaurantId) : [user];
      for (const { _id } of leaving) world.sessions.endAll(_id);
      if (isOwner(user)) world.forgetRestaurant(user.restaurantId);
      else world.users.remove(user);
    },
  }),

  route({
    method: 'POST',
    path: '/auth/apple/verify',
    right: 'public',
    handle() {
      throw invalid('Sign in with Apple is not available here.');
    },
  }),
];
