import { type ReactNode, useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { currentRest, isEarly, noteIgnored, REACH, watchRest } from './secondTap';

interface AreaProps {
  /** It leaves the screen: nothing in it takes taps. */
  isLeaving?: boolean;
  children: ReactNode;
}

/** Holds everything in a window. The root has one too. */
export function TouchArea({ isLeaving = false, children }: AreaProps) {
  return (
    <View style={styles.area} onStartShouldSetResponderCapture={(event) => isEarly(event, isLeaving)}>
      {children}
      <Cover isWhole={isLeaving} />
    </View>
  );
}

/**
 * A browser presses whatever lies under the finger when it lifts, and a device draws a moment late: then this lies there,
 * and the tap is one that came too early.
 */
function Cover({ isWhole }: { isWhole: boolean }) {
  const { isEverywhere, around: place } = useSyncExternalStore(watchRest, currentRest);
  if (!isWhole && !isEverywhere && !place) return null;
  return (
    <Pressable
      accessible={false}
      importantForAccessibility="no"
      focusable={false}
      onPressIn={noteIgnored}
      onPress={noteIgnored}
      style={
        isWhole || isEverywhere || !place
          ? StyleSheet.absoluteFill
          : [styles.place, { left: place.x - REACH, top: place.y - REACH }]
      }
    />
  );
}

const styles = StyleSheet.create({
  area: { flex: 1 },
  place: { position: 'absolute', width: 2 * REACH, height: 2 * REACH },
});
