import { type ConfigPlugin, withAppBuildGradle } from 'expo/config-plugins';

const APPLY = "apply from: '../../plugins/releaseSigning.gradle'";

/** What the project template does: its key is the same in every project, so anybody could make an update of the app. */
const TEMPLATE_KEY = /(\n {8}release \{\n)[^}]*?signingConfig signingConfigs\.debug\n/;

/** Signs releases with the owner's key instead. */
export const withReleaseSigning: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (project) => {
    const { contents } = project.modResults;
    if (contents.includes(APPLY)) return project;
    if (!TEMPLATE_KEY.test(contents))
      throw new Error('The template signs releases in a new way: look at it again');
    project.modResults.contents = `${contents.replace(TEMPLATE_KEY, '$1')}\n${APPLY}\n`;
    return project;
  });
