import { useEffect, useRef, useState } from 'react';
import { Animated, PanResponder } from 'react-native';
import { glide, NATIVE_DRIVER } from '@/components/animation';
import { back } from '@/platform/back';

interface Options {
  onDismiss: () => void;
  /** After this time it closes by itself. */
  afterMs: number;
  /** In this direction it can be dragged off the screen. */
  towards: 'up' | 'down';
  /** A drag begins after `takesOverAt` points. If the finger lets go beyond `dismissesAt`, the view closes. */
  takesOverAt: number;
  dismissesAt: number;
}

/** For a view that lies over the screen for some seconds. It closes by a drag, by the Back key or by itself. */
export function useFleetingView({ onDismiss, afterMs, towards, takesOverAt, dismissesAt }: Options) {
  const [shown] = useState(() => new Animated.Value(0));
  const [drag] = useState(() => new Animated.Value(0));
  const dismiss = useRef(onDismiss);
  useEffect(() => {
    dismiss.current = onDismiss;
  });

  useEffect(() => {
    glide(shown, 1, 220).start();
    const timer = setTimeout(() => dismiss.current(), afterMs);
    const stopListening = back.onBack(() => {
      dismiss.current();
      return true;
    });
    return () => {
      clearTimeout(timer);
      stopListening();
    };
  }, [shown, afterMs]);

  const [responder] = useState(() => {
    const sign = towards === 'down' ? 1 : -1;
    const comeBack = () =>
      Animated.spring(drag, { toValue: 0, bounciness: 0, useNativeDriver: NATIVE_DRIVER }).start();
    return PanResponder.create({
      onMoveShouldSetPanResponder: (_event, { dy }) => sign * dy > takesOverAt,
      onPanResponderMove: (_event, { dy }) => drag.setValue(sign * Math.max(0, sign * dy)),
      onPanResponderRelease: (_event, { dy }) => (sign * dy > dismissesAt ? dismiss.current() : comeBack()),
      onPanResponderTerminate: comeBack,
    });
  });
  return {
    panHandlers: responder.panHandlers,
    motion: { opacity: shown, transform: [{ translateY: drag }] },
  };
}
