/*
 * Makes QR codes as base64 PNG text, and shows them as an image built from the same text.
 */
import { Image, PixelRatio } from 'react-native';
import { qrPng } from '@/paper/qrBitmap';
import { base64Encode } from './base64';
import type { Qr, QrViewProps } from './types';

export const qr: Qr = {
  qrPngBase64(text, sizePx) {
    const picture = qrPng(text, sizePx);
    if (!picture) throw new Error(`No room for this text in a QR code of ${sizePx} pixels`);
    return base64Encode(picture);
  },
};

export function QrView({ text, size }: QrViewProps) {
  // `size` is in layout units: 100 at a pixel density of 3 needs a picture of 300 pixels.
  const uri = `data:image/png;base64,${qr.qrPngBase64(text, PixelRatio.getPixelSizeForLayoutSize(size))}`;
  return <Image source={{ uri }} style={{ width: size, height: size }} role="img" aria-label="QR code" />;
}
