/*
 * Lets staff choose one of the ready-made sets of greeting texts and shows a preview of the chosen
 * one. The choice is read from the signed-in user in the auth store and not kept here, so marked
 * row and preview change together when that user changes. A tap on a row sends its id through
 * useWrite, which also gets the texts for success and failure.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormSection } from '@/components/FormSection';
import { OptionRow } from '@/components/OptionRow';
import { useWrite } from '@/components/useWrite';
import {
  BILL_MESSAGE_PRESET_OPTIONS,
  billMessagePresetFromUser,
  resolveBillMessages,
} from '@/domain/billing/billMessages';
import { refreshRestaurantBillingFromApi, saveBillMessagePreset } from '@/domain/restaurant/billing';
import { useTranslation } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { canManageBillingSettings } from '@/server/session/roles';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';

/** The texts at the top and bottom of the restaurant's bills. */
export function BillMessagePresetPanel() {
  const { t } = useTranslation();
  const user = useAuthStore((state) => state.user);
  const { busy, write } = useWrite();
  // There is no local copy of the choice: a tap alone does not move the mark, the user in the
  // store has to change first.
  const chosen = billMessagePresetFromUser(user);
  // `||` makes an empty name fall back as well, not only a missing one, so the preview never gets
  // a blank restaurant name.
  const { welcomeLines, thankYouLines } = resolveBillMessages(
    chosen,
    restaurantOf(user)?.name || 'Your Restaurant',
  );
  // Runs once when the panel appears. Nothing waits for it: until it is done, the panel shows what
  // the store already holds.
  useEffect(() => {
    void refreshRestaurantBillingFromApi();
  }, []);
  // All rows are closed during a save, so a second choice cannot be sent while the first is under
  // way. Users without the right to manage billing still see the choice and the preview, but
  // cannot tap.
  return (
    <FormSection title="Welcome & thank-you messages">
      <Text style={styles.hint}>
        Warm greetings on customer bills only. KOT tickets stay short and operational.
      </Text>
      <View role="radiogroup" style={styles.options}>
        {BILL_MESSAGE_PRESET_OPTIONS.map(({ id, label, subtitle }) => (
          <OptionRow
            key={id}
            label={label}
            description={subtitle}
            selected={id === chosen}
            loading={busy && id === chosen}
            disabled={busy || !canManageBillingSettings(user?.role)}
            onPress={() =>
              void write({
                body: id,
                send: saveBillMessagePreset,
                title: t.printingSaveFailedTitle,
                failed: t.printingSaveFailed,
                done: { title: 'Bill messages updated', subtitle: 'Applies to customer bills only.' },
              })
            }
          />
        ))}
      </View>
      <View style={styles.preview}>
        <Text style={styles.title}>Preview</Text>
        <Text style={styles.part}>Header</Text>
        <Lines lines={welcomeLines} />
        <Text style={styles.part}>Footer</Text>
        <Lines lines={thankYouLines} />
      </View>
    </FormSection>
  );
}

/**
 * The lines become one text with line breaks, so two lines are drawn as one centred block.
 */
const Lines = ({ lines }: { lines: readonly string[] }) =>
  lines.length > 0 ? (
    <Text style={styles.lines}>{lines.join('\n')}</Text>
  ) : (
    <Text style={[styles.lines, styles.none]}>No welcome message</Text>
  );

/**
 * `none` is listed after `lines` where both are used, so its paler colour wins.
 */
const styles = StyleSheet.create({
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  options: { gap: Space[2] },
  preview: { ...Box.md, gap: Space[2], padding: Layout.cardPadding },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  part: { ...Type.label, color: Colors.textSecondary },
  lines: { ...Type.body, textAlign: 'center', color: Colors.textPrimary },
  none: { color: Colors.textHint },
});
