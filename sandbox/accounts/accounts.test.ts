import { mainRestaurantId, seedId } from '../core/seeding';
import { minuteMs } from '../core/time';
import { type Bench, openBench } from '../testing/bench';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const signIn = (email: string, password: string) => bench.nobody.post('/auth/login', { email, password });
const refresh = (refreshToken: string) => bench.nobody.post('/auth/refresh', { refreshToken });
const me = (accessToken: string) =>
  bench.nobody.send('GET', '/auth/me', undefined, { authorization: `Bearer ${accessToken}` });
const passTime = (advanceMs: number) => bench.nobody.post('/__sandbox/clock', { advanceMs });
const codes = async () => (await bench.nobody.get('/__sandbox/codes')).body.data;

test.each([
  ['an owner', 'Owner@Chandanvela.test ', 'Sandbox#1', 200],
  ['a password that ends in a blank', 'asha@example.test', 'Sandbox#5 ', 200],
  ['the same without its blank', 'asha@example.test', 'Sandbox#5', 400],
  ['a cook by number', '+91 90000 00207', 'Sandbox#7', 200],
  ['an owner by number', '9000000201', 'Sandbox#1', 400],
  ['an account that is switched off', '9000000209', 'Sandbox#9', 403],
  ['a switched-off account with a wrong password', '9000000209', 'wrong', 400],
  ['nobody', 'nobody@example.test', 'Sandbox#1', 400],
])('signing in: %s', async (_who, email, password, status) => {
  const answer = await signIn(email, password);
  expect(answer.status).toBe(status);
  if (status === 400) expect(answer.body.message).toBe('E-mail or password is wrong.');
});

