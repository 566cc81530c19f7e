/*
 * Lays out the notification settings as a page of independent sections. Each section reads the
 * shared preferences store and writes to it directly, so there is no save button and no state to
 * pass between sections. That is also how one section affects another: choosing the language "off"
 * in one disables switches in two others, and the silent mode locks the mute switch. The only
 * local state is whether the mute sheet is open. Options that exclude each other are drawn by one
 * generic radio group at the end.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { ListCard } from '@/components/ListCard';
import { OptionRow } from '@/components/OptionRow';
import { Page } from '@/components/Page';
import { RowGroup } from '@/components/RowGroup';
import { SectionTitle } from '@/components/SectionTitle';
import { SwitchRow } from '@/components/SwitchRow';
import {
  isCriticalCategory,
  type NotificationCategory,
  type NotificationMode,
  useNotificationPreferencesStore,
  type VoiceLanguage,
} from '@/domain/notifications/notificationPreferencesStore';
import { useNotificationMuteStatus } from '@/domain/notifications/useNotificationMuteStatus';
import { speakTestAnnouncement } from '@/domain/voice/orderAnnouncements';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { NotificationMuteSheet } from './NotificationMuteSheet';

/** How the app tells staff about events. A change holds at once, also for the background worker. */
export const NotificationSettingsScreen = () => (
  <Page>
    <ListCard
      icon="notifications-outline"
      title="Restaurant notifications"
      meta="Critical alerts stay on. Routine success messages can stay quiet so billing and KOT work never stop."
    />
    <RestaurantMode />
    <Categories />
    <SoundAndVibration />
    <Voice />
    <OrderAnnouncements />
  </Page>
);

/**
 * The order here is the order on screen. The values are what the store keeps, so a label can be
 * reworded freely while a changed value would no longer match a stored choice.
 */
const MODES: readonly Choice<NotificationMode>[] = [
  { value: 'full', label: 'Full Notifications', description: 'Show all enabled operational popups.' },
  {
    value: 'important',
    label: 'Important Only',
    description: 'Only critical and high priority events can pop up.',
  },
  {
    value: 'silent',
    label: 'Silent Mode',
    description: 'No snackbars. Events go to notification center only.',
  },
];

function RestaurantMode() {
  const { mode, setMode } = useNotificationPreferencesStore();
  return <Choices title="Restaurant Mode" options={MODES} value={mode} onChange={setMode} />;
}

/**
 * Pairs instead of an object, so the order on screen is explicit. Typing the first entry as
 * NotificationCategory rejects a misspelt category, but doesn't demand that a newly added one is
 * listed here.
 */
const CATEGORIES: readonly [NotificationCategory, string][] = [
  ['qr_orders', 'New QR Orders'],
  ['kot_events', 'KOT Events'],
  ['billing_events', 'Billing Events'],
  ['payment_events', 'Payment Events'],
  ['inventory_events', 'Inventory Events'],
  ['staff_events', 'Staff Events'],
  ['marketing', 'Marketing Notifications'],
];

function Categories() {
  const { categories, setCategoryEnabled } = useNotificationPreferencesStore();
  return (
    <RowGroup title="Categories">
      {CATEGORIES.map(([category, label]) => {
        // A critical category is displayed as on whatever the store holds for it, and its switch
        // is disabled, so this screen can't turn it off.
        const isCritical = isCriticalCategory(category);
        return (
          <SwitchRow
            key={category}
            label={label}
            hint={isCritical ? 'Critical alert, always on' : undefined}
            value={isCritical || categories[category]}
            disabled={isCritical}
            onValueChange={(isOn) => setCategoryEnabled(category, isOn)}
          />
        );
      })}
    </RowGroup>
  );
}

/**
 * Two different things meet here: lasting preferences (chime, voice, vibration) and the mute on
 * top of them. Muting only disables the preference switches and leaves their values alone, so
 * after unmuting each is as it was before.
 */
