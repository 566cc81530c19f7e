import { createHash } from 'node:crypto';
import { readBuildSettings } from '../../buildSettings';
import { openBench } from '../testing/bench';

test('a published version comes with the true facts of its package, unless others are set', async () => {
  const bench = await openBench();
  const version = async () => (await bench.nobody.get('/app/version?t=1')).body.data;
  const publish = (appVersion: object | null) => bench.nobody.patch('/__sandbox/options', { appVersion });
  const { version: latestVersionName } = readBuildSettings({});
  expect(await version()).toMatchObject({ latestVersionName, apkBytes: expect.any(Number) });
  await publish(null);
  expect((await bench.nobody.get('/app/version')).status).toBe(404);

  await publish({ latestVersionCode: 9 });
  const { apkUrl, ...published } = await version();
  const { rawPayload: bytes } = await bench.app.inject(apkUrl);
  expect(published).toEqual({
    latestVersionCode: 9,
    apkBytes: bytes.length,
    apkSha256: createHash('sha256').update(bytes).digest('hex'),
  });
  await publish({ latestVersionCode: 9, apkSha256: 'wrong' });
  expect(await version()).toMatchObject({ apkSha256: 'wrong' });
});
