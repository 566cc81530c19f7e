const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');

const metro = getDefaultConfig(__dirname);

// The app's configuration is packed into a module that Metro caches without looking at it: a build with another server
// address would keep the first one.
metro.cacheVersion = JSON.stringify(getConfig(__dirname).exp);

module.exports = metro;
