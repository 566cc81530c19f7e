import { readFontFile } from './fontFiles';
import type { Typesetter } from './typesetter';

export async function loadTypesetter(): Promise<Typesetter> {
  const { Typesetter } = await import('./typesetter');
  return new Typesetter(readFontFile);
}
