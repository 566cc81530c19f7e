/*
 * Keeps files as bytes in a sandbox memory keyed by URI, and notes most calls so that tests can
 * check them. Reads, writes, copies and downloads share that memory, so a file written by one
 * method is found by the others.
 */
import { base64Decode, base64Encode } from '../base64';
import { sandbox } from '../sandbox';
import type { DownloadOptions, Files } from '../types';

const contents = sandbox.memory<Uint8Array<ArrayBuffer>>('files');

const SHARED_DIR = 'file:///cache/shared/';

function read(uri: string) {
  const bytes = contents.get(uri);
  // Reading, copying or encoding an absent file rejects, whereas `info` answers size 0 and
  // `remove` does nothing.
  if (!bytes) throw new Error(`No such file: ${uri}`);
  return bytes;
}

/**
 * Files live in memory. A download writes the bytes that `sandbox.set('files.download', bytes)` names; a test that wants
 * to act in its middle sets a function (url, options) → promise of bytes instead.
 */
export const files: Files = {
  cacheDir: 'file:///cache/',
  sharedDir: () => SHARED_DIR,
  async clearSharedDir() {
    for (const uri of contents.keys()) if (uri.startsWith(SHARED_DIR)) contents.delete(uri);
  },
  async info(uri) {
    sandbox.record('files.info', uri);
    return { exists: contents.has(uri), size: contents.get(uri)?.length ?? 0 };
  },
  async copy(from, to) {
    sandbox.record('files.copy', from, to);
    // Both URIs then share one byte array; a later write to either replaces its entry and leaves
    // the other alone.
    contents.set(to, read(from));
  },
  async readBytes(uri) {
    sandbox.record('files.readBytes', uri);
    return read(uri);
  },
  async readBase64(uri) {
    sandbox.record('files.readBase64', uri);
    return base64Encode(read(uri));
  },
  async writeBase64(uri, text) {
    sandbox.record('files.writeBase64', uri, text);
    contents.set(uri, base64Decode(text));
  },
  async writeText(uri, text) {
    sandbox.record('files.writeText', uri, text);
    contents.set(uri, new Uint8Array(Buffer.from(text)));
  },
  async remove(uri) {
    sandbox.record('files.remove', uri);
    contents.delete(uri);
  },
  download(url, uri, options = {}) {
    async function transfer() {
      sandbox.record('files.download', url, uri);
      const source = sandbox.read<
        | Uint8Array<ArrayBuffer>
        | ((url: string, options: DownloadOptions) => Promise<Uint8Array<ArrayBuffer>>)
      >('files.download', new Uint8Array());
      // Plain bytes are not awaited, so progress is reported and the file stored before `download`
      // returns. A function is awaited and must report its own progress.
      const bytes = typeof source === 'function' ? await source(url, options) : source;
      if (typeof source !== 'function') options.onProgress?.(bytes.length, bytes.length);
      contents.set(uri, bytes);
      return uri;
    }
    // Pausing and resuming are only noted; they don't hold the transfer.
    return {
      result: transfer(),
      pause: async () => sandbox.record('files.pause'),
      resume: async () => sandbox.record('files.resume'),
    };
  },
};
