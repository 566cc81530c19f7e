import { NotoSansBengali_500Medium } from '@expo-google-fonts/noto-sans-bengali/500Medium';
import { NotoSansDevanagari_500Medium } from '@expo-google-fonts/noto-sans-devanagari/500Medium';
import { NotoSansGujarati_500Medium } from '@expo-google-fonts/noto-sans-gujarati/500Medium';
import { NotoSansGurmukhi_500Medium } from '@expo-google-fonts/noto-sans-gurmukhi/500Medium';
import { NotoSansKannada_500Medium } from '@expo-google-fonts/noto-sans-kannada/500Medium';
import { NotoSansMalayalam_500Medium } from '@expo-google-fonts/noto-sans-malayalam/500Medium';
import { NotoSansOriya_500Medium } from '@expo-google-fonts/noto-sans-oriya/500Medium';
import { NotoSansTamil_500Medium } from '@expo-google-fonts/noto-sans-tamil/500Medium';
import { NotoSansTelugu_500Medium } from '@expo-google-fonts/noto-sans-telugu/500Medium';
import { RobotoMono_500Medium } from '@expo-google-fonts/roboto-mono/500Medium';
import { Asset } from 'expo-asset';
import type { Script } from '@/paper/scripts';
import { files } from '@/platform/files';

const FONTS: Record<Script, number> = {
  latin: RobotoMono_500Medium,
  devanagari: NotoSansDevanagari_500Medium,
  bengali: NotoSansBengali_500Medium,
  gurmukhi: NotoSansGurmukhi_500Medium,
  gujarati: NotoSansGujarati_500Medium,
  oriya: NotoSansOriya_500Medium,
  tamil: NotoSansTamil_500Medium,
  telugu: NotoSansTelugu_500Medium,
  kannada: NotoSansKannada_500Medium,
  malayalam: NotoSansMalayalam_500Medium,
};

export async function readFontFile(script: Script): Promise<Uint8Array> {
  const asset = await Asset.fromModule(FONTS[script]).downloadAsync();
  return files.readBytes(asset.localUri ?? asset.uri);
}
