import type { Typesetter } from '@/paper/typesetter';
import { readFontFile } from './fontFiles';

export async function loadTypesetter(): Promise<Typesetter> {
  const { Typesetter } = await import('@/paper/typesetter');
  return new Typesetter(readFontFile);
}
