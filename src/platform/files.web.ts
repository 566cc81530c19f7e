/*
 * Implements the file operations in a browser, keeping blobs under cache URIs instead of files on
 * a disk. Writes, copies and finished downloads all pass through `write`, which accepts cache URIs
 * only. A download reads its response piece by piece and can be held between pieces.
 */
import { base64Decode, base64Encode } from './base64';
import { CACHE_DIR, cachedBlobs, readBlob } from './browserBlobs';
import type { Files } from './types';

const readBytes = async (uri: string) => new Uint8Array(await (await readBlob(uri)).arrayBuffer());

function write(uri: string, blob: Blob) {
  if (!uri.startsWith(CACHE_DIR)) throw new Error(`Not in the cache folder: ${uri}`);
  cachedBlobs.set(uri, blob);
}

const SHARED_DIR = `${CACHE_DIR}shared/`;

export const files: Files = {
  cacheDir: CACHE_DIR,
  sharedDir: () => SHARED_DIR,
  async clearSharedDir() {
    for (const uri of cachedBlobs.keys()) if (uri.startsWith(SHARED_DIR)) cachedBlobs.delete(uri);
  },
  async info(uri) {
    // Only cache URIs can be reported as absent; any other is read to learn its size.
    if (uri.startsWith(CACHE_DIR) && !cachedBlobs.has(uri)) return { exists: false, size: 0 };
    return { exists: true, size: (await readBlob(uri)).size };
  },
  copy: async (from, to) => write(to, await readBlob(from)),
  readBytes,
  readBase64: async (uri) => base64Encode(await readBytes(uri)),
  writeBase64: async (uri, text) => write(uri, new Blob([base64Decode(text)])),
  writeText: async (uri, text) => write(uri, new Blob([text])),
  async remove(uri) {
    cachedBlobs.delete(uri);
  },
  download(url, uri, { onProgress } = {}) {
    // A gate the transfer waits at: resolved while running, replaced by a pending promise on
    // pause.
    let running = Promise.resolve();
    let release: (() => void) | null = null;

    async function transfer() {
      const response = await fetch(url, { cache: 'no-store' });
      if (!response.ok) throw new Error(`HTTP ${response.status}`);
      // A missing or unreadable length becomes 0, so progress then has no known total.
      const expected = Number(response.headers.get('content-length')) || 0;
      const pieces: Uint8Array<ArrayBuffer>[] = [];
      let written = 0;
      const reader = response.body!.getReader();
      for (;;) {
        const { done, value } = await reader.read();
        // Waits after the read, so a piece that arrives during a pause is held, and so is the end
        // of the file.
        await running;
        if (done) break;
        pieces.push(value);
        written += value.length;
        onProgress?.(written, expected);
      }
      // Stored only once complete; a failed transfer leaves an earlier file at this URI as it was.
      write(uri, new Blob(pieces));
      return uri;
    }

    return {
      result: transfer(),
      async pause() {
        // A second pause would replace `release` and leave the transfer waiting on the first gate
        // forever.
        if (release) return;
        running = new Promise((resolve) => {
          release = resolve;
        });
      },
      async resume() {
        release?.();
        release = null;
      },
    };
  },
};
