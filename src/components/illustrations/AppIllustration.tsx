/*
 * Looks up the scene's component, turns the size into a width and wraps the drawing in one of
 * three motions. The wrapper carries the accessibility label; the scene gets only width, `animate`
 * and `variant`, and works out its height itself.
 */
import { memo } from 'react';
import { Animated, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useFadeUpEntry, useFloatMotion, usePulseMotion } from './motion';
import { type IllustrationSceneKey, resolveIllustrationComponent } from './registry';
import { IllustrationTokens, type IllustrationVariant } from './tokens';

interface Props {
  scene: IllustrationSceneKey;
  /** Width in points, or a named width. */
  size?: number | keyof typeof IllustrationTokens.size;
  animate?: boolean;
  variant?: IllustrationVariant;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
}

/** A scene by its key, with the motion that belongs to it. Draws nothing for an unknown key. */
export const AppIllustration = memo(function AppIllustration({
  scene,
  size = 'md',
  animate = true,
  variant = 'default',
  style,
  accessibilityLabel,
}: Props) {
  const Scene = resolveIllustrationComponent(scene);
  const float = useFloatMotion(animate && scene === 'splash-chef-setup');
  const pulse = usePulseMotion(animate && scene === 'loading-analytics');
  const entry = useFadeUpEntry(animate);
  // Must stay below the motion hooks: React needs the same hooks on every render, also when
  // `scene` changes from an unknown key to a known one.
  if (!Scene) return null;

  // The splash floats and the loading scene pulses; other scenes fade in once. The keys must match
  // those passed to the hooks above.
  const motion = scene === 'splash-chef-setup' ? float : scene === 'loading-analytics' ? pulse : entry;
  // A name that isn't in the table gives undefined, which makes the scene fall back to its own
  // default width.
  const width = typeof size === 'number' ? size : IllustrationTokens.size[size];
  const drawing = <Scene width={width} animate={animate} variant={variant} />;
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      style={[styles.frame, style]}
    >
      {animate ? <Animated.View style={motion}>{drawing}</Animated.View> : drawing}
    </View>
  );
});

const styles = StyleSheet.create({ frame: { alignItems: 'center', justifyContent: 'center' } });
