import { useEffect, useState } from 'react';
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { canVibrateForNotification } from '@/domain/notifications/notificationPreferencesStore';
import type { ToastPayload } from '@/domain/notifications/toastStore';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Box, Colors, FontWeight, Space, Type } from '@/theme';
import { glide, NATIVE_DRIVER } from './animation';
import { Icon } from './Icon';

interface Props {
  payload: ToastPayload;
  /** Called when the card has left the screen, but not when a newer toast has replaced it. */
  onExited: () => void;
}

/** A finger that was on its way when the card came means what the card covers. */
const NO_TAPS_MS = 600;

const noCard = { id: '', since: 0, isDone: false, hasButton: false };

/**
 * When a sheet opens or closes, another `ToastHost` mounts the same toast again. This remembers how long it has been
 * shown, so that it doesn't start anew.
 */
let cardOnScreen = noCard;

/** One toast's card: slides in, stays for its time and slides out. Taps go through it, except on its action button. */
export function ToastSlide({ payload, onExited }: Props) {
  const { id, title, subtitle, count, durationMs, failed, actionLabel, onAction } = payload;
  const hasButton = !!onAction && !!actionLabel;
  const [opacity] = useState(() => new Animated.Value(0));
  const [translateY] = useState(() => new Animated.Value(-18));
  const [scale] = useState(() => new Animated.Value(0.96));
  const [leaving, setLeaving] = useState(() => cardOnScreen.id === id && cardOnScreen.isDone);
  // Where a button was already, the finger means a button.
  const [takesTaps, setTakesTaps] = useState(() => cardOnScreen.id !== id && cardOnScreen.hasButton);

  useEffect(() => {
    const isNew = cardOnScreen.id !== id;
    if (isNew) {
      cardOnScreen = { id, since: Date.now(), isDone: false, hasButton };
      if (canVibrateForNotification()) void triggerHaptic(failed ? 'error' : 'success');
      const spring = (value: Animated.Value, toValue: number) =>
        Animated.spring(value, { toValue, friction: 9, tension: 68, useNativeDriver: NATIVE_DRIVER });
      Animated.parallel([glide(opacity, 1, 240), spring(translateY, 0), spring(scale, 1)]).start();
    } else {
      opacity.setValue(1);
      translateY.setValue(0);
      scale.setValue(1);
    }
    const shownMs = Date.now() - cardOnScreen.since;
    const end = setTimeout(() => setLeaving(true), durationMs - shownMs);
    const rest = setTimeout(() => setTakesTaps(true), NO_TAPS_MS - shownMs);
    return () => {
      clearTimeout(end);
      clearTimeout(rest);
    };
  }, [id, durationMs, failed, hasButton, opacity, translateY, scale]);

  useEffect(() => {
    if (!leaving) return;
    const exit = Animated.parallel([glide(opacity, 0, 200), glide(translateY, -12, 200)]);
    exit.start(({ finished }) => {
      if (!finished) return;
      cardOnScreen = noCard;
      onExited();
    });
    return () => exit.stop();
  }, [leaving, onExited, opacity, translateY]);

  return (
    <Animated.View
      accessibilityRole="alert"
      accessibilityLiveRegion="polite"
      style={[
        styles.card,
        !takesTaps && styles.passable,
        { opacity, transform: [{ translateY }, { scale }] },
      ]}
    >
      <View style={styles.message}>
        <Icon
          name={failed ? 'alert-circle' : 'checkmark-circle'}
          size={26}
          color={failed ? Colors.error : Colors.success}
        />
        <View style={styles.texts}>
          <Text numberOfLines={2} style={styles.title}>
            {count > 1 ? `${title} (${count})` : title}
          </Text>
          {subtitle ? (
            <Text numberOfLines={5} style={styles.subtitle}>
              {subtitle}
            </Text>
          ) : null}
        </View>
      </View>
      {hasButton ? (
        <Pressable
          accessibilityRole="button"
          onPress={() => {
            // A second tap can land while the card slides out.
            if (cardOnScreen.isDone) return;
            cardOnScreen.isDone = true;
            setLeaving(true);
            onAction();
          }}
          style={({ pressed }) => [styles.action, pressed && styles.pressed]}
        >
          <Text style={styles.actionLabel}>{actionLabel}</Text>
        </Pressable>
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...Box.lg,
    pointerEvents: 'box-none',
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    paddingVertical: Space[2.5],
    paddingLeft: Space[3],
    paddingRight: Space[2.5],
    minHeight: 56,
    boxShadow: '0 8px 24px rgba(12, 74, 110, 0.2)',
  },
  passable: { pointerEvents: 'none' },
  message: { pointerEvents: 'none', flex: 1, flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  texts: { flex: 1, gap: Space[0.5] },
  title: { ...Type.bodyMd, lineHeight: 20, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  subtitle: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  action: {
    flexShrink: 0,
    maxWidth: '40%',
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: Space[4],
    borderRadius: 12,
    backgroundColor: Colors.primarySubtle,
  },
  actionLabel: {
    ...Type.label,
    fontWeight: FontWeight.bold,
    textAlign: 'center',
    color: Colors.primaryPressed,
  },
  pressed: { opacity: 0.8 },
});
