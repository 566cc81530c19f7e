import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Colors } from '@/theme';
import { isEarly, noteIgnored, REACH, useRest } from './secondTap';

interface AreaProps {
  /** The window is on its way out, so nothing in it takes taps. */
  isLeaving?: boolean;
  children: ReactNode;
}

/**
 * Holds all that a window shows, and keeps taps that come too early (`secondTap.ts`) from its buttons. The root has one,
 * too.
 */
export function TouchArea({ isLeaving = false, children }: AreaProps) {
  return (
    <View style={styles.area} onStartShouldSetResponderCapture={(event) => isEarly(event, isLeaving)}>
      {children}
      <Cover isWhole={isLeaving} />
    </View>
  );
}

/**
 * Takes taps that `isEarly` can't stop. A browser presses what lies under the finger when it lifts, and a device may draw
 * this cover a moment late. Whatever reaches it came too early. It is a veil once a tap was ignored, and else can't be
 * seen: what a single tap brings must not flash.
 */
function Cover({ isWhole }: { isWhole: boolean }) {
  const { isEverywhere, isVeiled, around: place } = useRest();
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
          ? [StyleSheet.absoluteFill, isVeiled && styles.veil]
          : [styles.place, { left: place.x - REACH, top: place.y - REACH }]
      }
    />
  );
}

const styles = StyleSheet.create({
  area: { flex: 1 },
  veil: { backgroundColor: Colors.surface, opacity: 0.5 },
  place: { position: 'absolute', width: 2 * REACH, height: 2 * REACH },
});
