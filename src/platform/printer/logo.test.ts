import { loadLogo } from './logo';

/** The picture as it is now. */
const mockPicture = { uri: '', width: 0, height: 0, base64: '' };

jest.mock('expo-image-manipulator', () => ({
  SaveFormat: { PNG: 'png' },
  async manipulateAsync(_uri: string, [{ resize }]: [{ resize: { width?: number; height?: number } }]) {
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
