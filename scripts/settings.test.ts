/*
 * Holds the rules for releases to exact results: which settings stop one, which arguments make
 * one, and which settings count as samples.
 */
import { isRelease, releaseFaults, sampleSettings } from './settings';

const good = { APP_VERSION_CODE: '217', APP_API_URL: 'https://pos.example' };

test('a release stops for what nobody could use', () => {
  expect(releaseFaults(good)).toEqual([]);
  expect(releaseFaults({ ...good, APP_CHANNEL: 'play' })).toEqual([]);
  expect(releaseFaults({})).toEqual([
    'Set APP_VERSION_CODE: a whole number above that of the last release.',
    "Set APP_API_URL: your server's address.",
  ]);
  // Everything is set here, but wrongly, so the other branches answer. The faults must come in the
  // order of the checks in releaseFaults.
  const odd = {
    APP_VERSION_CODE: '2.4',
    APP_API_URL: 'http://pos.example',
    APP_ORDERING_SITE: 'order.example',
    APP_CHANNEL: 'beta',
  };
  expect(releaseFaults(odd)).toEqual([
    'APP_VERSION_CODE must be a whole number, and "2.4" is none.',
    'APP_API_URL must begin with "https://", and "http://pos.example" doesn\'t.',
    'APP_ORDERING_SITE must begin with "https://", and "order.example" doesn\'t.',
    'APP_CHANNEL must be "sideload" or "play", and "beta" is neither.',
  ]);
});

test('only a release does', () => {
  const releases = [
    ['--variant', 'release'],
    ['--variant=storeRelease', '--device'],
    ['--variant', 'debug'],
    [],
  ];
  // "storeRelease" counts because the pattern allows letters before "release" and ignores case;
  // without "--variant" nothing matches.
  expect(releases.map(isRelease)).toEqual([true, true, false, false]);
});

test('settings that were never made are named', () => {
  // The blank APP_WEBSITE is trimmed to nothing and counts as unset.
  expect(sampleSettings({ APP_ORDERING_SITE: 'https://order.cafe.example', APP_WEBSITE: ' ' })).toEqual([
    'APP_WEBSITE',
    'APP_DOWNLOAD_PAGE',
    'APP_SUPPORT_EMAIL',
    'APP_SUPPORT_PHONES',
  ]);
});
