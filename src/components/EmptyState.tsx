/*
 * Tells that there is nothing to show: an optional picture, a title, and up to two actions,
 * centred in a column. `compact` and `embedded` choose the spacing, and `useWordsOnly` overrules
 * them by dropping the picture and tightening the box. The caller's `style` comes last and wins
 * over all of it.
 */
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '@/theme';
import { type IllustrationSceneKey, MotionPresets } from './illustrations';
import { AppIllustration } from './illustrations/AppIllustration';
import { useWordsOnly } from './listRoom';

interface Props {
  /**
   * Without a scene no picture is drawn, and the texts move up.
   */
  scene?: IllustrationSceneKey;
  /**
   * Also names the group and the picture for screen readers.
   */
  title: string;
  subtitle?: string;
  /** The button shows only if `onAction` is given too. */
  actionLabel?: string;
  onAction?: () => void;
  /**
   * Works as a pair with `onSecondaryAction`: if either is missing, no button is drawn. It doesn't
   * depend on the first action.
   */
  secondaryActionLabel?: string;
  onSecondaryAction?: () => void;
  /**
   * Smaller picture (180 instead of 240), texts and gaps. It also decides the vertical padding
   * before `embedded` does: with both set that is 16, with `embedded` alone 12, with neither 32.
   */
  compact?: boolean;
  /** Fills the free space of a list or panel instead of standing at its top. */
  embedded?: boolean;
  /**
   * Passed on to the picture, so it has no effect without a scene.
   */
  animate?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function EmptyState({
  scene,
  title,
  subtitle,
  actionLabel,
  onAction,
  secondaryActionLabel,
  onSecondaryAction,
  compact = false,
  embedded = false,
  animate = true,
  style,
}: Props) {
  // When true, `styles.low` must follow the computed paddings in the style list: it replaces their
  // vertical 16, 12 or 32 by 4, and lifts the minimum height of 220 that `embedded` sets. The
  // horizontal padding and the gap stay.
  const isWordsOnly = useWordsOnly();
  return (
    <View
      role="group"
      accessibilityLabel={title}
      style={[
        styles.state,
        embedded && styles.embedded,
        {
          paddingHorizontal: embedded ? 8 : 24,
          paddingVertical: compact ? 16 : embedded ? 12 : 32,
          gap: compact ? 8 : 12,
        },
        isWordsOnly && styles.low,
        style,
      ]}
    >
      {scene && !isWordsOnly && (
        <AppIllustration
          scene={scene}
          size={compact ? 180 : 240}
          animate={animate}
          accessibilityLabel={title}
        />
      )}
      <View style={styles.texts}>
        <Text style={[styles.title, { fontSize: compact ? 16 : 18 }]}>{title}</Text>
        {subtitle ? (
          <Text style={[styles.subtitle, compact ? styles.subtitleCompact : styles.subtitleFull]}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {actionLabel && onAction ? (
        <Pressable
          accessibilityRole="button"
          onPress={onAction}
          style={({ pressed }) => [styles.action, pressed && styles.pressed]}
        >
          <Text style={styles.actionLabel}>{actionLabel}</Text>
        </Pressable>
      ) : null}
      {secondaryActionLabel && onSecondaryAction ? (
        <Pressable accessibilityRole="button" onPress={onSecondaryAction} style={styles.secondary}>
          <Text style={styles.secondaryLabel}>{secondaryActionLabel}</Text>
        </Pressable>
      ) : null}
    </View>
  );
}

/**
 * `state` is as wide as its parent up to 400, then stays centred. `low` leaves the `flexGrow` of
 * `embedded` alone, so the words still stand in the middle of the free space.
 */
const styles = StyleSheet.create({
  state: { alignItems: 'center', alignSelf: 'center', width: '100%', maxWidth: 400 },
  embedded: { flexGrow: 1, justifyContent: 'center', minHeight: 220 },
  low: { minHeight: 0, paddingVertical: 4 },
  texts: { gap: 2, alignItems: 'center' },
  title: { fontWeight: '800', letterSpacing: -0.2, textAlign: 'center', color: Colors.textPrimary },
  subtitle: { fontWeight: '500', textAlign: 'center', color: Colors.textSecondary },
  subtitleFull: { fontSize: 14, lineHeight: 20 },
  subtitleCompact: { fontSize: 13, lineHeight: 18 },
  action: {
    marginTop: 8,
    paddingVertical: 12,
    paddingHorizontal: 22,
    borderRadius: 12,
    backgroundColor: Colors.primary,
  },
  actionLabel: {
    fontSize: 15,
    lineHeight: 20,
    fontWeight: '800',
    textAlign: 'center',
    color: Colors.textInverse,
  },
  pressed: { transform: [{ scale: MotionPresets.pressScale }] },
  secondary: { minHeight: 44, justifyContent: 'center', paddingVertical: 8, paddingHorizontal: 12 },
  secondaryLabel: { fontSize: 14, fontWeight: '700', textAlign: 'center', color: Colors.primary },
});
