/*
 * Draws a row of tiles that each start one sample print on this device. The TESTS table gives a
 * tile its text, look, print function and the kind of paper it needs; TestPrints adds what changes
 * at run time, and TestTile only draws. The tiles share a single job slot from useOneJob, so while
 * one sample prints none of them can be pressed.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { FormSection } from '@/components/FormSection';
import { Icon, type IconName } from '@/components/Icon';
import { useOneJob } from '@/components/useOneJob';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { usePaperAddresses } from '@/domain/printers/usePaperAddresses';
import { runTestBill, runTestKot, runThermalTest } from '@/domain/printing/testPrints';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { paperSizeOf } from '@/screens/printing/paperSize';
import { BorderRadius, Colors, FontWeight, IconSize, PosIcons, Space, Type } from '@/theme';

/**
 * The label is the text on the tile, its React key and the name of its job, so no two entries may
 * share one. `paper` is looked up in the printer addresses and has to be one of their keys. `as
 * const` keeps the labels as literal types, from which the job type below is built.
 */
const TESTS = [
  {
    label: 'Thermal test',
    icon: 'flask-outline',
    paper: 'billing',
    color: Colors.textMutedStrong,
    print: runThermalTest,
  },
  { label: 'Test bill', icon: PosIcons.orders, paper: 'billing', color: Colors.primary, print: runTestBill },
  {
    label: 'Test KOT',
    icon: PosIcons.dineIn,
    paper: 'kitchen',
    color: Colors.badge.warning.text,
    print: runTestKot,
  },
] as const;

/** Prints samples, to see which printer gets bills and which gets tickets. */
export function TestPrints() {
  const { job, run } = useOneJob<(typeof TESTS)[number]['label']>();
  // A tile opens only if its own paper has an address: with a billing address but no kitchen one,
  // the first two tiles work and "Test KOT" stays disabled.
  const addresses = usePaperAddresses();
  const paperSize = usePosSettingsStore((settings) => settings.paperSize);
  return (
    <FormSection title="Test prints">
      <View style={styles.tiles}>
        {TESTS.map(({ label, icon, color, paper, print }) => (
          <TestTile
            key={label}
            label={label}
            icon={icon}
            color={color}
            isRunning={job === label}
            isDisabled={job !== null || !isNativeAvailable() || !addresses[paper]}
            onPress={() => void run(label, print)}
          />
        ))}
      </View>
      <Text style={styles.hint}>
        Tests use {paperSizeOf(paperSize)} column width. Jobs auto-reconnect if Bluetooth drops.
      </Text>
    </FormSection>
  );
}

/**
 * A running tile is disabled too, since the job slot is taken. The two flags are separate so that
 * the tile at work can look different from those that wait.
 */
interface TileProps {
  label: string;
  icon: IconName;
  color: string;
  isRunning: boolean;
  isDisabled: boolean;
  onPress: () => void;
}

function TestTile({ label, icon, color, isRunning, isDisabled, onPress }: TileProps) {
  // While "Test bill" runs all three tiles are disabled, but only the other two turn faint; the
  // running one keeps its full colour behind the spinner.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={isRunning}
      disabled={isDisabled}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, (pressed || (isDisabled && !isRunning)) && styles.faint]}
    >
      {isRunning ? (
        <ActivityIndicator size="small" color={color} style={styles.icon} />
      ) : (
        <Icon name={icon} size={IconSize.md} color={color} />
      )}
      <Text style={[styles.label, { color }]}>{label}</Text>
    </Pressable>
  );
}

/**
 * `icon` gives the spinner the same square as the icon it replaces, so the label below does not
 * jump.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', gap: Space[2] },
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: Space[2],
    paddingVertical: Space[4],
    paddingHorizontal: Space[1],
    borderWidth: 1,
    borderColor: Colors.border,
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.surface,
  },
  icon: { width: IconSize.md, height: IconSize.md },
  label: { ...Type.label, fontWeight: FontWeight.bold, textAlign: 'center' },
  faint: { opacity: 0.45 },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
