import { crc32 } from 'node:zlib';

/** 1 January 2026 in the form of this format: two files with the same content are equal, whenever they were made. */
const madeAt = { time: 0, date: ((2026 - 1980) << 9) | (1 << 5) | 1 };

/** What the entry at the file and the one in the directory have in common. */
function facts(name: Buffer, content: Buffer): Buffer {
  const buffer = Buffer.alloc(26);
  buffer.writeUInt16LE(20, 0);
  buffer.writeUInt16LE(madeAt.time, 6);
  buffer.writeUInt16LE(madeAt.date, 8);
  buffer.writeUInt32LE(crc32(content), 10);
  buffer.writeUInt32LE(content.length, 14);
  buffer.writeUInt32LE(content.length, 18);
  buffer.writeUInt16LE(name.length, 22);
  return buffer;
}

/** A ZIP archive of texts, not compressed. */
export function zipTexts(texts: Record<string, string>): Buffer {
  const files: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const [path, text] of Object.entries(texts)) {
    const name = Buffer.from(path);
    const content = Buffer.from(text);
    const common = facts(name, content);
    const file = Buffer.concat([Buffer.from('PK\x03\x04'), common, name, content]);
    const rest = Buffer.alloc(14);
    rest.writeUInt32LE(offset, 10);
    directory.push(Buffer.from('PK\x01\x02\x14\x00'), common, rest, name);
    files.push(file);
    offset += file.length;
  }
  const end = Buffer.alloc(18);
  const directoryBytes = Buffer.concat(directory);
  end.writeUInt16LE(files.length, 4);
  end.writeUInt16LE(files.length, 6);
  end.writeUInt32LE(directoryBytes.length, 8);
  end.writeUInt32LE(offset, 12);
  return Buffer.concat([...files, directoryBytes, Buffer.from('PK\x05\x06'), end]);
}
