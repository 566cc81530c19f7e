/*
 * Tests the device and browser implementations of the same file interface. The device half drives
 * a download by hand through a mocked library task; the browser half runs the real in-memory
 * cache.
 */
import { File } from 'expo-file-system';
import { files as device } from './files.android';
import type { Files } from './types';

jest.mock('expo-file-system', () => ({
  File: class {
    static createDownloadTask = jest.fn();
    /**
     * With no older file at the target, `download` goes straight to creating its task.
     */
    exists = false;
  },
  Paths: { cache: { uri: 'file:///cache' } },
}));

// Not imported: this file is checked with a device's types, which know no page.
const browser: Files = jest.requireActual('./files.web').files;

/**
 * A timer fires after the promise callbacks already queued, so their effects can be checked
 * afterwards.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve));

test('on a device a download outlives pauses and ends with the file', async () => {
  // Holds the resolver of each transfer started, so the test decides when it ends and with what.
  const transfers: ((file: unknown) => void)[] = [];
  const transfer = () => new Promise((resolve) => transfers.push(resolve));
  const task = {
    state: 'active',
    downloadAsync: transfer,
    resumeAsync: jest.fn(() => {
      task.state = 'active';
      return transfer();
    }),
    async pauseAsync() {
      task.state = 'paused';
      // Ends the current transfer without a file, as a pause does in the library.
      transfers.at(-1)?.(null);
    },
  };
  jest.mocked(File.createDownloadTask).mockReturnValue(task as never);
  const download = device.download('https://tavolex.test/app.apk', 'file:///cache/app.apk');
  let result = 'pending';
  void download.result.then((uri) => {
    result = uri;
  });

  // The task is still active here, so resuming must not start a second transfer.
  await download.resume();
  expect(task.resumeAsync).not.toHaveBeenCalled();
  await download.pause();
  await download.pause();
  await soon();
  // The null from the pause must not settle the result.
  expect(result).toBe('pending');
  await download.resume();
  transfers.at(-1)?.({ uri: 'file:///cache/app.apk' });
  await soon();
  expect(result).toBe('file:///cache/app.apk');
});

test('in a browser files are kept as they were written until they are removed', async () => {
  await browser.writeText('cache:///a.txt', 'दाल 2');
  await browser.copy('cache:///a.txt', 'cache:///b.txt');
  await browser.remove('cache:///a.txt');
  // Removing an absent file must not reject.
  await browser.remove('cache:///a.txt');

  expect(await browser.info('cache:///a.txt')).toEqual({ exists: false, size: 0 });
  // Three Devanagari characters of 3 bytes each, a space and a digit: 9 + 1 + 1 = 11 bytes in
  // UTF-8.
  expect(await browser.info('cache:///b.txt')).toEqual({ exists: true, size: 11 });
  expect(await browser.readBase64('cache:///b.txt')).toBe(Buffer.from('दाल 2').toString('base64'));
  await expect(browser.readBase64('cache:///a.txt')).rejects.toThrow('No such file');
  await expect(browser.writeText('/etc/hosts', '')).rejects.toThrow('Not in the cache folder');
});
