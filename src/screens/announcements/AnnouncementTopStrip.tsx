/*
 * Shows the announcement's words and two buttons in a strip below the top inset. `useFleetingView`
 * supplies the drag handlers and the animated style, and both must go to the same view so that the
 * strip follows the finger. The close button, an upward drag, the Back key and the end of the time
 * all lead to `onDismiss`; only the main button calls `onCtaPress`.
 */
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import type { AnnouncementViewProps } from './AnnouncementChrome';
import { useFleetingView } from './useFleetingView';

export function AnnouncementTopStrip({ announcement, onDismiss, onCtaPress }: AnnouncementViewProps) {
  const { title, subtitle, ctaText } = announcement;
  const insets = useSafeAreaInsets();
  const { t } = useTranslation();
  // Upward movement counts as positive. After 5 points the drag takes over from the buttons; let
  // go at 20, the strip springs back, at 30 it is dismissed. Pulling it down leaves it in place.
  const { panHandlers, motion } = useFleetingView({
    onDismiss,
    afterMs: 5000,
    towards: 'up',
    takesOverAt: 4,
    dismissesAt: 24,
  });
  // An empty title or subtitle is filtered out before the join, so that no dash stands alone.
  return (
    <View style={[styles.layer, { paddingTop: insets.top + Space[2] }]}>
      <Animated.View {...panHandlers} style={[styles.strip, motion]}>
        <Text numberOfLines={4} style={styles.text}>
          {[title, subtitle].filter(Boolean).join(' — ')}
        </Text>
        <Button label={ctaText || 'OK'} size="sm" onPress={onCtaPress} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.close}
          hitSlop={8}
          onPress={onDismiss}
          style={styles.close}
        >
          <Icon name="close" size={20} color={Colors.textSecondary} />
        </Pressable>
      </Animated.View>
    </View>
  );
}

/**
 * The layer fills the screen, but with `box-none` it takes no touches itself. Beside the strip,
 * the screen below stays usable.
 */
const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'box-none',
    alignItems: 'center',
    paddingHorizontal: Space[3],
    zIndex: 900,
    elevation: 900,
  },
  strip: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: Space[2],
    width: '100%',
    maxWidth: 640,
    paddingVertical: Space[2],
    paddingLeft: Space[4],
    paddingRight: Space[1],
    borderRadius: BorderRadius.lg,
    boxShadow: '0 6px 24px rgba(12, 74, 110, 0.24)',
    backgroundColor: Colors.surface,
  },
  // The buttons stand below the words.
  text: {
    ...Type.label,
    width: '100%',
    paddingRight: Space[3],
    fontWeight: FontWeight.bold,
    color: Colors.textPrimary,
  },
  close: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
});
