/**
 * Turns bytes into Base64 text and back with shifts, both ways resting on one alphabet and the
 * reverse table made from it.
 */
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
/**
 * Codes outside the alphabet hold 0, just as "A" does, so the decoder has to refuse foreign
 * characters before it looks anything up.
 */
const VALUE_OF_CODE = new Uint8Array(128);
for (let value = 0; value < ALPHABET.length; value++) VALUE_OF_CODE[ALPHABET.charCodeAt(value)] = value;

/** Written out because the app's script engine has no conversion between bytes and Base64 of its own. */
export function base64Encode(bytes: Uint8Array): string {
  const pieces: string[] = [];
  let text = '';
  for (let at = 0; at < bytes.length; at += 3) {
    // Bytes past the end count as 0. A lone 255 gives 63 and 48, which is "/w", and then "==".
    const [first = 0, second = 0, third = 0] = [bytes[at], bytes[at + 1], bytes[at + 2]];
    text += ALPHABET[first >> 2]! + ALPHABET[((first & 3) << 4) | (second >> 4)]!;
    text += at + 1 < bytes.length ? ALPHABET[((second & 15) << 2) | (third >> 6)]! : '=';
    text += at + 2 < bytes.length ? ALPHABET[third & 63]! : '=';
    // Padding arises in the last group alone, so pieces can be joined without a seam.
    if (text.length > 8192) {
      pieces.push(text);
      text = '';
    }
  }
  pieces.push(text);
  return pieces.join('');
}

/** Takes the alphabet for web addresses too, and passes over line breaks. */
export function base64Decode(text: string): Uint8Array<ArrayBuffer> {
  const digits = text
    .replace(/-/g, '+')
    .replace(/_/g, '/')
    .replace(/\s+|=+\s*$/g, '');
  // One digit left over carries 6 bits, too few for a byte.
  if (/[^A-Za-z0-9+/]/.test(digits) || digits.length % 4 === 1) throw new Error('Not a Base64 text');
  // Rounding down drops the spare bits: 6 digits hold 36 bits, which make 4 bytes.
  const bytes = new Uint8Array(Math.floor((digits.length * 3) / 4));
  let bits = 0;
  let held = 0;
  let at = 0;
  for (let index = 0; index < digits.length; index++) {
    // At most 6 bits wait here before 6 more arrive, so the mask cuts off nothing still needed and
    // keeps the number small.
    held = ((held << 6) | VALUE_OF_CODE[digits.charCodeAt(index)]!) & 0xffff;
    bits += 6;
    if (bits >= 8) {
      bits -= 8;
      bytes[at++] = (held >> bits) & 0xff;
    }
  }
  return bytes;
}
