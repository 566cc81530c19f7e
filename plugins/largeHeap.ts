import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

/** An update's package is in memory while its digest is taken: more than a cheap tablet gives an app that doesn't ask. */
export const withLargeHeap: ConfigPlugin = (config) =>
  withAndroidManifest(config, (project) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
    application.$['android:largeHeap'] = 'true';
    return project;
  });
