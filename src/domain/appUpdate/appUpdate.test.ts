/*
 * Checks the update from the server's answer to the opened installer. The platform is a sandbox
 * whose answers a test sets and whose calls it counts, and `axios.get` is replaced, so no real
 * server is asked. The first tests feed payloads, build numbers and times straight to the
 * functions beneath. The later ones go through the store, where a check has to come first because
 * `installUpdate` takes its build from the decision. The store is reset before each test, but the
 * run kept beside it ends only with its own promise, so tests wait for their installs.
 */
import axios from 'axios';
import { files } from '@/platform/files';
import { installer } from '@/platform/installer';
import { sandbox } from '@/platform/sandbox';
import type { DownloadOptions } from '@/platform/types';
import { configureApiBaseURL } from '@/server/http/baseUrl';
import { type ApkDownloadProgress, apkDestUri, startApkDownload, validateApkFile } from './apkDownload';
import {
  checkForUpdate,
  continueAllowedInstall,
  installUpdate,
  putOffUpdate,
  useAppUpdateStore,
} from './appUpdateStore';
import { isDismissedForVersion, recordDismiss, setLastCheckAt, shouldRunResumeCheck } from './checkTimes';
import { evaluateUpdateDecision } from './decision';
import { fetchRemoteAppVersion, normalizePayload } from './remoteVersion';

const url = 'https://tavolex.test/app.apk';
const base = 'https://api.tavolex.test/api';
const HOUR = 3_600_000;

/**
 * The defaults make a valid payload, and the given fields win over them.
 */
const version = (payload: object) =>
  normalizePayload({ latestVersionCode: 999, apkUrl: url, ...payload }, base)!;

/** The server's answer to the next checks. */
const publish = (data: unknown) => jest.spyOn(axios, 'get').mockResolvedValue({ data });
const loseLine = () => jest.spyOn(axios, 'get').mockRejectedValue(new Error('Network Error'));

const callsOf = (name: string) => sandbox.calls.filter((call) => call.name === name).length;

beforeEach(() => {
  // `setImmediate` stays real because tests wait on it to let pending promises run; faked, it
  // would never fire here, as nobody moves the clock.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'Date'] });
  sandbox.reset();
  sandbox.set('installer.available', true);
  sandbox.set('files.download', new Uint8Array(300));
  useAppUpdateStore.setState(useAppUpdateStore.getInitialState(), true);
});

afterEach(() => jest.useRealTimers());

describe('what the server publishes', () => {
  test('is read from whichever field holds it', () => {
    // A zero code is passed over for `versionCode`, which is cut to a whole number; the notes
    // become a list, and the missing name is made from the code.
    const found = {
      latestVersionCode: 0,
      versionCode: '215.9',
      downloadUrl: ` ${url} `,
      releaseNotes: ' Faster ',
    };
    expect(normalizePayload(found, base)).toMatchObject({
      latestVersionCode: 215,
      latestVersionName: 'build 215',
      minimumSupportedVersion: 1,
      forceUpdate: false,
      apkUrl: url,
      releaseNotes: ['Faster'],
    });
    expect(version({ latestVersionName: '', version: '3.0' }).latestVersionName).toBe('build 999');
    expect(version({ releaseDate: '2027-01-02T10:00:00Z', apkSha256: 'ABC' })).toMatchObject({
      releaseDate: '2027-01-02',
      apkSha256: 'abc',
    });
  });

  // Text counts by its word: 'No' and '0' would be true to JavaScript, yet they force nobody.
  test.each([false, 0, null, undefined, '', '0', 'false', 'No'])('%p forces nobody', (forceUpdate) => {
    expect(version({ forceUpdate }).forceUpdate).toBe(false);
    expect(version({ forceUpdate: 'true' }).forceUpdate).toBe(true);
  });

  test('a package comes encrypted wherever the server does', () => {
    const plain = { latestVersionCode: 999, apkUrl: 'http://tavolex.test/app.apk' };
    expect(normalizePayload(plain, base)).toBeNull();
    expect(normalizePayload(plain, 'http://192.168.1.5:4000/api')).not.toBeNull();
    expect(normalizePayload({ ...plain, apkUrl: 'file:///sdcard/app.apk' }, 'http://x/api')).toBeNull();
  });

  test('a web page and a dead line are no answer', async () => {
    configureApiBaseURL(base);
    // Here the payload is wrapped in a `data` field of its own; other tests send it bare, and both
    // are read.
    publish({ data: { latestVersionCode: 999, apkUrl: url } });
    expect((await fetchRemoteAppVersion())?.latestVersionCode).toBe(999);
    publish('<html>');
    expect(await fetchRemoteAppVersion()).toBeNull();
    loseLine();
    expect(await fetchRemoteAppVersion()).toBeNull();
  });
});