function SoundAndVibration() {
  const [isMuteOpen, setMuteOpen] = useState(false);
  // Taken without a selector, so this section renders again on every change in the store. That is
  // what keeps isMutedByMode below in step with the mode and both kinds of mute.
  const settings = useNotificationPreferencesStore();
  // isMuted covers every cause: a timed mute, a manual one and the silent mode. With mode
  // "silent", qrVoiceMuted false and muteUntil null, no mute is left to explain it, so the mode
  // must be the cause and the mute switch is locked. With muteUntil set as well, the switch works
  // and ends that mute, but the mode still keeps things silent.
  const { isMuted, statusLabel } = useNotificationMuteStatus();
  /** Muted by the Silent Mode, so this switch can't end it: only another mode can. */
  const isMutedByMode = isMuted && !settings.qrVoiceMuted && settings.muteUntil === null;
  return (
    <>
      <RowGroup title="Sound & vibration">
        <SwitchRow
          label="Notification sound"
          hint="Kitchen chime before spoken alerts."
          value={settings.soundAlerts}
          disabled={isMuted}
          onValueChange={settings.setSoundAlerts}
        />
        <SwitchRow
          label="Mute all notification sounds"
          hint={[
            'Orders, snackbars, FCM, and KOT printing still work. Only sound, voice, and vibration are suppressed.',
            ...(isMuted ? [isMutedByMode ? 'Silent Mode' : statusLabel] : []),
          ].join('\n')}
          value={isMuted}
          disabled={isMutedByMode}
          onValueChange={(isOn) => (isOn ? settings.setQrVoiceMuted(true) : settings.unmuteAll())}
        />
        <SwitchRow
          label="Voice announcements"
          hint="Spoken Hindi/English alerts for new orders."
          value={settings.qrVoiceAnnouncements}
          disabled={settings.voiceLanguage === 'off' || isMuted}
          onValueChange={settings.setQrVoiceAnnouncements}
        />
        <SwitchRow
          label="Vibration"
          value={settings.vibrations}
          disabled={isMuted}
          onValueChange={settings.setVibrations}
        />
      </RowGroup>
      <Button
        label="Quick mute — 30 min, 1 hour, or custom"
        variant="secondary"
        fullWidth
        onPress={() => setMuteOpen(true)}
      />
      <NotificationMuteSheet open={isMuteOpen} onClose={() => setMuteOpen(false)} />
    </>
  );
}

/**
 * "off" is a language value of its own, separate from the switch for voice announcements. Both
 * must allow speech before the announcement options below become available.
 */
const LANGUAGES: readonly Choice<VoiceLanguage>[] = [
  { value: 'hi', label: 'Hindi' },
  { value: 'en', label: 'English' },
  { value: 'off', label: 'Off' },
];

/**
 * The language applies to more than new orders, which is why the note warns that "off" also
 * silences spoken KOT print failures.
 */
function Voice() {
  const { voiceLanguage, setVoiceLanguage } = useNotificationPreferencesStore();
  return (
    <>
      <Choices title="Voice Language" options={LANGUAGES} value={voiceLanguage} onChange={setVoiceLanguage} />
      <Text style={styles.note}>
        Also used to announce KOT print failures aloud so a missed kitchen ticket is never silent. Select Off
        to disable the spoken alert (vibration still works).
      </Text>
    </>
  );
}

/**
 * Must stay in ascending order, because nearestVolumeValue goes through it from the end and lets a
 * later, lower value win a tie. For 0.625 it starts with 1, moves to 0.75 (0.125 away against
 * 0.375), then to 0.5, which is also 0.125 away and wins through `<=`. The stored volume needn't
 * be one of these three: the chips mark the nearest one, and the store changes only when a chip is
 * pressed.
 */
const VOLUMES = [
  { value: 0.5, label: 'Low' },
  { value: 0.75, label: 'Medium' },
  { value: 1, label: 'High' },
];

