import { Type } from '@sinclair/typebox';
import { notFound } from '../core/errors';
import { type ControlDefinition, control } from '../core/route';
import { isoTime } from '../core/time';
import { findByEmail } from './people';

export const accountsControls: ControlDefinition[] = [
  control({
    method: 'GET',
    path: '/codes',
    handle: ({ world }) =>
      world.codes.sent().map(({ id, purpose, userId, code, expiresAtMs }) => {
        const user = world.users.everything().find(({ _id }) => _id === userId);
        const sentBy = purpose === 'reset' ? { to: user?.email } : { to: user?.phone };
        const link = purpose === 'reset' ? { link: `${world.publicSite}/reset-password?code=${code}` } : {};
        return { id, purpose, code, ...sentBy, ...link, expiresAt: isoTime(expiresAtMs) };
      }),
  }),
  control({
    method: 'POST',
    path: '/approve',
    body: Type.Object({ email: Type.String() }),
    handle({ world, body }) {
      const user = findByEmail(world, body.email);
      if (user?.registration !== 'waiting') {
        throw notFound('No account with this address waits for approval.');
      }
      world.users.patch(user, { registration: 'approved' });
    },
  }),
];
