/*
 * Draws the top of the sign-in and registration screen in one of three sizes. The window's width
 * and the scaffold's cramped flag choose an entry of `sizes`, whose text styles are laid over the
 * shared ones. The whole block comes in with one entrance animation.
 */
import { Animated, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { NativeSplashMark } from '@/components/NativeSplashMark';
import { useEntrance } from './kit/AuthEntrySequence';
import { useIsCramped } from './kit/AuthPremiumScaffold';
import { AuthFont, useAuthPremiumTheme } from './kit/palette';

/** The app's mark and greeting. In a low window only the mark and the name, in one line. */
export function AuthHeroSection() {
  const { heading, bodyStrong } = useAuthPremiumTheme();
  const isNarrow = useWindowDimensions().width < 380;
  const isCramped = useIsCramped();
  // Cramped wins over narrow, because then the height is what is short. Otherwise the width
  // decides: 360 gives the compact mark of 56, while 380 already gives the regular one of 64.
  const size = isCramped ? sizes.cramped : isNarrow ? sizes.compact : sizes.regular;
  return (
    <Animated.View
      accessibilityRole="header"
      style={[styles.hero, isCramped && styles.oneLine, useEntrance(0, 480, 12)]}
    >
      <View style={styles.mark}>
        <NativeSplashMark size={size.mark} accessibilityLabel="TAVOLEX" />
      </View>
      <Text numberOfLines={1} style={[styles.wordmark, size.wordmark, { color: heading }]}>
        TAVOLEX
      </Text>
      {!isCramped && (
        <Text numberOfLines={2} style={[styles.tagline, size.tagline, { color: bodyStrong }]}>
          Operating System for Modern Restaurants
        </Text>
      )}
    </Animated.View>
  );
}

/**
 * Only what differs between the sizes stands here. `cramped` has no top margin, since mark and
 * name share a line, and its tagline is undefined because none is drawn.
 */
const sizes = {
  regular: {
    mark: 64,
    wordmark: { marginTop: 10, fontSize: 34, letterSpacing: 1.4 },
    tagline: { fontSize: 16 },
  },
  compact: {
    mark: 56,
    wordmark: { marginTop: 10, fontSize: 28, letterSpacing: 1.1 },
    tagline: { fontSize: 15 },
  },
  cramped: { mark: 32, wordmark: { fontSize: 22, letterSpacing: 1.1 }, tagline: undefined },
};

const styles = StyleSheet.create({
  hero: { alignItems: 'center', marginBottom: 20 },
  oneLine: { flexDirection: 'row', justifyContent: 'center', gap: 10, marginBottom: 12 },
  mark: { borderRadius: 8, boxShadow: '0 6px 16px rgba(2, 132, 199, 0.28)' },
  wordmark: { fontFamily: AuthFont.bold },
  tagline: { maxWidth: 340, marginTop: 2, fontFamily: AuthFont.medium, textAlign: 'center' },
});
