/*
 * Checks how the server's varying values become the shapes that the session keeps. Picture
 * addresses are tried first, then whole user records, which build on them, then the replies to a
 * sign-in and to a request for the user. The last test merges a new record into the one held
 * before.
 */
import { resolveRemoteMediaUri } from '@/server/http/mediaUrl';
import { normalizeAuthUser, restaurantDisplayFromUser } from './normalizeAuthUser';
import { keepRestaurantSettings, readSignInReply, readUserReply } from './signIn';

const ORIGIN = 'https://api.tavolex.test';

// A path with a leading slash hangs directly on the origin, one without gets `/api/` before it,
// and a path that already begins with `api/` doesn't get it twice.
it.each([
  ['/uploads/x.png', `${ORIGIN}/uploads/x.png`],
  ['uploads/x.png', `${ORIGIN}/api/uploads/x.png`],
  ['/api/uploads/x.png', `${ORIGIN}/api/uploads/x.png`],
  ['api/uploads/x.png', `${ORIGIN}/api/uploads/x.png`],
  ['//cdn.test/x.png', 'https://cdn.test/x.png'],
  ['HTTPS://cdn.test/x.png', 'HTTPS://cdn.test/x.png'],
  ['data:image/png;base64,AA', 'data:image/png;base64,AA'],
  [7, `${ORIGIN}/api/7`],
  ['/', null],
  [' ', null],
  [undefined, null],
])('finds the picture %p', (value, url) => {
  expect(resolveRemoteMediaUri(value)).toBe(url);
});

it('reads a user in whatever shape the server sends it', () => {
  // The blank `staffRole` gives way to `staff_role`, and the restaurant's own logo wins over
  // `tenant_logo`.
  const user = normalizeAuthUser({
    _id: '1',
    profile_image: ['/uploads/p.jpg'],
    staffRole: ' ',
    staff_role: ' COOK ',
    tenant_logo: 'logo.png',
    restaurant: { name: 'Rasoi', logo: { secure_url: 'https://cdn.test/l.png' } },
  });
  expect(user).toMatchObject({
    profilePicture: `${ORIGIN}/uploads/p.jpg`,
    profile_image: ['/uploads/p.jpg'],
    staffRole: 'COOK',
    restaurant: { name: 'Rasoi', logo: 'https://cdn.test/l.png' },
  });
  // A record may pass through twice: the second time, the absolute picture is found first and
  // stays as it is.
  expect(normalizeAuthUser(user)).toEqual(user);
  expect(restaurantDisplayFromUser(user)).toEqual({ name: 'Rasoi', logoUri: 'https://cdn.test/l.png' });

  // A bare id stays untouched, spaces included, until there is a logo to store with it.
  const byId = { restaurant: ' r1 ' };
  expect(normalizeAuthUser(byId).restaurant).toBe(' r1 ');
  expect(normalizeAuthUser({ ...byId, restaurantLogo: 'l.png' }).restaurant).toEqual({
    _id: 'r1',
    logo: `${ORIGIN}/api/l.png`,
  });
});

it.each([
  [
    { data: { accessToken: 'a', refreshToken: 'r', user: { _id: '1' }, permissions: ['x'] } },
    ['a', 'r', ['x']],
  ],
  [{ token: 'a', user: { _id: '1', permissions: ['y'] } }, ['a', null, ['y']]],
  [{ data: { user: { _id: '1' } }, accessToken: 'a', permissions: ['z'] }, ['a', null, ['z']]],
  [{ data: {} }, ['', null, undefined]],
])('reads the sign-in reply %j', (body, expected) => {
  const { accessToken, refreshToken, user } = readSignInReply(body);
  expect([accessToken, refreshToken, user?.permissions]).toEqual(expected);
});

it('keeps settings that a newer record leaves out', () => {
  const previous = normalizeAuthUser({ restaurant: { settings: { old: 1, both: 1 } } });
  const record = readUserReply({
    data: { _id: '1', restaurant: { settings: { both: 2 } } },
    permissions: ['x'],
  });
  // The newer value wins for `both`, while `old` survives from the previous record.
  expect(keepRestaurantSettings(record!, previous)).toMatchObject({
    permissions: ['x'],
    restaurant: { settings: { old: 1, both: 2 } },
  });
  expect(readUserReply({ success: false })).toBeNull();
});