// With build 120 published, a minimum of 110 forces build 100, while 90 doesn't, so that row gets
// its reason from the flag. A build that is already the latest is left alone even with the flag,
// and so is one whose code is 0.
test.each([
  [100, {}, 'optional'],
  [100, { minimumSupportedVersion: 110 }, 'below_minimum'],
  [100, { minimumSupportedVersion: 90, forceUpdate: true }, 'critical_flag'],
  [120, { forceUpdate: true }, 'none'],
  [0, { forceUpdate: true }, 'none'],
])('build %i and %j: %s', (localCode, payload, expected) => {
  const decision = evaluateUpdateDecision(version({ latestVersionCode: 120, ...payload }), localCode);
  expect(decision.kind === 'force' ? decision.reason : decision.kind).toBe(expected);
});

test('what was put off stays quiet for a day, for this build alone', async () => {
  const now = 1_800_000_000_000;
  await recordDismiss(215, now);
  // The quiet time ends at exactly 24 hours: one millisecond earlier the build is still put off.
  expect(await isDismissedForVersion(215, now + 24 * HOUR - 1)).toBe(true);
  expect(await isDismissedForVersion(215, now + 24 * HOUR)).toBe(false);
  expect(await isDismissedForVersion(216, now)).toBe(false);

  expect(await shouldRunResumeCheck(now)).toBe(true);
  await setLastCheckAt(now);
  expect(await shouldRunResumeCheck(now + HOUR / 6 - 1)).toBe(false);
  expect(await shouldRunResumeCheck(now + HOUR / 6)).toBe(true);
});

describe('a package', () => {
  const reports: ApkDownloadProgress[] = [];
  const start = (expected: { expectedBytes?: number; expectedSha256?: string } = {}) => {
    reports.length = 0;
    return startApkDownload({
      url,
      versionCode: 999,
      ...expected,
      onProgress: (report) => reports.push(report),
    });
  };

  test('may differ from its announced size by a little, and by no more', async () => {
    const uri = await start().result;
    expect(await validateApkFile(uri, undefined, 300 + 4_096)).toEqual({ ok: true });
    expect(await validateApkFile(uri, undefined, 300 + 4_097)).toMatchObject({ ok: false });
    expect(await validateApkFile('file:///cache/none.apk')).toEqual({
      ok: false,
      message: 'APK file not found',
    });
  });

  test('that is there already and whole is not fetched again', async () => {
    await start().result;
    await start({ expectedBytes: 300 }).result;
    expect(reports.map(({ phase, progressPct }) => [phase, progressPct])).toEqual([['completed', 100]]);
    await expect(start({ expectedBytes: 300, expectedSha256: 'ab' }).result).rejects.toThrow('checksum');
    // These are the first and the third call: the wrong checksum rejects the stored file, which is
    // fetched again and fails again.
    expect(callsOf('files.download')).toBe(2);
  });

  test('says nothing of its progress while it is paused', async () => {
    let finish: (bytes: Uint8Array) => void = () => {};
    let progress: DownloadOptions['onProgress'];
    sandbox.set('files.download', (_: string, options: DownloadOptions) => {
      progress = options.onProgress;
      return new Promise((resolve) => {
        finish = resolve;
      });
    });
    const { controller, result } = start();
    // Lets the run remove the old file and begin the transfer; before that, `pause` does nothing.
    await new Promise(setImmediate);
    // No total is known, so this shows 5. The 150 of 300 bytes below are only remembered, and
    // resuming reports them as 50.
    progress?.(10, 0);
    await controller.pause();
    progress?.(150, 300);
    await controller.resume();
    finish(new Uint8Array(300));
    await result;
    expect(reports.map(({ phase, progressPct }) => `${phase} ${progressPct}`)).toEqual([
      'downloading 0',
      'downloading 5',
      'paused 5',
      'downloading 50',
      'downloading 100',
      'completed 100',
    ]);
  });
});

