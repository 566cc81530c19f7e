/*
 * Shows an announcement as a card at the bottom edge, over the screen that is open. The close
 * button, the button for later inside the shared content and `useFleetingView` all get the same
 * `onDismiss`, so the owner has one place to take the card away. The hook's handlers and motion go
 * on the whole card, not just on the small handle.
 */
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '@/components/Icon';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, Layout, Space } from '@/theme';
import { AnnouncementChrome, type AnnouncementViewProps } from './AnnouncementChrome';
import { useFleetingView } from './useFleetingView';

export function AnnouncementBottomCard(props: AnnouncementViewProps) {
  const insets = useSafeAreaInsets();
  const { t } = useTranslation();
  const { panHandlers, motion } = useFleetingView({
    onDismiss: props.onDismiss,
    afterMs: 8000,
    towards: 'down',
    takesOverAt: 6,
    dismissesAt: 48,
  });
  // The bottom padding is the larger of the device's inset and `Space[2]`, not their sum: with an
  // inset of 0 the spacing remains. `motion` comes last in the style list so that its values win
  // over the card's own. `compactImage` follows the spread props for the same reason.
  return (
    <View style={styles.layer}>
      <Animated.View
        {...panHandlers}
        style={[styles.card, { paddingBottom: Math.max(insets.bottom, Space[2]) }, motion]}
      >
        <View style={styles.handle} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.close}
          onPress={props.onDismiss}
          style={styles.close}
        >
          <Icon name="close" size={20} color={Colors.textSecondary} />
        </Pressable>
        <AnnouncementChrome {...props} compactImage />
      </Animated.View>
    </View>
  );
}

/**
 * With `box-none` the layer itself takes no touches, so the screen around the card stays usable.
 * The close button is rendered before the content and needs its `zIndex` to stay above it.
 */
const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'box-none',
    justifyContent: 'flex-end',
    alignItems: 'center',
    zIndex: 900,
    elevation: 900,
  },
  card: {
    width: '100%',
    maxWidth: 560,
    minHeight: 220,
    paddingHorizontal: Space[5],
    borderTopLeftRadius: Layout.sheetRadius,
    borderTopRightRadius: Layout.sheetRadius,
    boxShadow: '0 0 32px rgba(12, 74, 110, 0.24)',
    backgroundColor: Colors.surface,
  },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginTop: Space[2],
    marginBottom: Space[3],
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.borderStrong,
  },
  close: {
    position: 'absolute',
    top: Space[1],
    right: Space[2],
    zIndex: 1,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
