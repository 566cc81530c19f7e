import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { AndroidConfig, type ConfigPlugin, withAndroidManifest, withDangerousMod } from 'expo/config-plugins';

const NAME = 'no_device_transfer';

const PLACES = ['root', 'file', 'database', 'sharedpref'];
const EXCLUDED = [...PLACES, ...PLACES.map((place) => `device_${place}`), 'external'];

const RULES = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
  <device-transfer>
${EXCLUDED.map((domain) => `    <exclude domain="${domain}" path="."/>`).join('\n')}
  </device-transfer>
</data-extraction-rules>
`;

/**
 * A tablet that Android sets up from the old one begins without its data. Since Android 12, `allowBackup` no longer sees
 * to that, and two tablets with one device id would both print a guest's order.
 */
export const withoutDeviceTransfer: ConfigPlugin = (config) =>
  withDangerousMod(
    withAndroidManifest(config, (project) => {
      const application = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
      application.$['android:dataExtractionRules'] = `@xml/${NAME}`;
      return project;
    }),
    [
      'android',
      (project) => {
        const folder = path.join(project.modRequest.platformProjectRoot, 'app/src/main/res/xml');
        mkdirSync(folder, { recursive: true });
        writeFileSync(path.join(folder, `${NAME}.xml`), RULES);
        return project;
      },
    ],
  );
