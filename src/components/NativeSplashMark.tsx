/*
 * Draws the logo at a wanted width, in a box that keeps the picture's proportions and has rounded
 * corners. The bundled asset supplies the proportions, and the frame cuts the picture off at its
 * corners.
 */
import logo from '@assets/branding/tavolex-new-logo.png';
import { Asset } from 'expo-asset';
import { Image, StyleSheet, View } from 'react-native';
import { BRAND_PRIMARY_GRADIENT, Brand, Colors } from '@/theme';

export const NATIVE_SPLASH_SKY_COLORS = ['#f8fcff', Colors.surface, Brand.splashBg] as const;
export const NATIVE_SPLASH_BRAND_BG_COLORS = BRAND_PRIMARY_GRADIENT;

interface Props {
  /** Width in points; the height follows the picture. */
  size?: number;
  /** Takes the place of `size`. */
  maxWidth?: number;
  accessibilityLabel?: string;
}

export function NativeSplashMark({ size = 108, maxWidth, accessibilityLabel = 'TAVOLEX' }: Props) {
  // A size that is missing or 0 counts as 1, so that `markBox` doesn't divide by zero; with both
  // missing the box is square.
  const picture = Asset.fromModule(logo);
  const box = markBox(maxWidth ?? size, picture.width || 1, picture.height || 1);
  return (
    <View style={[styles.frame, box]}>
      <Image
        source={logo}
        style={box}
        resizeMode="contain"
        accessible
        accessibilityRole="image"
        accessibilityLabel={accessibilityLabel}
      />
    </View>
  );
}

/**
 * Whole points, and at least 1 each way. A width of 108 for a picture of 200 by 100 gives a height
 * of 54 and a radius of 6, from 0.12 × 54 = 6.48.
 */
export function markBox(wantedWidth: number, pictureWidth: number, pictureHeight: number) {
  const width = Math.max(1, Math.round(wantedWidth));
  const height = Math.max(1, Math.round((width * pictureHeight) / pictureWidth));
  return { width, height, borderRadius: Math.round(0.12 * Math.min(width, height)) };
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
});
