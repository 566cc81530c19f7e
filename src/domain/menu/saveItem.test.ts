import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http';
import { heardSoFar, noteAnswer, noteSilence } from '@/server/offline/internet';
import { createMenuItemWithOptionalImage, updateMenuItemWithOptionalImage } from './saveItem';

const put = jest.spyOn(apiClient, 'put');
const post = jest.spyOn(apiClient, 'post');

const photo = { uri: 'file:///a.jpg', mimeType: null, fileName: null };
const dish = {
  name: ' Tea ',
  price: 99.5,
  category: ' ',
  prepTime: 15,
  isVeg: null,
  isAvailable: true,
  sortOrder: 100,
};

beforeEach(() => {
  sandbox.reset();
  sandbox.memory('files').set('file:///cache/resized.jpg', new Uint8Array([255, 216]));
  post.mockReset();
  put.mockReset().mockResolvedValue({ data: 'saved' });
});

test('an update sends what was changed and nothing else', async () => {
  await updateMenuItemWithOptionalImage('d1', { price: 120, clearImage: true }, null, 'k1');
  expect(put.mock.calls[0]?.slice(0, 2)).toEqual(['/menu/d1', { price: 120, clearImage: true }]);
});

test('a photo that does not go up as a file goes as text, under the same key and never later', async () => {
  post.mockRejectedValueOnce(new Error('Network Error')).mockResolvedValueOnce({ data: 'made' });
  expect(await createMenuItemWithOptionalImage(dish, photo, 'k1')).toBe('made');
  const [[, form, asForm], [, body, asText]] = post.mock.calls as unknown as [string, unknown, object][] as [
    [string, Iterable<[string, string]>, object],
    [string, object, object],
  ];
  expect(Object.fromEntries(form)).toMatchObject({
    name: 'Tea',
    price: '99.5',
    category: 'General',
    isVeg: 'null',
    image: expect.stringMatching(/^menu-item-\d+\.jpg$/),
  });
  expect(body).toMatchObject({ name: 'Tea', isVeg: null, imageData: '/9g=', imageMime: 'image/jpeg' });
  const headers = { 'X-Request-Id': 'k1', 'Idempotency-Key': 'k1' };
  expect(asForm).toEqual({ headers, timeout: 90_000 });
  expect(asText).toEqual({ headers, timeout: 90_000, __skipOfflineQueue: true });
});

test('when both ways fail, the first failure is told, unless it says nothing', async () => {
  post.mockRejectedValueOnce(new Error('too slow')).mockRejectedValueOnce(new Error('second'));
  await expect(createMenuItemWithOptionalImage(dish, photo, 'k1')).rejects.toThrow('too slow');
  post.mockRejectedValueOnce(new Error('')).mockRejectedValueOnce(new Error('second'));
  await expect(createMenuItemWithOptionalImage(dish, photo, 'k1')).rejects.toThrow('second');
});

test('behind a dead line nobody waits for the second way', async () => {
  noteSilence(heardSoFar());
  post.mockRejectedValueOnce(new Error('too slow'));
  await expect(createMenuItemWithOptionalImage(dish, photo, 'k1')).rejects.toThrow('too slow');
  expect(post).toHaveBeenCalledTimes(1);
  noteAnswer();
});