describe('a check', () => {
  const force = { latestVersionCode: 999, apkUrl: url, forceUpdate: true };

  test('that hears nothing lifts a forced update', async () => {
    publish(force);
    expect(await checkForUpdate('forced')).toMatchObject({ status: 'available', kind: 'force' });
    expect(useAppUpdateStore.getState().isForceInEffect).toBe(true);
    // The decision stays and just the demand goes, so a silent server shuts nobody out.
    loseLine();
    expect(await checkForUpdate('forced')).toEqual({ status: 'unavailable' });
    expect(useAppUpdateStore.getState()).toMatchObject({ isForceInEffect: false, checking: false });
  });

  test('brings back what was put off only when somebody asks for it', async () => {
    publish({ ...force, forceUpdate: false });
    await checkForUpdate('forced');
    await putOffUpdate();
    // Moves the last check far back; otherwise the resume check would be skipped as too early, and
    // the dismissal would not be tested.
    await setLastCheckAt(1);
    expect(await checkForUpdate('resume')).toEqual({ status: 'skipped' });
    expect(await checkForUpdate('forced')).toMatchObject({ status: 'available', kind: 'optional' });
  });

  test('a store build asks nobody', async () => {
    sandbox.set('appInfo.channel', 'play');
    const asked = publish(force);
    // An existing spy is handed back together with its calls from earlier tests, which must not
    // count here.
    asked.mockClear();
    expect(await checkForUpdate('forced')).toEqual({ status: 'skipped' });
    expect(asked).not.toHaveBeenCalled();
  });

  describe('that finds a package which the user has to allow', () => {
    beforeEach(() => {
      // With the size announced, a later run can use the downloaded file again.
      publish({ ...force, apkBytes: 300 });
      sandbox.set('installer.canInstallPackages', false);
    });

    test('leads to one installer when he comes back', async () => {
      let isContinued: Promise<void> | undefined;
      jest.spyOn(installer, 'openInstallPermissionSettings').mockImplementationOnce(async () => {
        sandbox.set('installer.canInstallPackages', true);
        // The app may be in front before the system's page has answered.
        isContinued = continueAllowedInstall();
        // `isContinued` must not be awaited here: it waits for the run, which itself waits for
        // this page to answer.
        await new Promise(setImmediate);
      });
      await checkForUpdate('forced');
      await installUpdate();
      await isContinued;
      // The run that opened the installer has cleared the waiting build, so this call ends without
      // a second one.
      await continueAllowedInstall();
      expect(callsOf('installer.installApk')).toBe(1);
    });

    test('leads there also when the system has ended the app', async () => {
      await checkForUpdate('forced');
      await installUpdate();
      // Only the store's memory is lost. The waiting build and the file are still stored, and the
      // next check brings the decision back.
      useAppUpdateStore.setState(useAppUpdateStore.getInitialState(), true);
      sandbox.set('installer.canInstallPackages', true);
      await checkForUpdate('forced');
      await continueAllowedInstall();
      expect([callsOf('files.download'), callsOf('installer.installApk')]).toEqual([1, 1]);
    });
  });

  test.each([
    ['withdrawn', 1, 'none'],
    ['replaced', 1000, 'force'],
  ])('a build that is %s while it is loaded is not installed', async (_how, latestVersionCode, kind) => {
    publish(force);
    await checkForUpdate('forced');
    const installed = installUpdate();
    // The run has started but hasn't yet asked again whether the build is offered, so it gets this
    // answer.
    publish({ ...force, latestVersionCode });
    await installed;
    expect(callsOf('installer.installApk')).toBe(0);
    expect(useAppUpdateStore.getState()).toMatchObject({
      decision: { kind },
      download: { phase: 'idle' },
      busy: false,
    });
  });

  test('two taps install once, and each later one opens the installer again', async () => {
    publish({ ...force, apkBytes: 300 });
    await checkForUpdate('forced');
    await Promise.all([installUpdate(), installUpdate()]);
    expect([callsOf('files.download'), callsOf('installer.installApk')]).toEqual([1, 1]);
    // The joined run is over, so this begins a new one, which finds the whole file and needs no
    // download.
    await installUpdate();
    expect([callsOf('files.download'), callsOf('installer.installApk')]).toEqual([1, 2]);
    expect((await files.info(apkDestUri(999))).exists).toBe(true);
  });
});
