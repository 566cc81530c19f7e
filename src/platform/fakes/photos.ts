/*
 * Plays the photo library and image tools for tests: a call is noted, then answered from the
 * sandbox key of the same name. No image is read or written, so the default sizes and URIs don't
 * depend on the arguments.
 */
import { sandbox } from '../sandbox';
import type { Photos, PickedImage } from '../types';

/**
 * The default pick succeeds; a test sets `photos.pickImage` to `{cancelled: true}` for a user who
 * backs out.
 */
const PICKED: PickedImage = {
  cancelled: false,
  uri: 'file:///cache/picked.jpg',
  mimeType: 'image/jpeg',
  fileName: 'picked.jpg',
  width: 1200,
  height: 1200,
};

export const photos: Photos = {
  async requestLibrary() {
    sandbox.record('photos.requestLibrary');
    return sandbox.read('photos.requestLibrary', true);
  },
  async pickImage(options) {
    sandbox.record('photos.pickImage', options);
    return sandbox.read<PickedImage | { cancelled: true }>('photos.pickImage', PICKED);
  },
  async imageSize(uri) {
    sandbox.record('photos.imageSize', uri);
    return sandbox.read('photos.imageSize', { width: 1200, height: 1200 });
  },
  async crop(uri, area, quality) {
    sandbox.record('photos.crop', uri, area, quality);
    return sandbox.read('photos.crop', 'file:///cache/cropped.jpg');
  },
  async resize(uri, width, quality) {
    sandbox.record('photos.resize', uri, width, quality);
    return sandbox.read('photos.resize', 'file:///cache/resized.jpg');
  },
};
