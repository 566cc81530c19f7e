/*
 * Shows a bottom sheet with two steps: a field for the mobile number, then the boxes for the code,
 * joined by two password fields in a reset. Number, code, passwords, phase and messages come in as
 * props and edits go out through callbacks, so the caller decides when the step changes. The state
 * kept here is the arrival animation and the countdown before a new code may be requested. Both
 * start afresh when their component is mounted.
 */
import { useEffect, useState } from 'react';
import {
  Animated,
  Easing,
  KeyboardAvoidingView,
  ScrollView,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { glide } from '@/components/animation';
import { ModalLayer } from '@/components/ModalLayer';
import { Colors } from '@/theme';
import { digitsOf } from '@/utils/phoneNumbers';
import { AuthPremiumPrimaryButton } from './AuthPremiumPrimaryButton';
import { AuthTextLink } from './AuthTextLink';
import { OtpPinInput } from './OtpPinInput';
import { PremiumInputField } from './PremiumInputField';
import { PremiumPhoneInput } from './PremiumPhoneInput';
import { AuthFont, useAuthPremiumTheme } from './palette';

export interface OtpVerificationSheetProps {
  visible: boolean;
  /** "signup" proves the number, "forgot" sets a new password. */
  purpose: 'signup' | 'forgot';
  /** "+91" and up to ten digits, '' for none. */
  phone: string;
  code: string;
  /** Whether a code was sent to the number in `phone`. */
  codeSent: boolean;
  /** The user has asked for a code. */
  otpFlowStarted?: boolean;
  /**
   * Anything but 'idle' locks the code and password fields. It also picks the subtitle and the
   * text beside the button's spinner.
   */
  phase: 'idle' | 'sending' | 'resending' | 'verifying';
  /**
   * Blocks the main button, the Close link and the resend link. `phase` doesn't do that by itself,
   * so a running request needs both set.
   */
  busy: boolean;
  /**
   * Belongs to the field of the current step, and keeps `info` hidden while it is set.
   */
  error: string | null;
  info: string | null;
  forgotNewPw: string;
  forgotNewPw2: string;
  onClose: () => void;
  onPhoneChange: (phone: string) => void;
  onCodeChange: (code: string) => void;
  onForgotPwChange: (password: string) => void;
  onForgotPw2Change: (password: string) => void;
  onSendOtp: () => void;
  onVerify: () => void;
  onResend: () => void;
  /** Called with the last digit, where nothing but the code has to be typed. */
  onAutoSubmitCode: (code: string) => void;
}

/** Asks for a mobile number, then for the code that was sent to it. The caller sends the requests. */
export function OtpVerificationSheet({ visible, ...sheet }: OtpVerificationSheetProps) {
  // Unmounts the sheet instead of hiding it, so that each opening begins with a new animation and
  // a new countdown.
  return visible ? <Sheet {...sheet} /> : null;
}

type SheetProps = Omit<OtpVerificationSheetProps, 'visible'>;

function Sheet(props: SheetProps) {
  const { purpose, busy, onClose } = props;
  const palette = useAuthPremiumTheme();
  const insets = useSafeAreaInsets();
  // Limits the sheet: in a window 800 high it grows to 704 at most, and longer content scrolls
  // inside it.
  const { height } = useWindowDimensions();
  const { opacity, translateY } = useArrival();

  return (
    <ModalLayer onRequestClose={onClose} accessibilityLabel={titles[purpose]}>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: Colors.overlay, opacity }]} />
      <KeyboardAvoidingView behavior="padding" style={styles.screen}>
        <Animated.View
          style={[
            styles.sheet,
            { maxHeight: 0.88 * height, backgroundColor: palette.pageBgLift, opacity },
            { transform: [{ translateY }] },
          ]}
        >
          <View style={[styles.handle, { backgroundColor: palette.hairline }]} />
          <ScrollView
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={[styles.content, { paddingBottom: Math.max(insets.bottom, 20) + 8 }]}
          >
            <View style={styles.header}>
              <View style={styles.fill}>
                <Text accessibilityRole="header" style={[styles.title, { color: palette.heading }]}>
                  {titles[purpose]}
                </Text>
                <Text style={[styles.subtitle, { color: palette.bodyMuted }]}>{subtitleOf(props)}</Text>
              </View>
              <AuthTextLink
                label="Close"
                disabled={busy}
                onPress={onClose}
                style={[styles.close, busy && styles.dimmed]}
                textStyle={[styles.link, { color: palette.primary }]}
              />
            </View>
            <Form {...props} />
          </ScrollView>
        </Animated.View>
      </KeyboardAvoidingView>
    </ModalLayer>
  );
}

