/*
 * Holds the conversion against Node's `Buffer`, then against other spellings of Base64 and texts
 * that are none.
 */
import { base64Decode, base64Encode } from './base64';

test('agrees with a known good conversion at every length and across its own pieces', () => {
  // These lengths leave each remainder of a division by three, and 20,000 bytes fill several of
  // the encoder's pieces.
  for (const length of [0, 1, 2, 3, 4, 255, 20_000]) {
    const bytes = Uint8Array.from({ length }, (_, index) => (index * 37 + length) % 256);
    const text = Buffer.from(bytes).toString('base64');
    expect(base64Encode(bytes)).toBe(text);
    expect([...base64Decode(text)]).toEqual([...bytes]);
  }
});

test('reads texts as other programs write them, and refuses what is none', () => {
  const bytes = [251, 239, 190, 255];
  // The same four bytes in the usual alphabet, in the one for web addresses without padding, and
  // with line breaks.
  for (const text of ['++++/w==', '----_w', '++++\r\n/w==\n']) expect([...base64Decode(text)]).toEqual(bytes);
  for (const text of ['data:image/png;base64,AAAA', 'A', 'नमस्ते']) expect(() => base64Decode(text)).toThrow();
});
