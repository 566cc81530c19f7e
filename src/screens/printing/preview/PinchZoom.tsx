import { type ReactNode, useState } from 'react';
import { type GestureResponderEvent, PanResponder, ScrollView, StyleSheet, View } from 'react-native';

const MOST = 3;

interface Props {
  /** Draws the content, enlarged by `scale`. */
  children: (scale: number) => ReactNode;
}

/** Two fingers enlarge the content, one finger moves it. Android's own scroll view can't zoom. */
export function PinchZoom({ children }: Props) {
  const [scale, setScale] = useState(1);
  const [pinch] = useState(() => createPinch(setScale));
  return (
    <View style={styles.screen} {...pinch.panHandlers}>
      <ScrollView contentContainerStyle={styles.column}>
        <ScrollView horizontal contentContainerStyle={styles.row}>
          {children(scale)}
        </ScrollView>
      </ScrollView>
    </View>
  );
}

const hasTwoFingers = ({ nativeEvent }: GestureResponderEvent) => nativeEvent.touches.length === 2;

function distance({ nativeEvent: { touches } }: GestureResponderEvent): number {
  const [one, other] = touches;
  return one && other ? Math.hypot(one.pageX - other.pageX, one.pageY - other.pageY) : 0;
}

function createPinch(setScale: (change: (scale: number) => number) => void) {
  let last = 0;
  return PanResponder.create({
    // Takes the touch before the scroll views inside do: they would treat two fingers as one and scroll.
    onStartShouldSetPanResponderCapture: hasTwoFingers,
    onMoveShouldSetPanResponderCapture: hasTwoFingers,
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant: (event) => {
      last = distance(event);
    },
    onPanResponderMove: (event) => {
      const now = distance(event);
      const factor = last > 0 && now > 0 ? now / last : 1;
      last = now;
      setScale((scale) => Math.min(MOST, Math.max(1, scale * factor)));
    },
  });
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { flexGrow: 1 },
  row: { flexGrow: 1, justifyContent: 'center' },
});