const titles = { signup: 'Verify mobile', forgot: 'Reset password' };

type Progress = Pick<SheetProps, 'codeSent' | 'otpFlowStarted' | 'phase'>;
/**
 * `codeSent` is enough for callers that leave out `otpFlowStarted`. The latter opens the second
 * step earlier, while the code is still on its way.
 */
const isFlowShown = ({ codeSent, otpFlowStarted }: Progress) => codeSent || Boolean(otpFlowStarted);
const isSending = ({ phase }: Progress) => phase === 'sending' || phase === 'resending';

function subtitleOf(sheet: Progress & { phone: string }): string {
  const number = maskPhone(sheet.phone);
  if (!isFlowShown(sheet)) return 'Enter your mobile number to receive a code.';
  // A running request is named before `codeSent` is looked at, because that may still be true from
  // an earlier code and the text would then speak of the old one. The last case covers a flow that
  // has started with no request running and no code sent.
  if (sheet.phase === 'sending') return `Sending code to ${number}…`;
  if (sheet.phase === 'resending') return `Sending a new code to ${number}…`;
  return sheet.codeSent ? `OTP sent to ${number}` : 'Preparing verification…';
}

/** Hides all but the last two digits. */
function maskPhone(phone: string): string {
  const digits = digitsOf(phone);
  // '+919876543210' becomes '+91 ••••••10'. With fewer than four digits, as in '' or '+91', the
  // text is returned unchanged.
  return digits.length < 4 ? phone : `+91 ••••••${digits.slice(-2)}`;
}

function Form(props: SheetProps) {
  const { purpose, phone, code, codeSent, phase, busy, error, info } = props;
  const palette = useAuthPremiumTheme();
  // When this turns true, the code input also takes the focus, since it is passed on as
  // `autoFocus`.
  const isEditable = codeSent && phase === 'idle';

  if (!isFlowShown(props)) {
    // The field works without the country code, which is cut off on the way in and put back on the
    // way out: '+919876543210' is shown as '9876543210'. An emptied field reports '' and not
    // '+91', because `&&` stops at the empty string.
    return (
      <>
        <PremiumPhoneInput
          value={phone.replace(/^\+91/, '')}
          onChangeText={(_, digits) => props.onPhoneChange(digits && `+91${digits}`)}
          error={error}
          editable={!busy}
          onSubmitEditing={busy ? undefined : props.onSendOtp}
        />
        <MainButton {...props} label="Send OTP" onPress={props.onSendOtp} />
      </>
    );
  }

  // The input has already called `onChange` with these digits, so `onCodeChange` gets them twice
  // and must bear that. Sign-up alone submits by itself, because a reset needs the passwords too.
  // The check of `isEditable` keeps a code from being submitted while the phase isn't idle.
  const complete = (digits: string) => {
    props.onCodeChange(digits);
    if (purpose === 'signup' && isEditable) props.onAutoSubmitCode(digits);
  };
  const passwordField = { secureTextEntry: true, editable: isEditable, autoCapitalize: 'none' } as const;
  // The resend link hangs on `codeSent`: if that turns false and later true again, the link is
  // mounted anew and counts from 30. `info` makes room for an error, and for the subtitle's
  // message while a code is being sent.
  return (
    <>
      <OtpPinInput
        value={code}
        onChange={props.onCodeChange}
        onComplete={complete}
        error={error}
        editable={isEditable}
        autoFocus={isEditable}
      />
      {purpose === 'forgot' && codeSent && (
        <>
          <PremiumInputField
            {...passwordField}
            label="New password"
            placeholder="Create a new password"
            value={props.forgotNewPw}
            onChangeText={props.onForgotPwChange}
          />
          <PremiumInputField
            {...passwordField}
            label="Confirm password"
            placeholder="Confirm new password"
            value={props.forgotNewPw2}
            onChangeText={props.onForgotPw2Change}
          />
        </>
      )}
      {info && codeSent && !error && !isSending(props) && (
        <Text style={[styles.info, { color: palette.body }]}>{info}</Text>
      )}
      <MainButton
        {...props}
        label={purpose === 'forgot' ? 'Reset password' : 'Verify'}
        disabled={codeSent && digitsOf(code).length !== 6}
        onPress={props.onVerify}
      />
      {codeSent && <ResendLink disabled={busy} onPress={props.onResend} />}
    </>
  );
}

