/*
 * Shows a bottom sheet that either offers ways to mute or, while muted, a single row to turn the
 * sound on again. Which half appears follows the mute status hook, while the changes go to the
 * preferences store, so the sheet keeps no copy of the mute itself. Fixed choices change the store
 * and close at once. Custom hours are checked first, and the sheet closes only if they were
 * accepted.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { OptionRow } from '@/components/OptionRow';
import { TextField } from '@/components/TextField';
import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { useNotificationMuteStatus } from '@/domain/notifications/useNotificationMuteStatus';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  open: boolean;
  onClose: () => void;
}

/** Mutes and unmutes chime, voice and vibration in two taps. */
export function NotificationMuteSheet({ open, onClose }: Props) {
  const { t } = useTranslation();
  const { isMuted, statusLabel } = useNotificationMuteStatus();
  // Each action is selected on its own, so this component doesn't subscribe to the whole store;
  // what it displays comes from the status hook.
  const muteForMinutes = useNotificationPreferencesStore((muting) => muting.muteForMinutes);
  const muteUntilManual = useNotificationPreferencesStore((muting) => muting.muteUntilManual);
  const unmuteAll = useNotificationPreferencesStore((muting) => muting.unmuteAll);
  // Kept as text, not as a number, so that half-typed input such as "1." survives in the field. It
  // is parsed only on applying.
  const [hours, setHours] = useState('2');
  // Set when the entered hours were refused; shows the error below the field until the text is
  // edited.
  const [isRefused, setRefused] = useState(false);
  const [customOpen, setCustomOpen] = useState(false);

  // Builds a press handler that makes the change first and closes afterwards. It ignores what the
  // change returns, which suits the fixed durations; custom hours go through applyHours because
  // they can be refused.
  const choose = (change: () => void) => () => {
    change();
    onClose();
  };
  const applyHours = () => {
    // Number turns an empty text into 0 and a text like "1,5" into NaN. Neither is greater than 0,
    // so both are refused below without reaching the store.
    const count = Number(hours.trim());
    // The store has the last word: muteForMinutes returns a falsy value for a duration it doesn't
    // accept, such as one that is far too long. "1.5" is passed on as 90 minutes. On refusal the
    // sheet stays open with the text intact, so it can be corrected.
    if (count > 0 && muteForMinutes(count * 60)) onClose();
    else setRefused(true);
  };

  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      title={isMuted ? 'Notifications muted' : 'Notifications on'}
      icon={
        <Icon
          name={isMuted ? 'volume-mute' : 'volume-high'}
          size={IconSize.lg}
          color={isMuted ? Colors.warning : Colors.primary}
        />
      }
      footer={<Button label="Close" variant="ghost" fullWidth onPress={onClose} />}
    >
      <Text style={styles.explanation}>
        Orders, FCM, KOT printing, and snackbars still work. Only sound, voice, and vibration are suppressed.
      </Text>
      {isMuted ? (
        <>
          <Text style={styles.status}>{statusLabel}</Text>
          <OptionRow
            icon="volume-high-outline"
            label="Turn sound on"
            description="Resume chime, voice, and vibration"
            tone="primary"
            onPress={choose(unmuteAll)}
          />
        </>
      ) : (
        <>
          <OptionRow
            icon="time-outline"
            label="Mute for 30 minutes"
            onPress={choose(() => muteForMinutes(30))}
          />
          <OptionRow icon="time-outline" label="Mute for 1 hour" onPress={choose(() => muteForMinutes(60))} />
          <OptionRow
            icon="hourglass-outline"
            label="Mute for custom hours"
            description="Useful during busy service hours"
            expanded={customOpen}
            onPress={() => setCustomOpen(!customOpen)}
          />
          {customOpen && (
            <View style={styles.custom}>
              <View style={styles.hours}>
                <TextField
                  label="Hours"
                  placeholder="Hours"
                  keyboardType="decimal-pad"
                  value={hours}
                  error={isRefused ? t.muteHoursInvalid : null}
                  onChangeText={(text) => {
                    setHours(text);
                    // The error belongs to the text that was refused, so it goes as soon as the
                    // text changes.
                    setRefused(false);
                  }}
                  onSubmitEditing={applyHours}
                />
              </View>
              <Button label="Apply" onPress={applyHours} style={styles.apply} />
            </View>
          )}
          <OptionRow
            icon="volume-mute-outline"
            label="Mute until manually enabled"
            description="Stays silent until you turn sound back on"
            onPress={choose(muteUntilManual)}
          />
        </>
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  explanation: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  status: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.badge.warning.text },
  custom: { flexDirection: 'row', alignItems: 'flex-end', gap: Space[3] },
  hours: { flex: 1 },
  apply: { minHeight: 52 },
});
