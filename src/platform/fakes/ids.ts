/*
 * Gives tests real random values and SHA-256 digests from Node's crypto, noting the hash calls.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { base64Decode, base64Encode } from '../base64';
import { sandbox } from '../sandbox';
import type { Ids } from '../types';
import { files } from './files';

const sha256 = (data: string | Uint8Array) => createHash('sha256').update(data).digest('hex');

export const ids: Ids = {
  uuid: () => randomUUID(),
  randomBytes: (count) => new Uint8Array(randomBytes(count)),
  async sha256Hex(text) {
    sandbox.record('ids.sha256Hex', text);
    return sha256(text);
  },
  async sha256File(uri) {
    sandbox.record('ids.sha256File', uri);
    // Reads through the fake files, so this also notes `files.readBytes` and rejects when the file
    // is absent.
    return sha256(await files.readBytes(uri));
  },
  base64Encode,
  base64Decode,
};