/**
 * `undefined` makes the button fall back to its normal label, so when it is busy in the idle phase
 * it shows the spinner beside 'Verify', for example.
 */
const loadingLabels = {
  idle: undefined,
  sending: 'Sending…',
  resending: 'Resending…',
  verifying: 'Verifying…',
};

interface MainButtonProps extends Pick<SheetProps, 'phase' | 'busy'> {
  label: string;
  /**
   * The number step leaves this out, so a press with an empty number still reaches `onSendOtp` and
   * the caller can answer with an error.
   */
  disabled?: boolean;
  onPress: () => void;
}

const MainButton = ({ phase, busy, label, disabled, onPress }: MainButtonProps) => (
  <AuthPremiumPrimaryButton
    label={label}
    loadingLabel={loadingLabels[phase]}
    loading={busy}
    disabled={disabled}
    onPress={onPress}
  />
);

/**
 * The sheet's test steps through these seconds and expects the text for 30, so a new value has to
 * be changed there as well.
 */
const RESEND_AFTER_S = 30;

/** Mounted when the first code has been sent, and counts the seconds from then on. */
function ResendLink({ disabled, onPress }: { disabled: boolean; onPress: () => void }) {
  const palette = useAuthPremiumTheme();
  const [secondsLeft, setSecondsLeft] = useState(RESEND_AFTER_S);
  // The effect depends on this flag and not on the seconds, so a single interval lasts for the
  // whole wait. At 0 the flag flips, the cleanup clears the interval and the early return starts
  // no other.
  const mustWait = secondsLeft > 0;
  useEffect(() => {
    if (!mustWait) return;
    // The updater form is needed because this callback lives through the whole wait: `secondsLeft`
    // would be 30 in it at every tick, and the display would stop at 29.
    const timer = setInterval(() => setSecondsLeft((seconds) => seconds - 1), 1000);
    return () => clearInterval(timer);
  }, [mustWait]);
  return (
    <AuthTextLink
      label={mustWait ? `Resend in ${secondsLeft}s` : 'Resend code'}
      disabled={disabled || mustWait}
      onPress={onPress}
      style={styles.resend}
      textStyle={[styles.link, { color: disabled || mustWait ? palette.bodyMuted : palette.primary }]}
    />
  );
}

/**
 * Fades in over 220 ms while the sheet rises by 24 over 260 ms. The backdrop uses the same
 * opacity, so both appear together.
 */
function useArrival() {
  const [motion] = useState(() => ({ opacity: new Animated.Value(0), translateY: new Animated.Value(24) }));
  // `motion` is the same object at every render, so this runs on mount and not again when props
  // change.
  useEffect(() => {
    glide(motion.opacity, 1, 220, Easing.out(Easing.quad)).start();
    glide(motion.translateY, 0, 260, Easing.out(Easing.cubic)).start();
  }, [motion]);
  return motion;
}

/**
 * The text link has a padding of 8 on each side. The margin of -8 in `close` takes back the right
 * one, so that the word ends flush with the content below.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end', alignItems: 'center' },
  sheet: { width: '100%', maxWidth: 480, borderTopLeftRadius: 28, borderTopRightRadius: 28 },
  handle: { alignSelf: 'center', width: 40, height: 4, marginTop: 10, borderRadius: 2 },
  content: { paddingTop: 14, paddingHorizontal: 24 },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: 12, marginBottom: 18 },
  fill: { flex: 1 },
  title: { fontFamily: AuthFont.bold, fontSize: 20, lineHeight: 28 },
  subtitle: { marginTop: 2, fontFamily: AuthFont.regular, fontSize: 14, lineHeight: 20 },
  link: { fontFamily: AuthFont.medium, fontSize: 14 },
  close: { marginRight: -8 },
  dimmed: { opacity: 0.5 },
  info: {
    marginBottom: 14,
    fontFamily: AuthFont.regular,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
  },
  resend: { alignSelf: 'center', marginTop: 8 },
});