describe('a session', () => {
  let first: { accessToken: string; refreshToken: string };
  beforeEach(async () => {
    first = (await signIn('owner@chandanvela.test', 'Sandbox#1')).body.data;
  });

  test('survives a lost refresh reply, for a minute', async () => {
    const { data: second } = (await refresh(first.refreshToken)).body;
    expect((await refresh(first.refreshToken)).body.data).toEqual(second);
    expect((await me(second.accessToken)).status).toBe(200);
    await passTime(61_000);
    expect((await refresh(first.refreshToken)).body.code).toBe('REFRESH_INVALID');
    expect((await refresh(second.refreshToken)).status).toBe(200);
  });

  test.each([
    ['access', ({ accessToken }: typeof first) => me(accessToken)],
    ['refresh', ({ refreshToken }: typeof first) => refresh(refreshToken)],
  ])(
    'survives hours without a line after each lost reply, until its new %s token is used',
    async (_, use) => {
      const { data: lost } = (await refresh(first.refreshToken)).body;
      await passTime(180 * minuteMs);
      await refresh(first.refreshToken);
      await passTime(180 * minuteMs);
      const { data: second } = (await refresh(first.refreshToken)).body;
      expect((await refresh(lost.refreshToken)).body.code).toBe('REFRESH_INVALID');
      expect((await use(second)).status).toBe(200);
      await passTime(61_000);
      expect((await refresh(first.refreshToken)).body.code).toBe('REFRESH_INVALID');
      expect((await refresh(second.refreshToken)).status).toBe(200);
    },
  );

  test('survives several replies that were lost one after another', async () => {
    const { data: second } = (await refresh(first.refreshToken)).body;
    const { data: third } = (await refresh(second.refreshToken)).body;
    expect((await refresh(first.refreshToken)).body.data).toEqual(third);
  });

  test('tells why an access token is refused', async () => {
    expect((await bench.nobody.get('/auth/me')).body.code).toBe('ACCESS_TOKEN_REQUIRED');
    const [header, , signature] = first.accessToken.split('.');
    const forged = Buffer.from(JSON.stringify({ sid: 'x', exp: 9e9 })).toString('base64url');
    expect((await me(`${header}.${forged}.${signature}`)).body.code).toBe('INVALID_TOKEN');

    const user = { userId: seedId('users', 1) };
    await bench.nobody.post('/__sandbox/session', { ...user, revoke: 'access' });
    expect((await me(first.accessToken)).body.code).toBe('TOKEN_EXPIRED');
    const { data: second } = (await refresh(first.refreshToken)).body;
    expect((await me(second.accessToken)).status).toBe(200);
    await passTime(15 * minuteMs);
    expect((await me(second.accessToken)).body.code).toBe('TOKEN_EXPIRED');
    await bench.nobody.post('/__sandbox/session', { ...user, revoke: 'all' });
    expect((await me(second.accessToken)).body.code).toBe('SESSION_INVALIDATED');
    expect((await refresh(second.refreshToken)).body.code).toBe('TOKEN_REVOKED');
  });

  test('ends at sign-out, with an expired token too, and its push token goes', async () => {
    const { id: sessionId } = bench.world.sessions.ofUser(seedId('users', 1))[0]!;
    const binding = { token: 'push-1', platform: 'android', userId: seedId('users', 1), sessionId };
    bench.world.pushBindings.insert({ ...binding, restaurantId: mainRestaurantId });
    // The device never gets the reply.
    await refresh(first.refreshToken);
    await passTime(15 * minuteMs);
    const headers = { authorization: `Bearer ${first.accessToken}` };
    expect((await bench.nobody.post('/auth/logout', {}, headers)).status).toBe(200);
    expect((await refresh(first.refreshToken)).body.code).toBe('TOKEN_REVOKED');
    expect(bench.world.pushBindings.everything()).toEqual([]);
  });

  test('is the only one left after a new password', async () => {
    const { data: other } = (await signIn('owner@chandanvela.test', 'Sandbox#1')).body;
    const change = (currentPassword: string) =>
      bench.nobody.put(
        '/auth/password',
        { currentPassword, newPassword: ' new one ' },
        { authorization: `Bearer ${first.accessToken}` },
      );
    expect((await change('Sandbox#2')).status).toBe(400);
    const { data: renewed } = (await change('Sandbox#1')).body;
    expect((await me(renewed.accessToken)).status).toBe(200);
    expect((await me(other.accessToken)).body.code).toBe('SESSION_INVALIDATED');
    expect((await signIn('owner@chandanvela.test', ' new one ')).status).toBe(200);
  });

  test('ends when the account is switched off', async () => {
    await bench.nobody.patch(`/__sandbox/data/users/${seedId('users', 1)}`, { isActive: false });
    expect((await refresh(first.refreshToken)).body.code).toBe('TOKEN_REVOKED');
    expect((await me(first.accessToken)).body.code).toBe('SESSION_INVALIDATED');
  });
});

test('a new restaurant waits for its approval and begins empty', async () => {
  const account = {
    name: 'Ravi',
    email: 'ravi@example.test',
    password: 'secret',
    restaurantName: 'Kokum Tree',
  };
  expect((await bench.nobody.post('/auth/register', account)).status).toBe(200);
  expect((await bench.nobody.post('/auth/register', account)).status).toBe(409);
  expect((await signIn(account.email, account.password)).status).toBe(403);
  await bench.nobody.post('/__sandbox/approve', { email: account.email });
  const { data } = (await signIn(account.email, account.password)).body;
  expect(data.user).toMatchObject({ role: 'owner', restaurant: { name: 'Kokum Tree', ownerName: 'Ravi' } });
  const headers = { authorization: `Bearer ${data.accessToken}` };
  expect((await bench.nobody.send('GET', '/menu', undefined, headers)).body.data).toEqual([]);
});

