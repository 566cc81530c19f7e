/*
 * Draws a row of up to three equally wide buttons for receiving goods, of which receiving
 * everything is always there and stands out. The other two appear only if their callback is
 * passed, so the parent controls them by leaving the callback out, and no separate flags are
 * needed.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { useTranslation } from '@/i18n';
import { Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

interface Props {
  /** Only where a bill came with the goods. */
  onScan?: () => void;
  /**
   * Required, unlike its neighbours, so the bar is never empty.
   */
  onReceiveAll: () => void;
  /** Only when all goods have come. */
  onMarkComplete?: () => void;
}

/**
 * The bar does nothing itself but pass presses on; whether they are allowed at the moment is for
 * the parent to check, since no button here can be disabled.
 */
export function ReceivingActionBar({ onScan, onReceiveAll, onMarkComplete }: Props) {
  const { t } = useTranslation();
  return (
    <View style={styles.bar}>
      {onScan && <Action icon="camera-outline" label={t.poScanInvoice} onPress={onScan} />}
      <Action isMain icon="checkmark-done" label={t.poReceiveAll} onPress={onReceiveAll} />
      {onMarkComplete && (
        <Action icon="flag-outline" label={t.poReceiveSaveComplete} onPress={onMarkComplete} />
      )}
    </View>
  );
}

interface ActionProps {
  icon: IconName;
  label: string;
  /**
   * Fills the button with the primary colour and reverses the ink; left out, the button is only
   * outlined.
   */
  isMain?: boolean;
  onPress: () => void;
}

/**
 * Icon and words share one ink, because both stand on the same background and have to change
 * together with it.
 */
function Action({ icon, label, isMain = false, onPress }: ActionProps) {
  const ink = isMain ? Colors.textInverse : Colors.primary;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.action, isMain && styles.main, pressed && styles.pressed]}
    >
      <Icon name={icon} size={IconSize.sm} color={ink} />
      <Text style={[styles.label, { color: ink }]}>{label}</Text>
    </Pressable>
  );
}

/**
 * With flex 1 on each action, one button fills the row, and two or three share it evenly. The main
 * style follows action in the list, so its background wins over the one from the box.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: Space[2] },
  action: {
    ...Box.md,
    flex: 1,
    // The icon stands above the words only where there is no room beside them.
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    justifyContent: 'center',
    columnGap: Space[1],
    rowGap: Space[0.5],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[1.5],
    paddingHorizontal: Space[1],
    borderColor: Colors.primary,
  },
  main: { backgroundColor: Colors.primary },
  pressed: { opacity: 0.8 },
  label: { ...Type.label, fontWeight: FontWeight.bold, textAlign: 'center' },
});
