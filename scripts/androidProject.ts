import { cpSync, readFileSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import { preparation } from './android';
import { root, run } from './run';
import type { Outcome } from './steps';

const sources = ['package.json', 'app.config.ts', 'buildSettings.ts', 'plugins', 'tsconfig.json', 'assets'];

/**
 * Prepares the Android project as `npm run android` does before each build: in another folder, for it is written beside the
 * sources. The second time it is there already and has to take over what has changed.
 */
export async function checkAndroidProject(folder: string): Promise<Outcome> {
  for (const name of sources) cpSync(path.join(root, name), path.join(folder, name), { recursive: true });
  symlinkSync(path.join(root, 'node_modules'), path.join(folder, 'node_modules'), 'junction');

  const failures: string[] = [];
  for (const APP_VERSION_CODE of ['1001', '1002']) {
    const { ok, output } = await run('expo/bin/cli', preparation, { cwd: folder, env: { APP_VERSION_CODE } });
    if (!ok) return { passed: 0, failures: [output] };
    const build = readFileSync(path.join(folder, 'android/app/build.gradle'), 'utf8');
    if (!build.includes(`versionCode ${APP_VERSION_CODE}\n`))
      failures.push(`The project doesn't take over the version code ${APP_VERSION_CODE}.`);
    const [release = ''] = /^ {8}release \{.*?^ {8}\}/ms.exec(build) ?? [];
    if (!release || release.includes('signingConfigs.debug') || !build.includes('releaseSigning.gradle'))
      failures.push("Releases aren't signed with the owner's key.");
  }
  const main = path.join(folder, 'android/app/src/main');
  const manifest = readFileSync(path.join(main, 'AndroidManifest.xml'), 'utf8');
  const [, rules = ''] = /android:dataExtractionRules="@(\w+\/\w+)"/.exec(manifest) ?? [];
  if (!rules || !readFileSync(path.join(main, `res/${rules}.xml`), 'utf8').includes('<device-transfer>'))
    failures.push("A new tablet takes over the old one's data, and its device id.");
  return { passed: failures.length === 0 ? 1 : 0, failures };
}
