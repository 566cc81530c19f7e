/*
 * Takes a six-digit code through one transparent text field stretched over six drawn boxes. The
 * parent holds the value: an edit is cut to six digits and handed to `onChange`, and the boxes are
 * redrawn from the `value` that comes back. An edit that completes the code also calls
 * `onComplete`. An error recolours the borders and shakes the row.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, TextInput, View } from 'react-native';
import { glide } from '@/components/animation';
import { digitsOf } from '@/utils/phoneNumbers';
import { FieldError } from './PremiumInputField';
import { AuthFont, useAuthPremiumTheme } from './palette';

interface Props {
  value: string;
  onChange: (digits: string) => void;
  /** Called when all six digits are there. */
  onComplete?: (digits: string) => void;
  error?: string | null;
  editable?: boolean;
  autoFocus?: boolean;
}

const PLACES = [0, 1, 2, 3, 4, 5];
/**
 * Applied to the incoming `value` as well as to typed text, so that `change` compares two strings
 * cut in the same way.
 */
const firstSix = (text: string) => digitsOf(text).slice(0, PLACES.length);

/** Six boxes for a code that came by SMS. The text is typed or pasted into one invisible field that lies over them. */
export function OtpPinInput({
  value,
  onChange,
  onComplete,
  error,
  editable = true,
  autoFocus = true,
}: Props) {
  const palette = useAuthPremiumTheme();
  const field = useRef<TextInput>(null);
  const [isFocused, setFocused] = useState(false);
  const shift = useShakeOn(error);
  const digits = firstSix(value);

  useEffect(() => {
    // A field that becomes editable later, for instance once a code was sent, runs the effect
    // again and gets its focus then.
    if (!autoFocus || !editable) return;
    // Wait until the sheet has slid in: a keyboard that opens earlier closes again.
    const timer = setTimeout(() => field.current?.focus(), 320);
    // Cancels a focus still pending when the field is locked or unmounted within the 320 ms.
    return () => clearTimeout(timer);
  }, [autoFocus, editable]);

  const change = (text: string) => {
    const next = firstSix(text);
    onChange(next);
    // Comes after `onChange`, so the parent has the digits before it hears that they are complete.
    // With '123456' on show, an edit that yields the same six digits isn't reported again; going
    // back to '12345' and then to '123456' is.
    if (next.length === PLACES.length && next !== digits) onComplete?.(next);
  };

  return (
    <View style={styles.block}>
      <Animated.View style={[styles.row, { transform: [{ translateX: shift }] }]}>
        {PLACES.map((place) => {
          const digit = digits[place];
          // After three digits this is the fourth box. After six there is none, because no place
          // equals 6.
          const isNext = place === digits.length;
          // An error wins over the focus and colours all six borders.
          const border = error
            ? palette.errorBorder
            : isNext && isFocused
              ? palette.inputBorderFocused
              : palette.inputBorder;
          return (
            <View
              key={place}
              style={[
                styles.box,
                { borderColor: border, backgroundColor: palette.inputSurface },
                digit !== undefined && { backgroundColor: `${palette.primary}1f` },
                isNext && styles.raised,
              ]}
            >
              <Text style={[styles.digit, { color: digit ? palette.heading : palette.placeholder }]}>
                {digit ?? '–'}
              </Text>
            </View>
          );
        })}
        <TextInput
          ref={field}
          accessibilityLabel="One time password"
          value={digits}
          onChangeText={change}
          editable={editable}
          maxLength={PLACES.length}
          keyboardType="number-pad"
          textContentType="oneTimeCode"
          autoComplete="sms-otp"
          caretHidden
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={styles.field}
        />
      </Animated.View>
      <View style={styles.error}>
        <FieldError text={error} />
      </View>
    </View>
  );
}

/**
 * Five moves of 45 ms, 225 ms in all. The last has to be 0, or the row would stay out of place.
 */
const SHAKE_TO = [-8, 8, -5, 5, 0];

function useShakeOn(error: string | null | undefined): Animated.Value {
  const [shift] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // Runs when the message changes, so the same text twice in a row, with no empty value between,
    // shakes once.
    if (error) Animated.sequence(SHAKE_TO.map((place) => glide(shift, place, 45, Easing.linear))).start();
  }, [error, shift]);
  return shift;
}

const styles = StyleSheet.create({
  block: { marginBottom: 14 },
  row: { flexDirection: 'row', gap: 8, justifyContent: 'center' },
  box: {
    flex: 1,
    maxWidth: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 14,
  },
  raised: { boxShadow: '0 4px 12px rgba(2, 132, 199, 0.14)' },
  digit: { fontFamily: AuthFont.bold, fontSize: 22, lineHeight: 28 },
  field: { ...StyleSheet.absoluteFill, opacity: 0 },
  error: { alignItems: 'center' },
});
