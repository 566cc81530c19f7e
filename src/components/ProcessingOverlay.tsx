/*
 * Lays a dimmed window with a loading picture and a title over the app for as long as `visible` is
 * true.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { IllustrationSceneKey } from './illustrations';
import { LoadingState } from './LoadingState';
import { ModalLayer } from './ModalLayer';

interface Props {
  visible: boolean;
  title: string;
  subtitle?: string;
  scene?: IllustrationSceneKey;
}

/** Covers the screen while a long action runs. It stays until the caller takes it away. */
export function ProcessingOverlay({ visible, title, subtitle, scene = 'loading-analytics' }: Props) {
  // Read before the early return, because hooks must run in the same order on each render.
  const insets = useSafeAreaInsets();
  if (!visible) return null;
  // The Back key calls an empty function, so the user can't dismiss the window; a caller that
  // forgets to clear `visible` leaves the app covered.
  return (
    <ModalLayer fades onRequestClose={() => {}} accessibilityLabel={title}>
      <View style={[styles.backdrop, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
        <LoadingState scene={scene} title={title} subtitle={subtitle} />
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    justifyContent: 'center',
    paddingHorizontal: 24,
    backgroundColor: 'rgba(15, 23, 42, 0.45)',
  },
});
