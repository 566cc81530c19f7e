import { createHash } from 'node:crypto';
import { fixedRandom } from '../core/seeding';
import type { World } from '../core/world';

const random = fixedRandom();
const bytes = Buffer.from(Array.from({ length: 300_000 }, () => Math.floor(random() * 256)));

export const packagePath = '/downloads/app-update.apk';
export const packageFacts = {
  apkSha256: createHash('sha256').update(bytes).digest('hex'),
  apkBytes: bytes.length,
};

/** Stands for an update of the app: enough to download, to resume and to check, and nothing that could be installed. */
export function seedUpdatePackage(world: World): void {
  world.files.set(packagePath, { bytes, mime: 'application/vnd.android.package-archive' });
}
