import { Image, PixelRatio } from 'react-native';
import { createBitmap, draw } from '@/paper/bitmap';
import { encodePng } from '@/paper/png';
import { qrBitmap } from '@/paper/qrBitmap';
import { base64Encode } from './base64';
import type { Qr, QrViewProps } from './types';

export const qr: Qr = {
  qrPngBase64(text, sizePx) {
    const code = qrBitmap(text, sizePx, sizePx);
    if (!code) throw new Error(`No room for this text in a QR code of ${sizePx} pixels`);
    // Every module is a whole number of pixels; what is left over becomes a wider margin.
    const picture = createBitmap(sizePx, sizePx);
    const margin = Math.floor((sizePx - code.width) / 2);
    draw(picture, code, margin, margin);
    return base64Encode(encodePng(picture));
  },
};

export function QrView({ text, size }: QrViewProps) {
  const uri = `data:image/png;base64,${qr.qrPngBase64(text, PixelRatio.getPixelSizeForLayoutSize(size))}`;
  return <Image source={{ uri }} style={{ width: size, height: size }} role="img" aria-label="QR code" />;
}
