const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');

if (process.argv[2] === 'start' && !process.env.EXPO_PUBLIC_FOLDER)
  console.warn('\nThe app has no server this way. Use "npm run dev": it starts one beside it.\n');

const metro = getDefaultConfig(__dirname);

// The app's configuration is packed into a module that Metro caches without looking at it: a build with another server
// address would keep the first one.
metro.cacheVersion = JSON.stringify(getConfig(__dirname).exp);

/** Parts of the crash reporter for browsers that film the screen and ask for opinions. The app uses neither. */
const UNUSED = /^@sentry-internal\/(replay|feedback)|^\.\/feedback(Async|Sync)\.js$/;

metro.resolver.resolveRequest = (context, name, platform) =>
  UNUSED.test(name) ? { type: 'empty' } : context.resolveRequest(context, name, platform);

module.exports = metro;
