import { type Bitmap, packRows } from './bitmap';
import { concat } from './concat';

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte;
  for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1;
  return crc;
});

function crc32(bytes: Uint8Array): number {
  let crc = 0xffffffff;
  for (const byte of bytes) crc = CRC_TABLE[(crc ^ byte) & 0xff]! ^ (crc >>> 8);
  return ~crc >>> 0;
}

function adler32(bytes: Uint8Array): number {
  let low = 1;
  let high = 0;
  for (const byte of bytes) {
    low = (low + byte) % 65521;
    high = (high + low) % 65521;
  }
  return ((high << 16) | low) >>> 0;
}

const uint32 = (value: number): number[] => [
  value >>> 24,
  (value >>> 16) & 255,
  (value >>> 8) & 255,
  value & 255,
];

function chunk(type: string, data: Uint8Array): Uint8Array {
  const bytes = new Uint8Array(data.length + 12);
  bytes.set(uint32(data.length));
  bytes.set(
    Array.from(type, (letter) => letter.charCodeAt(0)),
    4,
  );
  bytes.set(data, 8);
  bytes.set(uint32(crc32(bytes.subarray(4, data.length + 8))), data.length + 8);
  return bytes;
}

/** The blocks of a zlib stream that holds its data as it is: pictures of this size need no compression. */
function zlibStored(data: Uint8Array): Uint8Array {
  const blockSize = 65535;
  const blockCount = Math.max(1, Math.ceil(data.length / blockSize));
  const bytes = new Uint8Array(2 + blockCount * 5 + data.length + 4);
  bytes.set([0x78, 0x01]);
  let at = 2;
  for (let block = 0; block < blockCount; block++) {
    const part = data.subarray(block * blockSize, (block + 1) * blockSize);
    const isLast = block === blockCount - 1 ? 1 : 0;
    bytes.set(
      [isLast, part.length & 255, part.length >> 8, ~part.length & 255, (~part.length >> 8) & 255],
      at,
    );
    bytes.set(part, at + 5);
    at += 5 + part.length;
  }
  bytes.set(uint32(adler32(data)), at);
  return bytes;
}

/** A PNG file. `content`: its packed rows, each behind the number of its filter. */
export function pngFile(
  { width, height }: Pick<Bitmap, 'width' | 'height'>,
  { bitDepth, colourType }: { bitDepth: number; colourType: number },
  content: Uint8Array,
): Uint8Array {
  const header = [...uint32(width), ...uint32(height), bitDepth, colourType, 0, 0, 0];
  return concat([
    Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a),
    chunk('IHDR', Uint8Array.from(header)),
    chunk('IDAT', content),
    chunk('IEND', new Uint8Array()),
  ]);
}

/** A PNG file of two colours, black and white. */
export function encodePng(bitmap: Bitmap): Uint8Array {
  const stride = Math.ceil(bitmap.width / 8);
  const packed = packRows(bitmap);
  // Each row begins with a byte for its filter: none.
  const rows = new Uint8Array((stride + 1) * bitmap.height);
  for (let row = 0; row < bitmap.height; row++) {
    // In a PNG file a set bit is white.
    for (let byte = 0; byte < stride; byte++) {
      rows[row * (stride + 1) + 1 + byte] = ~packed[row * stride + byte]!;
    }
  }
  const greys = 0;
  return pngFile(bitmap, { bitDepth: 1, colourType: greys }, zlibStored(rows));
}
