/*
 * Shows the invitation to set up a printer as a bottom sheet with a short list of steps and two
 * buttons. It keeps no state: the parent opens and closes it through `visible` and learns the
 * answer from the two callbacks. When the sheet itself reports a close, that takes the same path
 * as the skip button, so dismissing it counts as an answer too.
 */
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon, type IconName } from '@/components/Icon';
import { BorderRadius, Colors, FontWeight, Frame, IconSize, Layout, PosIcons, Space, Type } from '@/theme';

interface Props {
  /**
   * Pressing a button doesn't hide the sheet by itself; the parent has to set this to false in its
   * callbacks.
   */
  visible: boolean;
  onSetup: () => void;
  onSkip: () => void;
}

/**
 * Icon and text of each step, in display order. The icon name also serves as the React key of its
 * row, so two steps must not share an icon.
 */
const STEPS: readonly (readonly [IconName, string])[] = [
  ['shield-checkmark-outline', 'Allow nearby device access for Bluetooth printers'],
  [PosIcons.search, 'Scan and connect your billing printer'],
  [PosIcons.dineIn, 'Optionally link a separate kitchen printer'],
  [PosIcons.print, 'Run a test print to confirm everything works'],
];

export function PrinterOnboardingSheet({ visible, onSetup, onSkip }: Props) {
  return (
    <BottomSheet
      open={visible}
      onClose={onSkip}
      title="Connect your printer"
      subtitle="Set up billing and kitchen printing in a minute, or skip and configure later from Settings."
      icon={
        <View style={styles.badge}>
          <Icon name={PosIcons.print} size={IconSize.lg} color={Colors.primary} />
        </View>
      }
      footer={
        <>
          <Button
            label="Set up printer"
            size="lg"
            fullWidth
            leftIcon={<Icon name={PosIcons.settings} size={IconSize.sm} color={Colors.textInverse} />}
            onPress={onSetup}
          />
          <Button label="Skip for now" variant="ghost" fullWidth onPress={onSkip} />
        </>
      }
    >
      <View style={styles.steps}>
        {STEPS.map(([icon, text]) => (
          <View key={icon} style={styles.step}>
            <Icon name={icon} color={Colors.primary} />
            <Text style={styles.stepText}>{text}</Text>
          </View>
        ))}
      </View>
      <Text style={styles.note}>You can change printers anytime from Settings → Printing and billing.</Text>
    </BottomSheet>
  );
}

/**
 * In `stepText`, `flex: 1` limits the text to the room beside the icon, so that a long step wraps
 * instead of running past the edge.
 */
const styles = StyleSheet.create({
  badge: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.primarySubtle,
  },
  steps: { ...Frame.md, gap: Space[4], padding: Layout.cardPadding, backgroundColor: Colors.surfaceMuted },
  step: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  stepText: { ...Type.body, flex: 1, color: Colors.textPrimary },
  note: { ...Type.label, fontWeight: FontWeight.regular, textAlign: 'center', color: Colors.textSecondary },
});
