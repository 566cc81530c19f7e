/*
 * Renders a chip that repeats the last spoken order and, in the full form, a cross that hides the
 * whole row. Three notification preferences decide whether anything shows. The cross writes one of
 * them back to the store, and the row goes because the store changed, not through state of its
 * own.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { showToastDone } from '@/domain/notifications/toastStore';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { repeatVoice } from './repeatVoice';

/** Repeats the last spoken order. The user can hide the button for good. `compact` shows only its icon. */
export function LastQrVoiceButton({ compact = false }: { compact?: boolean }) {
  const { t } = useTranslation();
  // All three must hold: with `voiceLanguage` at "off" the button is gone even if the other two
  // are on. Selecting the combined answer avoids a render when a preference changes without
  // changing that answer.
  const isShown = useNotificationPreferencesStore(
    ({ qrVoiceAnnouncements, voiceLanguage, showLastQrVoiceButton }) =>
      qrVoiceAnnouncements && voiceLanguage !== 'off' && showLastQrVoiceButton,
  );
  const hide = useNotificationPreferencesStore((preferences) => preferences.setShowLastQrVoiceButton);
  // Has to stay below the hooks, as React needs the same hooks in the same order on every render.
  if (!isShown) return null;
  return (
    <View style={styles.row}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t.billingLastQrRepeat}
        hitSlop={4}
        onPress={repeatVoice}
        style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
      >
        <Icon name="volume-high-outline" size={compact ? IconSize.sm : IconSize.xs} color={Colors.primary} />
        {!compact && (
          <Text numberOfLines={1} style={styles.label}>
            {t.billingLastQrRepeat}
          </Text>
        )}
      </Pressable>
      {!compact && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.billingLastQrRemoveA11y}
          hitSlop={6}
          onPress={() => {
            // The setter takes whether to show the button, so `false` hides it.
            hide(false);
            // The toast is kept in its own store, so it can still appear after this row has
            // rendered nothing.
            showToastDone({ title: t.billingLastQrHiddenToast });
          }}
          style={({ pressed }) => [styles.close, pressed && styles.pressed]}
        >
          <Icon name="close" size={IconSize.xs} color={Colors.textMutedStrong} />
        </Pressable>
      )}
    </View>
  );
}

/**
 * Sizes and `hitSlop` belong together: the chip reaches 36 + 2 × 4 = 44 in height and the cross 32
 * + 2 × 6 = 44. The row's 48 leaves room for both, which matters because a touch area doesn't
 * extend past its parent's bounds.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    minHeight: 48,
    marginTop: Space[2],
  },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 1,
    gap: Space[1.5],
    minHeight: 36,
    paddingHorizontal: Space[3],
    borderWidth: Layout.divider,
    borderColor: Colors.primaryTintBorder,
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.surface,
  },
  label: { ...Type.label, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.primary },
  close: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.7 },
});
