import { type Static, Type } from '@sinclair/typebox';
import { invalid } from '../core/errors';
import { storePicture } from '../core/pictures';
import { Reply, type RouteDefinition, route, type UploadedFile } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import { newId } from '../core/store';
import type { World } from '../core/world';
import { newRestaurant } from '../restaurant/defaults';
import { hashPassword } from './passwords';
import { findByEmail, findByPhone, phoneDigits, refuseTaken } from './people';
import type { User } from './types';

export const Email = Type.String({ pattern: '^\\s*[^\\s@]+@[^\\s@]+\\s*$' });
const Mobile = Type.String({ pattern: '^\\D*(\\d\\D*){10,12}$' });
const wrongCode = () => invalid('The code is wrong or has expired.');

const NewAccount = Type.Object({
  name: FilledText,
  email: Email,
  password: FilledText,
  restaurantName: FilledText,
  phone: Type.Optional(Type.String()),
});

/** A restaurant with its owner, who can't sign in before somebody approves them. */
async function register(
  world: World,
  account: Static<typeof NewAccount>,
  registration: User['registration'],
  logo?: UploadedFile,
): Promise<User> {
  const passwordHash = await hashPassword(account.password);
  forgetUnconfirmed(world, account);
  refuseTaken(world, account);
  const restaurantId = newId();
  const [name, email, phone] = [account.name.trim(), account.email.trim(), phoneDigits(account.phone)];
  world.restaurants.insert({
    ...newRestaurant(account.restaurantName.trim(), restaurantId),
    ownerName: name,
    email,
    phone,
    logo: logo ? storePicture(world, 'logos', logo) : '',
  });
  return world.users.insert({
    restaurantId,
    name,
    email,
    phone,
    role: 'owner',
    staffRole: '',
    kitchenStation: 'kitchen',
    assignedKitchenName: '',
    permissions: [],
    profilePicture: '',
    passwordHash,
    isActive: true,
    registration,
    crew: null,
  });
}

/** A number that was never confirmed is free again: its real holder may want to sign up. */
function forgetUnconfirmed(
  world: World,
  { email, phone }: Pick<Static<typeof NewAccount>, 'email' | 'phone'>,
) {
  for (const user of [findByEmail(world, email), findByPhone(world, phone ?? '')]) {
    if (user?.registration === 'confirming') world.forgetRestaurant(user.restaurantId);
  }
}

async function setPassword(world: World, userId: string, password: string): Promise<void> {
  const passwordHash = await hashPassword(password);
  const user = world.users.everything().find(({ _id }) => _id === userId);
  if (!user) throw wrongCode();
  world.users.patch(user, { passwordHash });
  world.sessions.endAll(userId);
}

/** New accounts and forgotten passwords. Their replies carry their members at the top of the body. */
export const registrationRoutes: RouteDefinition[] = [
  route({
    method: 'POST',
    path: '/auth/register',
    right: 'public',
    // If the reply is lost, the owner signs up again, which must not make a second restaurant.
    remember: true,
    multipart: true,
    body: NewAccount,
    async handle({ world, body, files }) {
      await register(world, body, 'waiting', files.restaurantLogo);
      return new Reply({ message: 'Your account has been submitted for review.' });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/register-otp',
    right: 'public',
    body: Type.Object({
      fullName: FilledText,
      restaurantName: FilledText,
      mobile: Mobile,
      email: Email,
      password: FilledText,
      confirmPassword: FilledText,
    }),
    async handle({ world, body }) {
      if (body.password !== body.confirmPassword) {
        throw invalid('The two passwords differ.');
      }
      const account = { ...body, name: body.fullName, phone: body.mobile };
      const user = await register(world, account, 'confirming');
      world.codes.send('registration', user._id, user._id);
      return new Reply({
        userId: user._id,
        deliveryChannels: { sms: true, email: false, whatsapp: false },
        message: 'We sent a code to your mobile number.',
      });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/verify-registration-otp',
    right: 'public',
    body: Type.Object({ userId: FilledText, otp: FilledText }),
    handle({ world, body }) {
      const userId = world.codes.redeem('registration', body.userId, body.otp);
      const user = world.users.everything().find(({ _id }) => _id === userId);
      if (!user) throw wrongCode();
      world.users.patch(user, { registration: 'waiting' });
      return new Reply({ message: 'Your account has been submitted for review.' });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/resend-otp',
    right: 'public',
    body: Type.Object({
      userId: Type.Optional(Type.String()),
      challengeId: Type.Optional(Type.String()),
      type: OneOf('registration', 'forgot_password'),
    }),
    handle({ world, body }) {
      const code = world.codes.find(body.type, body.challengeId || body.userId || '');
      if (!code) throw invalid('Please begin again: this request is too old.');
      world.codes.send(body.type, code.userId, code.id);
      return new Reply({ message: 'We sent a new code.' });
    },
  }),

  route({
    method: 'POST',
    path: '/auth/forgot-password',
    right: 'public',
    body: Type.Object({ email: Email }),
    handle({ world, body }) {
      const user = findByEmail(world, body.email);
      if (user) world.codes.allowReset(user._id, true);
      return new Reply({
        message: 'If this address has an account, a link to a new password is on its way.',
      });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/forgot-password-otp',
    right: 'public',
    body: Type.Object({ identifier: Mobile }),
    handle({ world, body }) {
      const { id } = world.codes.send('forgot_password', findByPhone(world, body.identifier)?._id);
      return new Reply({
        challengeId: id,
        message: 'If this number has an account, a code was sent to it.',
      });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/verify-forgot-password-otp',
    right: 'public',
    body: Type.Object({ challengeId: FilledText, otp: FilledText }),
    handle({ world, body }) {
      const userId = world.codes.redeem('forgot_password', body.challengeId, body.otp);
      if (!userId) throw wrongCode();
      return new Reply({ resetToken: world.codes.allowReset(userId, false) });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/reset-password-otp',
    right: 'public',
    body: Type.Object({ resetToken: FilledText, newPassword: FilledText }),
    async handle({ world, body }) {
      const userId = world.codes.redeem('reset', body.resetToken, body.resetToken);
      if (!userId) throw wrongCode();
      await setPassword(world, userId, body.newPassword);
      return new Reply({ message: 'Your new password is set. Please sign in.' });
    },
  }),
  route({
    method: 'POST',
    path: '/auth/firebase/password-reset-verify',
    right: 'public',
    handle() {
      // A real server takes the phone number from the verified proof only, never from the body.
      throw invalid('Phone verification is not available here.');
    },
  }),
];
