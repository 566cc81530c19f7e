/*
 * Paints two faint lights at opposite corners behind the page, hidden from screen readers and open
 * to touches on what lies beneath. The theme decides which of two ready-made styles both discs
 * share.
 */
import { StyleSheet, View } from 'react-native';
import { useAuthPremiumTheme } from './palette';
import { softLight } from './softLight';

/** Two soft discs behind the page. */
export function AuthBackgroundGlow() {
  const { isDark } = useAuthPremiumTheme();
  const disc = isDark ? darkDisc : lightDisc;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.layer}>
      <View style={[styles.disc, styles.first, disc]} />
      <View style={[styles.disc, styles.second, disc]} />
    </View>
  );
}

// The brand's primary and its accent.
const lightDisc = softLight('2, 132, 199', 0.16);
const darkDisc = softLight('56, 189, 248', 0.12);

/**
 * The negative offsets push each disc partly off the page and `layer` clips it: of the first one,
 * 200 of the width and 220 of the height remain.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  disc: { position: 'absolute', width: 300, height: 300 },
  first: { left: -100, top: -80 },
  second: { right: -80, bottom: -60, opacity: 0.85 },
});
