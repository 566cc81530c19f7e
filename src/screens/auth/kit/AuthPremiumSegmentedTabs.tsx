/*
 * Draws a switch between signing in and signing up, with a pill that slides beneath the chosen
 * label. The parent owns the choice: a press just calls `onChange`, and the pill moves when
 * `value` comes back changed. The track must be laid out first, because the pill's width and its
 * travel follow from the measured width.
 */
import { useEffect, useState } from 'react';
import {
  Animated,
  Easing,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { glide } from '@/components/animation';
import { Brand } from '@/theme';
import { AuthFont, authRippleNeutral, useAuthPremiumTheme } from './palette';

export type AuthMode = 'signin' | 'signup';

interface Props {
  value: AuthMode;
  /** Called for every press, also on the segment that is selected already. */
  onChange: (mode: AuthMode) => void;
  signInLabel?: string;
  signUpLabel?: string;
  style?: StyleProp<ViewStyle>;
}

const MARGIN = 4;

export function AuthPremiumSegmentedTabs({
  value,
  onChange,
  signInLabel = 'Sign In',
  signUpLabel = 'Sign Up',
  style,
}: Props) {
  const { segmentTrack, cardSurface, bodyMuted, primary } = useAuthPremiumTheme();
  const [width, setWidth] = useState(0);
  const [offset] = useState(() => new Animated.Value(0));
  // A track 330 wide is stored as 328, which gives (328 - 8) / 2 = 160 for each half. Before the
  // first layout the result is -4, and both checks for a positive width then hold the pill back.
  const pillWidth = (width - 2 * MARGIN) / 2;

  useEffect(() => {
    if (pillWidth <= 0) return;
    // The pill's `left` already covers the margin, so it travels either 0 or exactly its own
    // width. A new track width runs this again and moves the pill to fit.
    const slide = glide(offset, value === 'signup' ? pillWidth : 0, 220, Easing.out(Easing.cubic));
    slide.start();
    return () => slide.stop();
  }, [offset, value, pillWidth]);

  return (
    <View
      accessibilityRole="tablist"
      // Minus the border of 1 on each side: the pill is placed inside it.
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width - 2)}
      style={[styles.track, { backgroundColor: segmentTrack }, style]}
    >
      {pillWidth > 0 && (
        <Animated.View
          style={[
            styles.pill,
            { width: pillWidth, backgroundColor: cardSurface, transform: [{ translateX: offset }] },
          ]}
        />
      )}
      {(['signin', 'signup'] as const).map((mode) => {
        const label = mode === 'signin' ? signInLabel : signUpLabel;
        const isSelected = mode === value;
        return (
          <Pressable
            key={mode}
            accessibilityRole="tab"
            accessibilityLabel={label}
            aria-selected={isSelected}
            android_ripple={authRippleNeutral}
            onPress={() => onChange(mode)}
            style={styles.segment}
          >
            <Text
              style={[
                styles.label,
                isSelected ? { fontFamily: AuthFont.bold, color: primary } : { color: bodyMuted },
              ]}
            >
              {label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * The pill is positioned absolutely, so it takes no room in the row and the two segments share the
 * width equally. It is rendered before them, which keeps the labels on top.
 */
const styles = StyleSheet.create({
  track: {
    flexDirection: 'row',
    padding: MARGIN,
    borderWidth: 1,
    borderColor: Brand.outline,
    borderRadius: 16,
  },
  pill: {
    position: 'absolute',
    top: MARGIN,
    bottom: MARGIN,
    left: MARGIN,
    borderRadius: 12,
    boxShadow: '0 2px 6px rgba(15, 23, 42, 0.12)',
  },
  segment: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    overflow: 'hidden',
  },
  label: { fontFamily: AuthFont.medium, fontSize: 15 },
});
