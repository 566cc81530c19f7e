/*
 * Shows a card for each preset of device settings and applies the preset whose card is tapped. The
 * settings store holds both the id of the active preset and the action that applies one. No state
 * is kept here, so the highlight and the "Active" pill move once the store names another preset.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { SectionTitle } from '@/components/SectionTitle';
import { showToastDone } from '@/domain/notifications/toastStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { StatePill } from '@/screens/printing/StatePill';
import { Colors, IconSize, PosIcons, Space } from '@/theme';

/**
 * `as const` keeps each id a literal type, not a plain string, for the comparison with
 * `activePreset` and the call of `applyPreset`.
 */
const MODES = [
  {
    id: 'fast',
    name: 'Fast billing',
    hint: 'Quick pay · Auto print · No preview',
    icon: PosIcons.flash,
    color: Colors.warning,
  },
  {
    id: 'restaurant',
    name: 'Restaurant',
    hint: 'KOT on · Split by category',
    icon: PosIcons.dineIn,
    color: Colors.success,
  },
  {
    id: 'minimal',
    name: 'Manual printing',
    hint: 'You tap print — nothing automatic',
    icon: PosIcons.print,
    color: Colors.info,
  },
] as const;

/** Each mode changes several settings of this device with one tap. */
export function QuickModes() {
  // Null or an id outside `MODES` matches no card, and then no mode is marked.
  const activePreset = usePosSettingsStore((settings) => settings.activePreset);
  const applyPreset = usePosSettingsStore((settings) => settings.applyPreset);
  return (
    <View style={styles.modes}>
      <SectionTitle>Quick modes</SectionTitle>
      {MODES.map(({ id, name, hint, icon, color }) => (
        <ListCard
          key={id}
          title={name}
          meta={hint}
          icon={icon}
          iconColor={color}
          badge={
            id === activePreset ? (
              <StatePill label="Active" tone="info" />
            ) : (
              <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textHint} />
            )
          }
          style={id === activePreset && styles.active}
          onPress={() => {
            // The active card stays tappable: tapping it applies the same preset again. The toast
            // follows at once, without waiting for a result.
            applyPreset(id);
            showToastDone({ title: 'Quick mode', subtitle: `${name} preset applied.` });
          }}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  modes: { gap: Space[2] },
  active: { backgroundColor: Colors.primarySubtle, borderColor: Colors.primaryTintBorder },
});
