/*
 * Stacks art, a pulsing bar, a spinner and the texts into a loading panel. `embedded` decides how
 * the panel sits in its container, `compact` how large its parts are, and `useWordsOnly` whether
 * the art is shown. The whole panel is one accessible element, so a screen reader gets title and
 * subtitle as a single label.
 */
import { ActivityIndicator, Animated, StyleSheet, Text, View } from 'react-native';
import { Colors } from '@/theme';
import { usePulse } from './Bone';
import type { IllustrationSceneKey, IllustrationVariant } from './illustrations';
import { AppIllustration } from './illustrations/AppIllustration';
import { useWordsOnly } from './listRoom';
import { NativeSplashMark } from './NativeSplashMark';

interface Props {
  title: string;
  subtitle?: string;
  /**
   * Reduces the padding and the art: a scene goes from 190 to 150, the brand mark from 44 to 28.
   * The spinner gets small too, unless `indicatorSize` says otherwise.
   */
  compact?: boolean;
  /** Fills its container instead of standing in it as a card. */
  embedded?: boolean;
  indicatorSize?: 'small' | 'large';
  /** Without one the brand mark is shown. */
  scene?: IllustrationSceneKey;
  /**
   * Has an effect only together with `scene`.
   */
  illustrationVariant?: IllustrationVariant;
}

/** What screens show while their data loads. */
export function TavolPremiumLoader({
  title,
  subtitle,
  compact = false,
  embedded = false,
  indicatorSize = compact ? 'small' : 'large',
  scene,
  illustrationVariant,
}: Props) {
  // When true, the art goes and `styles.low` lifts the minimum height of 220 that `embedded` sets.
  // `low` has to stay last in the style list, because the later style wins.
  const isWordsOnly = useWordsOnly();
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={subtitle ? `${title}. ${subtitle}` : title}
      style={[
        styles.panel,
        embedded ? styles.embedded : styles.card,
        compact ? styles.compact : styles.roomy,
        isWordsOnly && styles.low,
      ]}
    >
      {!isWordsOnly && (
        <View style={styles.art}>
          {scene ? (
            <AppIllustration
              scene={scene}
              size={compact ? 150 : 190}
              variant={illustrationVariant}
              accessibilityLabel={title}
            />
          ) : (
            <NativeSplashMark size={compact ? 28 : 44} />
          )}
        </View>
      )}
      <AccentPulse barColor={Colors.primary} trackColor={Colors.infoBg} />
      <ActivityIndicator size={indicatorSize} color={Colors.primary} style={styles.spinner} />
      <Text style={styles.title}>{title}</Text>
      {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
    </View>
  );
}

/**
 * Only the bar's opacity pulses. The track behind it stays steady, so its colour shows through as
 * the bar fades.
 */
function AccentPulse({ barColor, trackColor }: { barColor: string; trackColor: string }) {
  const opacity = usePulse({ from: 0.35, ms: 750 });
  return (
    <View style={[styles.track, { backgroundColor: trackColor }]}>
      <Animated.View style={[styles.bar, { backgroundColor: barColor, opacity }]} />
    </View>
  );
}

/**
 * A card takes the full width up to 320 and is centred beyond that: in a container 400 wide, 40
 * stay free on each side.
 */
const styles = StyleSheet.create({
  panel: { alignItems: 'center', width: '100%' },
  card: {
    alignSelf: 'center',
    maxWidth: 320,
    borderRadius: 14,
    borderWidth: StyleSheet.hairlineWidth,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  embedded: { flexGrow: 1, justifyContent: 'center', minHeight: 220 },
  low: { minHeight: 0 },
  roomy: { paddingVertical: 28, paddingHorizontal: 22 },
  compact: { paddingVertical: 14, paddingHorizontal: 16 },
  art: { marginBottom: 4 },
  track: { width: 44, height: 4, marginBottom: 12, borderRadius: 2, overflow: 'hidden' },
  bar: { flex: 1, borderRadius: 2 },
  spinner: { marginBottom: 10 },
  title: {
    fontSize: 15,
    fontWeight: '800',
    letterSpacing: -0.2,
    textAlign: 'center',
    color: Colors.textPrimary,
  },
  subtitle: {
    marginTop: 6,
    fontSize: 13,
    lineHeight: 18,
    fontWeight: '600',
    textAlign: 'center',
    color: Colors.textSecondary,
  },
});
