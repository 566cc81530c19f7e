import qrcode from 'qrcode-generator';
import { invalid } from './errors';
import { encodePng } from './png';

/** Light modules around the code, without which scanners don't find it. */
const quietZone = 4;

/** A QR code as a square PNG. */
export function qrPicture(data: string, size: number): Buffer {
  const code = qrcode(0, 'M');
  // The library takes one byte from each character.
  code.addData(Buffer.from(data).toString('latin1'), 'Byte');
  try {
    code.make();
  } catch {
    throw invalid('This text is too long for a QR code.');
  }
  const modules = code.getModuleCount();
  const scale = Math.max(1, Math.floor(size / (modules + 2 * quietZone)));
  const width = Math.max(size, (modules + 2 * quietZone) * scale);
  const margin = Math.floor((width - modules * scale) / 2);
  const pixels = new Uint8Array(width * width * 3).fill(255);
  for (let y = 0; y < modules * scale; y += 1) {
    for (let x = 0; x < modules * scale; x += 1) {
      if (!code.isDark(Math.floor(y / scale), Math.floor(x / scale))) continue;
      const at = ((y + margin) * width + x + margin) * 3;
      pixels.fill(0, at, at + 3);
    }
  }
  return encodePng(width, width, pixels);
}
