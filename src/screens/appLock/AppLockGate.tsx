import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Modal,
  ScrollView,
  StatusBar,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '@/components/Icon';
import { PinKey, PinPad } from '@/components/PinPad';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { biometricLabel } from '@/domain/appLock/biometricUnlock';
import { noteUncovered } from '@/platform/secondTap';
import { TouchArea } from '@/platform/TouchArea';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, FontWeight, NoOutline, Space, Type } from '@/theme';

const DOTS = [1, 2, 3, 4];
const PIN_LENGTH = DOTS.length;
const WRONG_PIN_MS = 500;

/**
 * Covers everything while the app is locked. It needs a window of its own, because open sheets and dialogs are
 * windows above the screens. A sheet or dialog that is opened later waits for the unlock (`ModalLayer`).
 */
export function AppLockGate() {
  const isLocked = useAppLockStore(({ locked }) => locked);
  if (!isLocked) return null;
  return (
    <>
      {/* Android shows the window a moment late. Until then this view hides the screens. */}
      <View style={styles.cover} />
      <Modal
        animationType="none"
        statusBarTranslucent
        navigationBarTranslucent
        aria-label="Tavolex is locked"
        onRequestClose={() => {}}
      >
        <StatusBar barStyle="dark-content" />
        {/* In a browser this view takes the first focus. Otherwise a key of the PIN pad would look selected. */}
        <View tabIndex={-1} style={styles.window}>
          <TouchArea>
            <LockScreen />
          </TouchArea>
        </View>
      </Modal>
    </>
  );
}

function LockScreen() {
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  // All keys must fit without scrolling, on a small phone and on a phone on its side.
  const room = height - insets.top - insets.bottom;
  const isShort = room < 640;
  const isFlat = room < 480;
  const margin = isFlat ? 0 : Space[2];
  const { digits, isWrong, enter, remove } = usePinEntry();
  const { method, isAsking, ask } = useBiometricUnlock();
  // The last digit unlocks the app. A further tap at that place must not press what was hidden there.
  useLayoutEffect(() => noteUncovered, []);

  return (
    <ScrollView
      style={{ backgroundColor: Colors.background }}
      contentContainerStyle={[
        styles.content,
        isFlat && styles.sideBySide,
        { paddingTop: insets.top + margin, paddingBottom: insets.bottom + margin },
      ]}
    >
      <View style={styles.top}>
        <View style={[styles.mark, { marginBottom: isShort ? Space[2] : Space[5] }]}>
          <Icon name="lock-closed" size={30} color={Colors.textInverse} />
        </View>
        <Text accessibilityRole="header" style={styles.title}>
          Tavolex is locked
        </Text>
        <Text style={styles.subtitle}>
          {method ? `Use ${method.label} or enter your PIN` : 'Enter your PIN to continue'}
        </Text>
        <View style={{ paddingTop: isShort ? Space[3] : Space[8] }}>
          <PinDots count={digits.length} isWrong={isWrong} />
        </View>
        <View style={[styles.busy, { height: isShort ? Space[8] : Space[12] }]}>
          {isAsking && <ActivityIndicator color={Colors.primary} />}
        </View>
      </View>
      <PinPad
        gap={isFlat ? Space[1] : Space[3]}
        onDigit={enter}
        onDelete={remove}
        extraKey={
          method && (
            <PinKey label={`Unlock with ${method.label}`} onPress={ask}>
              {method.kind === 'face' ? (
                <FaceScanIcon />
              ) : (
                <Icon name="finger-print" size={34} color={Colors.primary} />
              )}
            </PinKey>
          )
        }
      />
    </ScrollView>
  );
}

function PinDots({ count, isWrong }: { count: number; isWrong: boolean }) {
  const full = isWrong ? Colors.error : Colors.primary;
  return (
    <View
      accessible
      aria-live="polite"
      aria-label={`${count} of ${PIN_LENGTH} digits entered`}
      aria-valuetext={isWrong ? 'Wrong PIN' : undefined}
      style={styles.dots}
    >
      {DOTS.map((dot) => {
        const isFull = dot <= count;
        return (
          <View
            key={dot}
            style={[
              styles.dot,
              { borderColor: isWrong || isFull ? full : Colors.borderStrong },
              isFull && { backgroundColor: full },
            ]}
          />
        );
      })}
    </View>
  );
}

function FaceScanIcon() {
  return (
    <View style={styles.faceScan}>
      <Icon name="scan-outline" size={38} color={Colors.primary} />
      <View style={styles.face}>
        <Icon name="happy-outline" size={20} color={Colors.primary} />
      </View>
    </View>
  );
}

function usePinEntry() {
  const verifyPin = useAppLockStore((store) => store.verifyPin);
  const [digits, setDigits] = useState('');
  const [isWrong, setWrong] = useState(false);
  // A second quick tap can come before the first digit is drawn, when `digits` is still the old one.
  const entered = useRef('');

  const show = (next: string) => {
    entered.current = next;
    setDigits(next);
  };

  const check = async (pin: string) => {
    const isRight = await verifyPin(pin);
    // The user has deleted or typed a digit meanwhile: the result is for a PIN that isn't there any more.
    if (entered.current !== pin) return;
    void triggerHaptic(isRight ? 'success' : 'error');
    if (isRight) return;
    setWrong(true);
    setTimeout(() => {
      show('');
      setWrong(false);
    }, WRONG_PIN_MS);
  };

  return {
    digits,
    isWrong,
    enter(digit: string) {
      void triggerHaptic('selection');
      if (entered.current.length === PIN_LENGTH) return;
      show(entered.current + digit);
      if (entered.current.length === PIN_LENGTH) void check(entered.current);
    },
    remove: () => show(entered.current.slice(0, -1)),
  };
}

/** The app asks for the fingerprint or face once by itself. After that the user presses the key for it. */
function useBiometricUnlock() {
  const kind = useAppLockStore((store) => store.biometricKind);
  const isAvailable = useAppLockStore((store) => store.biometricEnrolled) && kind !== 'none';
  const tryBiometricUnlock = useAppLockStore((store) => store.tryBiometricUnlock);
  const [isAsking, setAsking] = useState(false);
  const hasAsked = useRef(false);

  const ask = useCallback(async () => {
    setAsking(true);
    await tryBiometricUnlock();
    setAsking(false);
  }, [tryBiometricUnlock]);
  useEffect(() => {
    if (!isAvailable || hasAsked.current) return;
    hasAsked.current = true;
    void ask();
  }, [isAvailable, ask]);

  return { method: isAvailable ? { kind, label: biometricLabel(kind) } : null, isAsking, ask };
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, zIndex: 2000, elevation: 2000, backgroundColor: Colors.background },
  window: { ...NoOutline, flex: 1 },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: Space[4] },
  sideBySide: { flexDirection: 'row', gap: Space[10] },
  top: { alignItems: 'center' },
  mark: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.xl,
    backgroundColor: Colors.primary,
  },
  title: { ...Type.h1, textAlign: 'center', color: Colors.textPrimary },
  subtitle: {
    ...Type.bodyLg,
    fontWeight: FontWeight.regular,
    textAlign: 'center',
    marginTop: Space[1],
    color: Colors.textSecondary,
  },
  dots: { flexDirection: 'row', gap: Space[5] },
  dot: { width: 16, height: 16, borderWidth: 2, borderRadius: BorderRadius.full },
  busy: { justifyContent: 'center' },
  faceScan: { alignItems: 'center', justifyContent: 'center' },
  face: { position: 'absolute' },
});
