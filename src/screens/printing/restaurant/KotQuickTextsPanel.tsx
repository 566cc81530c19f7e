/*
 * Shows the restaurant's quick kitchen notes as chips, and lets those who may manage billing add,
 * remove or restore them. The list comes from the signed-in user in the auth store. An edit is
 * written as a function from the old list to the new one and goes through `save`, which shows the
 * outcome at once, sends it and then returns to the stored list.
 */
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { Icon } from '@/components/Icon';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import { changeKotQuickTexts, refreshRestaurantBillingFromApi } from '@/domain/restaurant/billing';
import {
  DEFAULT_KOT_QUICK_TEXTS,
  KOT_QUICK_TEXT_MAX_LEN,
  KOT_QUICK_TEXTS_MAX,
  kotQuickTextsFromUser,
  normalizeKotQuickTexts,
  QuickTextsFullError,
  withQuickText,
} from '@/domain/restaurant/kotQuickTexts';
import { useTranslation } from '@/i18n';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { useAuthStore } from '@/server/session/authStore';
import { canManageBillingSettings } from '@/server/session/roles';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

/** The ready-made notes for the kitchen that staff add to an order with one tap. */
export function KotQuickTextsPanel() {
  const { t } = useTranslation();
  const user = useAuthStore((state) => state.user);
  const { busy, write } = useWrite();
  const [typed, setTyped] = useState('');
  /** The new list, shown while it is being saved. */
  const [saving, setSaving] = useState<string[] | null>(null);
  useEffect(() => {
    void refreshRestaurantBillingFromApi();
  }, []);
  // An empty list counts as a value for `??`, so removing the last chip shows no chips during the
  // save instead of bringing the old ones back. Each text is also the React key of its chip, so
  // the list must hold no duplicates.
  const texts = saving ?? kotQuickTextsFromUser(user);
  const mayEdit = canManageBillingSettings(user?.role);
  // Counts the list on screen, which during a save is the new one.
  const isFull = texts.length >= KOT_QUICK_TEXTS_MAX;

  // `change` is used twice: here on the list on screen, and by changeKotQuickTexts, which gets the
  // function and not the finished list. It should therefore depend on nothing but its argument,
  // and must not alter the array it is given.
  const save = async (body: object, change: (texts: string[]) => string[], onDone?: () => void) => {
    // The buttons are closed while busy, but the keyboard's "done" key still calls `add`, so the
    // check is needed here too.
    if (busy) return;
    setSaving(normalizeKotQuickTexts(change(texts)));
    await write({
      body,
      send: () => changeKotQuickTexts(change),
      title: t.printingSaveFailedTitle,
      // The limit can also be met while sending, even if the list on screen had room; that case
      // gets its own message.
      failed: (error) => (error instanceof QuickTextsFullError ? t.kotQuickTextsFull : t.printingSaveFailed),
      done: {
        title: 'Quick KOT texts saved',
        subtitle: 'Shown when creating dine-in, counter, and parcel orders',
      },
      onDone,
    });
    // From here on the user's list is shown again. After a failed save the chip that was added
    // disappears, or the one that was removed returns.
    setSaving(null);
  };
  // Called by the button and by the keyboard's "done" key. The button is closed for blank text and
  // for a full list, the key is not, so both cases are checked here. Typing "  less oil " adds
  // "less oil", and spaces alone do nothing.
  const add = () => {
    const text = typed.trim();
    if (!text) return;
    if (isFull) void dialogs.alert(t.printingSaveFailedTitle, t.kotQuickTextsFull);
    else
      void save(
        { add: text },
        (list) => withQuickText(list, text),
        // Text that was typed since the save began stays.
        () => setTyped((now) => (now.trim() === text ? '' : now)),
      );
  };

  return (
    <FormSection title="Quick KOT texts">
      <Text style={styles.hint}>
        One-tap kitchen notes on order create — e.g. daily vegetable of thali. Up to {KOT_QUICK_TEXTS_MAX}{' '}
        phrases.
      </Text>
      <View style={styles.chips}>
        {texts.map((text) => (
          <View key={text} style={styles.chip}>
            <Text numberOfLines={2} style={styles.text}>
              {text}
            </Text>
            {mayEdit && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={formatMsg(t.kotQuickTextRemove, { text })}
                disabled={busy}
                hitSlop={{ top: 8, bottom: 8, right: 8 }}
                onPress={() => void save({ remove: text }, (list) => list.filter((one) => one !== text))}
                style={({ pressed }) => [styles.remove, (pressed || busy) && styles.faint]}
              >
                <Icon name="close" size={IconSize.xs} color={Colors.textMutedStrong} />
              </Pressable>
            )}
          </View>
        ))}
      </View>
      {mayEdit && (
        <>
          <TextField
            label="Add quick text"
            value={typed}
            onChangeText={setTyped}
            maxLength={KOT_QUICK_TEXT_MAX_LEN}
            returnKeyType="done"
            onSubmitEditing={add}
            trailing={
              <Button size="sm" label="Add" loading={busy} disabled={!typed.trim() || isFull} onPress={add} />
            }
          />
          <Button
            variant="ghost"
            label="Restore defaults"
            disabled={busy}
            onPress={() => void save({ restore: true }, () => [...DEFAULT_KOT_QUICK_TEXTS])}
          />
        </>
      )}
    </FormSection>
  );
}

/**
 * The negative margin of `remove` cancels its right padding: the cross can be tapped beyond its
 * edges without making the chip wider on that side. `flexShrink` on the text lets a long note wrap
 * within the chip, where it would otherwise push the cross out.
 */
const styles = StyleSheet.create({
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    minHeight: 40,
    paddingHorizontal: Space[3],
    borderWidth: Layout.divider,
    borderColor: Colors.border,
    borderRadius: BorderRadius.xl,
    backgroundColor: Colors.surface,
  },
  text: { ...Type.label, flexShrink: 1, color: Colors.textPrimary },
  remove: { padding: Space[2], marginRight: -Space[2] },
  faint: { opacity: 0.45 },
});
