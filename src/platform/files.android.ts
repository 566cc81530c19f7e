/*
 * Implements the app's file operations on expo-file-system, with URIs as plain strings. The shared
 * folder is made on demand and deleted whole. A download joins several library transfers, split by
 * pauses, into one promise.
 */
import { Directory, EncodingType, File, Paths } from 'expo-file-system';
import type { Files } from './types';

const cacheDir = Paths.cache.uri.replace(/\/*$/, '/');
const sharedDir = `${cacheDir}shared/`;

export const files: Files = {
  cacheDir,
  sharedDir() {
    // `idempotent` lets this run again when the folder exists, and it restores the folder after
    // `clearSharedDir`.
    new Directory(sharedDir).create({ idempotent: true });
    return sharedDir;
  },
  async clearSharedDir() {
    const folder = new Directory(sharedDir);
    if (folder.exists) folder.delete();
  },
  async info(uri) {
    const { exists, size } = new File(uri).info();
    return { exists, size: size ?? 0 };
  },
  copy: (from, to) => new File(from).copy(new File(to), { overwrite: true }),
  readBytes: (uri) => new File(uri).bytes(),
  readBase64: (uri) => new File(uri).base64(),
  async writeBase64(uri, text) {
    new File(uri).write(text, { encoding: EncodingType.Base64 });
  },
  async writeText(uri, text) {
    new File(uri).write(text);
  },
  async remove(uri) {
    const file = new File(uri);
    if (file.exists) file.delete();
  },
  download(url, uri, { onProgress } = {}) {
    const target = new File(uri);
    // A transfer paused before its first byte would otherwise be continued at the end of an older file.
    if (target.exists) target.delete();
    const task = File.createDownloadTask(url, target, {
      headers: { 'Cache-Control': 'no-cache' },
      // A negative total, meaning an unknown length, is reported as 0.
      onProgress: ({ bytesWritten, totalBytes }) => onProgress?.(bytesWritten, Math.max(0, totalBytes)),
    });
    // The promise's executor runs at once, so the real `follow` is in place before the first
    // transfer starts.
    let follow: (transfer: Promise<File | null>) => void = () => {};
    const result = new Promise<string>((resolve, reject) => {
      // A paused transfer ends without a file; the one that continues it follows.
      follow = (transfer) => void transfer.then((file) => file && resolve(file.uri), reject);
    });
    follow(task.downloadAsync());
    return {
      result,
      async pause() {
        // The state checks make a second pause, or a resume without a pause, do nothing.
        if (task.state === 'active') await task.pauseAsync();
      },
      async resume() {
        if (task.state === 'paused') follow(task.resumeAsync());
      },
    };
  },
};