test('registering by code: five tries, and a number that was never confirmed stays free', async () => {
  const account = {
    fullName: 'Ravi',
    restaurantName: 'Kokum Tree',
    mobile: '9000000777',
    email: 'ravi@example.test',
    password: 'secret',
    confirmPassword: 'secret',
  };
  const register = async () => (await bench.nobody.post('/auth/register-otp', account)).body.userId;
  const verify = async (userId: string, otp: string) =>
    (await bench.nobody.post('/auth/verify-registration-otp', { userId, otp })).status;

  const lost = await register();
  const [{ code: lostCode }] = await codes();
  for (let tries = 0; tries < 5; tries += 1) expect(await verify(lost, 'wrong')).toBe(400);
  expect(await verify(lost, lostCode)).toBe(400);

  const userId = await register();
  const resend = { userId, type: 'registration', otpDelivery: 'server_sms' };
  const oldCode = (await codes()).at(-1).code;
  await bench.nobody.post('/auth/resend-otp', resend);
  const newCode = (await codes()).at(-1).code;
  if (oldCode !== newCode) expect(await verify(userId, oldCode)).toBe(400);
  expect(await verify(userId, newCode)).toBe(200);
  expect((await signIn(account.email, account.password)).status).toBe(403);
  expect((await bench.nobody.post('/auth/register-otp', account)).status).toBe(409);
});

test('a forgotten password: one new one for each code, and nobody learns who has an account', async () => {
  const ask = async (identifier: string) =>
    (await bench.nobody.post('/auth/forgot-password-otp', { identifier })).body;
  const unknown = await ask('9000000666');
  const known = await ask('9000000204');
  expect({ ...unknown, challengeId: '' }).toEqual({ ...known, challengeId: '' });
  const [sent, ...others] = await codes();
  expect(others).toEqual([]);

  const { data: session } = (await signIn('manager@chandanvela.test', 'Sandbox#4')).body;
  const { challengeId } = known;
  const { resetToken } = (
    await bench.nobody.post('/auth/verify-forgot-password-otp', { challengeId, otp: sent.code })
  ).body;
  const reset = (newPassword: string) =>
    bench.nobody.post('/auth/reset-password-otp', { resetToken, newPassword });
  expect((await reset('first')).status).toBe(200);
  expect((await reset('second')).status).toBe(400);
  expect((await signIn('manager@chandanvela.test', 'first')).status).toBe(200);
  expect((await me(session.accessToken)).body.code).toBe('SESSION_INVALIDATED');
});

test('an owner who leaves takes the restaurant and its accounts along', async () => {
  const owner = bench.as(1);
  const waiter = bench.as(6);
  expect((await owner.delete('/auth/me', { password: 'Sandbox#1' })).status).toBe(400);
  expect((await owner.delete('/auth/me', { confirmDelete: 'DELETE', password: 'x' })).status).toBe(400);
  expect((await owner.delete('/auth/me', { confirmDelete: 'DELETE', password: 'Sandbox#1' })).status).toBe(
    200,
  );
  expect((await waiter.get('/menu')).status).toBe(401);
  expect((await signIn('waiter@chandanvela.test', 'Sandbox#6')).status).toBe(400);
  expect((await bench.as(10).get('/menu')).status).toBe(200);
});

test('a profile picture is kept under a name of the server', async () => {
  const png = Buffer.from('\x89PNG\r\n\x1a\n rest', 'latin1');
  const form = (fileName: string, bytes: Buffer) =>
    Buffer.concat([
      Buffer.from(
        `--b\r\nContent-Disposition: form-data; name="name"\r\n\r\nMeera S.\r\n--b\r\nContent-Disposition: form-data; name="profilePicture"; filename="${fileName}"\r\nContent-Type: image/png\r\n\r\n`,
      ),
      bytes,
      Buffer.from('\r\n--b--\r\n'),
    ]);
  const put = (payload: Buffer) =>
    bench.as(1).send('PUT', '/auth/profile', payload, { 'content-type': 'multipart/form-data; boundary=b' });
  const { data } = (await put(form('../../evil.html', png))).body;
  expect(data).toMatchObject({ name: 'Meera S.', email: 'owner@chandanvela.test' });
  expect(data.profilePicture).toMatch(/^\/uploads\/people\/[0-9a-f-]{36}\.png$/);
  const picture = await bench.app.inject({ url: data.profilePicture, headers: { range: 'bytes=1-3' } });
  expect([picture.statusCode, picture.payload]).toEqual([206, 'PNG']);
  expect((await put(form('photo.png', Buffer.from('<html>')))).status).toBe(400);
});
