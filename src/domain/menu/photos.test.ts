import { sandbox } from '@/platform/sandbox';
import { pickSquareImageAssetFromLibrary, pickSquareImageFromLibrary } from './pickPhoto';
import {
  normalizePickedImageForUpload,
  normalizeUploadMimeType,
  readNormalizedImageBase64,
} from './squarePhoto';
import { formatMenuUploadError } from './uploadError';

const MB = 1024 * 1024;
const RESULT = 'file:///cache/resized.jpg';

const files = () => sandbox.memory<Uint8Array>('files');
const callsOf = (name: string) => sandbox.calls.filter((call) => call.name === name).map(({ args }) => args);
const photo = (uri: string, width?: number, height?: number) => ({
  uri,
  mimeType: 'image/heic',
  fileName: null,
  width,
  height,
});

beforeEach(() => {
  sandbox.reset();
  files().set(RESULT, new Uint8Array(1000));
});

test.each([
  [1000, 1002, null],
  [600, 600, null],
  [4000, 3000, { originX: 500, originY: 0, width: 3000, height: 3000 }],
  [3000, 4001, { originX: 0, originY: 500, width: 3000, height: 3000 }],
])('of %d × %d the middle is used', async (width, height, area) => {
  const made = await normalizePickedImageForUpload(photo(' /photos/a.heic ', width, height));
  const uri = 'file:///photos/a.heic';
  expect(callsOf('photos.crop')).toEqual(area ? [[uri, area, 1]] : []);
  expect(callsOf('photos.resize')).toEqual([[area ? 'file:///cache/cropped.jpg' : uri, 1200, 0.82]]);
  expect(made).toEqual({
    uri: RESULT,
    mimeType: 'image/jpeg',
    fileName: expect.stringMatching(/^menu-item-\d+\.jpg$/),
  });
});

test('a photo that only the file system can read is copied, by its bytes if need be', async () => {
  files().set('content://media/1', new Uint8Array([1, 2, 3]));
  await normalizePickedImageForUpload(photo('content://media/1'));
  expect(callsOf('photos.imageSize')[0]?.[0]).toMatch(/^file:\/\/\/cache\/tavolex-upload-stage-\d+\.jpg$/);
  await expect(normalizePickedImageForUpload(photo('content://media/2'))).rejects.toThrow(
    'Could not read the selected photo. Try another image.',
  );
});

test.each([
  [5 * MB, null],
  [5 * MB + 1, 'Image must be 5 MB or smaller.'],
  [0, 'Could not read the selected photo. Try another image.'],
])('a finished photo of %d bytes: %s', async (size, message) => {
  files().set(RESULT, new Uint8Array(size));
  const made = normalizePickedImageForUpload(photo('file:///a.jpg', 10, 10));
  if (message) await expect(made).rejects.toThrow(message);
  else expect((await made).uri).toBe(RESULT);
});

test('the text of a photo is that of the finished one', async () => {
  files().set(RESULT, new Uint8Array([255, 216]));
  expect(await readNormalizedImageBase64(photo('file:///a.jpg'))).toBe('/9g=');
});

test('whoever picks no photo gets none, and hears why if it went wrong', async () => {
  const onProcessing = jest.fn();
  const told = () => callsOf('dialogs.alert').at(-1)?.[1];
  expect((await pickSquareImageAssetFromLibrary({ onProcessing }))?.uri).toBe(RESULT);
  expect(onProcessing).toHaveBeenCalledTimes(1);

  sandbox.set('photos.pickImage', { cancelled: true });
  expect(await pickSquareImageFromLibrary()).toBeNull();
  expect(told()).toBeUndefined();

  sandbox.set('photos.requestLibrary', false);
  expect(await pickSquareImageAssetFromLibrary({ denied: 'Allow it.' })).toBeNull();
  expect(told()).toBe('Allow it.');

  sandbox.fail('photos.requestLibrary', 'busy');
  expect(await pickSquareImageFromLibrary()).toBeNull();
  expect(told()).toBe('Could not open your photo library. Try again.');

  sandbox.fail('photos.requestLibrary', "Cannot find native module 'ExponentImagePicker'");
  expect(await pickSquareImageFromLibrary()).toBeNull();
  expect(told()).toMatch(/latest version/);
});

test.each([
  [' IMAGE/PNG ', 'image/png'],
  ['image/heif-sequence', 'image/jpeg'],
  ['video/mp4', 'image/jpeg'],
  [null, 'image/jpeg'],
])('%j goes up as %s', (type, sent) => expect(normalizeUploadMimeType(type)).toBe(sent));

const refusal = (data: object) => ({
  message: 'Request failed with status code 500',
  response: { status: 500, data },
});

test.each([
  [refusal({ message: ' Name is missing ' }), 'Name is missing'],
  [
    refusal({ message: 'Image processing failed', error: 'Not a picture.' }),
    'Photo upload failed: Not a picture.',
  ],
  [refusal({ message: 'Image processing failed' }), 'Image processing failed'],
  [new Error('Image must be 5 MB or smaller.'), 'Image must be 5 MB or smaller.'],
  [
    { code: 'ERR_NETWORK', message: 'Network Error' },
    'Photo upload failed — check your internet connection and try again.',
  ],
  [
    { code: 'ECONNABORTED', message: 'timeout of 90000ms exceeded' },
    'Upload timed out — try again on a stronger connection or use a smaller photo.',
  ],
  [{}, 'Could not save item.'],
])('a failed save says why (%#)', (error, text) => {
  expect(formatMenuUploadError(error, 'Could not save item.')).toBe(text);
});
