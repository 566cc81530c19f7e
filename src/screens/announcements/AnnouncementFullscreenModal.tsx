/*
 * Slides a sheet with the announcement up from the bottom edge over a dimmed backdrop, inside a
 * `ModalLayer`. One animated value, started on mount, drives both the backdrop's opacity and the
 * sheet's offset. The close button and the layer's own close request both end in `onDismiss`; the
 * parent then takes the view away.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { glide } from '@/components/animation';
import { CloseButton } from '@/components/CloseButton';
import { ModalLayer } from '@/components/ModalLayer';
import { Colors, Layout, Space } from '@/theme';
import { AnnouncementChrome, type AnnouncementViewProps } from './AnnouncementChrome';

const CLOSE_AFTER_MS = 3000;

export function AnnouncementFullscreenModal(props: AnnouncementViewProps) {
  const { announcement, onDismiss } = props;
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const [canClose, setCanClose] = useState(false);
  // Made once and kept. A new value at each render would start from 0 again and, as a dependency,
  // rerun the effect.
  const [shown] = useState(() => new Animated.Value(0));

  useEffect(() => {
    glide(shown, 1, 260, Easing.out(Easing.cubic)).start();
    // The close button comes a moment later, so that the announcement is read.
    const timer = setTimeout(() => setCanClose(true), CLOSE_AFTER_MS);
    // If the view goes before the three seconds are over, the timer must not set state any more.
    return () => clearTimeout(timer);
  }, [shown]);

  // On a window 800 points high, the sheet is 680 high and starts 800 points below its place.
  // Halfway through it is still 400 below.
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  return (
    <ModalLayer onRequestClose={onDismiss} accessibilityLabel={announcement.title}>
      <Animated.View style={[styles.backdrop, { opacity: shown }]} />
      <Animated.View
        style={[
          styles.sheet,
          { height: Math.round(0.85 * height), paddingBottom: insets.bottom, transform: [{ translateY }] },
        ]}
      >
        <View style={styles.head}>{canClose && <CloseButton onPress={onDismiss} />}</View>
        <ScrollView contentContainerStyle={styles.content}>
          <AnnouncementChrome {...props} />
        </ScrollView>
      </Animated.View>
    </ModalLayer>
  );
}

/**
 * `head` keeps its 60 points while it is empty, so the content doesn't jump when the close button
 * appears.
 */
const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.6)' },
  sheet: {
    width: '100%',
    maxWidth: 560,
    marginTop: 'auto',
    alignSelf: 'center',
    borderTopLeftRadius: Layout.sheetRadius,
    borderTopRightRadius: Layout.sheetRadius,
    backgroundColor: Colors.surface,
  },
  head: { height: 60, alignItems: 'flex-end', padding: Space[2] },
  content: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: Space[6], paddingBottom: Space[6] },
});
