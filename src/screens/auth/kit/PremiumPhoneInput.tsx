/*
 * Draws a mobile number field behind a fixed +91, showing the number in groups while reporting its
 * bare digits too. An edit is cut down to digits, handed to the parent in both forms, and returns
 * through `value`, which is grouped again for display. The parent owns the number; only focus and
 * the shake's motion live here. An error recolours the field and shakes it, and the parent can
 * trigger the shake or the focus itself through the handle.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, TextInput, View } from 'react-native';
import { glide } from '@/components/animation';
import { NoOutline } from '@/theme';
import { formatIndianMobileDisplay, mobileDigitsOf } from './mobileDisplay';
import { FieldError } from './PremiumInputField';
import { AuthFont, useAuthPremiumTheme } from './palette';

/**
 * What a parent's `ref` receives in place of the `TextInput` itself.
 */
interface PremiumPhoneInputHandle {
  focus(): void;
  shake(): void;
}

interface Props {
  label?: string;
  /** The number without its country code. */
  value: string;
  /** `display` is the number in groups, for the field; store `digits`. */
  onChangeText: (display: string, digits: string) => void;
  error?: string | null;
  editable?: boolean;
  autoFocus?: boolean;
  onSubmitEditing?: () => void;
  ref?: Ref<PremiumPhoneInputHandle>;
}

export function PremiumPhoneInput({
  label = 'Mobile number',
  value,
  onChangeText,
  error,
  editable = true,
  autoFocus,
  onSubmitEditing,
  ref,
}: Props) {
  const palette = useAuthPremiumTheme();
  const [isFocused, setFocused] = useState(false);
  const input = useRef<TextInput>(null);
  const { shift, shake } = useShake();

  // The input is looked up when `focus` is called, not when the handle is made, so a call without
  // a mounted input does nothing.
  useImperativeHandle(ref, () => ({ focus: () => input.current?.focus(), shake }), [shake]);
  // Runs when the error's text changes, so the same message set twice in a row shakes only once.
  // For a repeat, the parent calls `shake` on the handle.
  useEffect(() => {
    if (error) shake();
  }, [error, shake]);

  const isWide = isFocused || Boolean(error);
  const border = error ? palette.errorBorder : isFocused ? palette.inputBorderFocused : palette.inputBorder;
  return (
    <View style={styles.block}>
      <Text style={[styles.label, { color: palette.bodyStrong }]}>{label}</Text>
      <Animated.View
        style={[
          styles.field,
          { borderColor: border, backgroundColor: error ? palette.errorSurface : palette.cardSurface },
          isWide ? styles.wideBorder : styles.thinBorder,
          { transform: [{ translateX: shift }] },
        ]}
      >
        <Text style={[styles.code, { color: palette.bodyStrong, borderColor: palette.hairline }]}>+91</Text>
        <TextInput
          ref={input}
          accessibilityLabel="Mobile number"
          value={formatIndianMobileDisplay(value)}
          onChangeText={(text) => {
            // The digits come first because the formatter counts a country code as digits: a
            // pasted "+91 98765 43210" would otherwise show as "91987 65432" instead of "98765
            // 43210".
            const digits = mobileDigitsOf(text);
            onChangeText(formatIndianMobileDisplay(digits), digits);
          }}
          onSubmitEditing={onSubmitEditing}
          editable={editable}
          autoFocus={autoFocus}
          placeholder="10-digit mobile"
          placeholderTextColor={palette.placeholder}
          keyboardType="phone-pad"
          textContentType="telephoneNumber"
          autoComplete="tel"
          returnKeyType="done"
          underlineColorAndroid="transparent"
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[styles.input, { color: palette.heading }]}
        />
      </Animated.View>
      <FieldError text={error} />
    </View>
  );
}

/**
 * Sideways offsets, each swing no wider than the last. The final 0 brings the field back to its
 * place.
 */
const SHAKE_TO = [-8, 8, -6, 6, 0];

/**
 * The state initialiser builds the value and its steps once, so `shake` stays the same function
 * across renders. The effect above depends on that: with a new function each time, it would shake
 * the field at every render while an error shows.
 */
function useShake() {
  const [motion] = useState(() => {
    const shift = new Animated.Value(0);
    const steps = SHAKE_TO.map((place) => glide(shift, place, 50, Easing.linear));
    return { shift, shake: () => Animated.sequence(steps).start() };
  });
  return motion;
}

/**
 * The thin border's padding of 1 makes up for the wide border, 2 on each side in both cases, so
 * the content stays put when the focus changes.
 */
const styles = StyleSheet.create({
  block: { marginBottom: 14 },
  label: { marginBottom: 6, marginLeft: 2, fontFamily: AuthFont.medium, fontSize: 14 },
  field: { minHeight: 56, flexDirection: 'row', alignItems: 'center', borderRadius: 16 },
  thinBorder: { borderWidth: 1, padding: 1 },
  wideBorder: { borderWidth: 2 },
  code: {
    paddingHorizontal: 14,
    borderRightWidth: 1,
    fontFamily: AuthFont.medium,
    fontSize: 16,
    lineHeight: 28,
  },
  input: {
    ...NoOutline,
    flex: 1,
    minWidth: 0,
    minHeight: 52,
    paddingVertical: 0,
    paddingHorizontal: 14,
    fontFamily: AuthFont.medium,
    fontSize: 17,
    letterSpacing: 0.5,
  },
});
