import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Animated, Easing, KeyboardAvoidingView, StyleSheet, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { glide, quickly } from '@/components/animation';
import { ModalLayer } from '@/components/ModalLayer';
import { Colors } from '@/theme';

interface Props {
  open: boolean;
  name: string;
  /** Called for the Back key. */
  onClose: () => void;
  onClosed: () => void;
  children: ReactNode;
}

const SLIDE_IN_MS = 240;
const SLIDE_OUT_MS = 180;

/** A sheet over the whole screen. Its content ends above the keyboard. */
export function FullSheet({ open, name, onClose, onClosed, children }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const [shown] = useState(() => new Animated.Value(0));
  const tellClosed = useEffectEvent(onClosed);
  useEffect(() => {
    const slide = open
      ? glide(shown, 1, SLIDE_IN_MS, quickly)
      : glide(shown, 0, SLIDE_OUT_MS, Easing.in(Easing.quad));
    slide.start(({ finished }) => {
      if (finished && !open) tellClosed();
    });
    return () => slide.stop();
  }, [open, shown]);
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  return (
    <ModalLayer open={open} onRequestClose={onClose} accessibilityLabel={name}>
      <Animated.View
        style={[
          styles.screen,
          {
            backgroundColor: Colors.surface,
            paddingTop: top,
            paddingBottom: bottom,
            transform: [{ translateY }],
          },
        ]}
      >
        <KeyboardAvoidingView behavior="padding" style={styles.screen}>
          {children}
        </KeyboardAvoidingView>
      </Animated.View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
