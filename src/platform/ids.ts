import * as Crypto from 'expo-crypto';
import { base64Decode, base64Encode } from './base64';
import { files } from './files';
import type { Ids } from './types';

const { SHA256 } = Crypto.CryptoDigestAlgorithm;

export const ids: Ids = {
  uuid() {
    try {
      return Crypto.randomUUID();
    } catch {
      // A browser offers no UUIDs to a page that came over plain http.
      return `${Date.now()}-${Math.random().toString(36).slice(2)}`;
    }
  },
  // Not the library's getRandomBytes: in a development build that one is not random enough for secrets.
  randomBytes: (count) => Crypto.getRandomValues(new Uint8Array(count)),
  sha256Hex: (text) => Crypto.digestStringAsync(SHA256, text),
  async sha256File(uri) {
    const digest = await Crypto.digest(SHA256, await files.readBytes(uri));
    return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
  },
  base64Encode,
  base64Decode,
};