/** The volume among those offered that is closest; of two equally close ones the lower. */
export const nearestVolumeValue = (volume: number): number =>
  VOLUMES.map(({ value }) => value).reduceRight((nearest, value) =>
    Math.abs(value - volume) <= Math.abs(nearest - volume) ? value : nearest,
  );

function OrderAnnouncements() {
  const settings = useNotificationPreferencesStore();
  const isVoiceOff = settings.voiceLanguage === 'off';
  // Stricter than isVoiceOff: the four switches also need announcements to be on. Volume and the
  // test button depend on the language alone, so they can still be used while order announcements
  // are off.
  const isSilent = isVoiceOff || !settings.qrVoiceAnnouncements;
  return (
    <>
      <RowGroup title="QR Order Voice Announcements">
        <SwitchRow
          label="Announce customer name"
          hint="Say the customer name when available (skipped for generic labels like Counter)."
          value={settings.announceCustomerName}
          disabled={isSilent}
          onValueChange={settings.setAnnounceCustomerName}
        />
        <SwitchRow
          label="Announce item names"
          hint="Read item names with smart limits: all items (1–3), first three + others (4–6), or total count (7+)."
          value={settings.announceItemNames}
          disabled={isSilent}
          onValueChange={settings.setAnnounceItemNames}
        />
        <SwitchRow
          label="Repeat once after 15s"
          hint="Plays the announcement a second time so a busy kitchen gets another chance to hear it."
          value={settings.repeatQrAnnouncementOnce}
          disabled={isSilent}
          onValueChange={settings.setRepeatQrAnnouncementOnce}
        />
        <SwitchRow
          label="Show repeat button on billing"
          hint="Small chip at the top of the menu to replay the last QR voice announcement. You can hide it with the × on the chip."
          value={settings.showLastQrVoiceButton}
          disabled={isSilent}
          onValueChange={settings.setShowLastQrVoiceButton}
        />
        <View style={styles.volume}>
          <Text style={styles.label}>Volume</Text>
          <Text style={styles.note}>Spoken-announcement loudness.</Text>
          <ChipRow
            wrap
            accessibilityLabel="Volume"
            options={VOLUMES}
            value={nearestVolumeValue(settings.voiceVolume)}
            disabled={isVoiceOff}
            onChange={settings.setVoiceVolume}
          />
        </View>
      </RowGroup>
      <Button
        label="Test voice"
        variant="secondary"
        fullWidth
        disabled={isVoiceOff}
        onPress={speakTestAnnouncement}
      />
      {isVoiceOff && (
        <Text style={styles.note}>
          Set Voice Language to Hindi or English above to enable spoken announcements.
        </Text>
      )}
    </>
  );
}

/**
 * Value is the exact union of permitted values, so a list typed as Choice<VoiceLanguage> can't
 * contain anything else and onChange needs no cast.
 */
interface Choice<Value extends string> {
  value: Value;
  label: string;
  description?: string;
}

interface ChoicesProps<Value extends string> {
  title: string;
  options: readonly Choice<Value>[];
  value: Value;
  onChange: (value: Value) => void;
}

/**
 * Controlled entirely by its caller: it holds no selection itself, and pressing a row only reports
 * the value. The row is marked once the store has changed and passes the new value back down.
 * Pressing the selected row reports it again. The title doubles as the group's accessibility
 * label.
 */
const Choices = <Value extends string>({ title, options, value, onChange }: ChoicesProps<Value>) => (
  <View role="radiogroup" accessibilityLabel={title} style={styles.choices}>
    <SectionTitle>{title}</SectionTitle>
    {options.map((option) => (
      <OptionRow
        key={option.value}
        label={option.label}
        description={option.description}
        selected={option.value === value}
        onPress={() => onChange(option.value)}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({
  choices: { gap: Space[2] },
  note: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  volume: { gap: Space[1], paddingVertical: Space[3] },
  label: { ...Type.bodyMd, color: Colors.textPrimary },
});
