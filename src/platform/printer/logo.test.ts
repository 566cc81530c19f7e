import { sandbox } from '@/platform/sandbox';
import { loadLogo } from './logo';

/** The picture as it is now. */
const mockPicture = { uri: '', width: 0, height: 0, base64: '' };
let mockIsOnline = true;

jest.mock('expo-image-manipulator', () => ({
  SaveFormat: { PNG: 'png' },
  async manipulateAsync(_uri: string, [{ resize }]: [{ resize: { width?: number; height?: number } }]) {
    if (!mockIsOnline) throw new Error('No internet');
    const { width, height } = mockPicture;
    const scale = resize.width ? resize.width / width : resize.height! / height;
    return Object.assign(mockPicture, {
      width: Math.round(width * scale),
      height: Math.round(height * scale),
    });
  },
}));
jest.mock('@/paper/readPng', () => ({
  readPng: () => ({ ...mockPicture, light: new Float32Array(mockPicture.width * mockPicture.height) }),
}));

test.each([
  ['wide', 400, 100, 288, 72],
  ['square', 100, 100, 160, 160],
  ['tall', 100, 400, 40, 160],
])('a %s logo is at most 20 mm high', async (name, pictureWidth, pictureHeight, width, height) => {
  Object.assign(mockPicture, { width: pictureWidth, height: pictureHeight });
  expect(await loadLogo(`https://site.test/${name}.png`, 288)).toMatchObject({ width, height });
});

test('after a start without internet the bill has the logo that was printed last, and no other one', async () => {
  Object.assign(mockPicture, { width: 100, height: 100 });
  const printed = await loadLogo('https://site.test/ours.png', 100);
  mockIsOnline = false;
  jest.resetModules();
  jest.doMock('@/platform/sandbox', () => ({ sandbox }));
  const afterStart: typeof import('./logo') = require('./logo');
  expect(await afterStart.loadLogo('https://site.test/ours.png', 100)).toEqual(printed);
  expect(await afterStart.loadLogo('https://site.test/theirs.png', 100)).toBeNull();
});
