/*
 * Lists the devices of the last scan, paired ones before nearby ones, under a title that counts
 * them. Pressing a row passes its device to `setUp.connect`; the progress comes back through the
 * same `setUp` and locks the rows meanwhile. An error is shown below the list and doesn't replace
 * it, so devices and an error can appear together.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { RowGroup } from '@/components/RowGroup';
import { StatusRow } from '@/components/StatusRow';
import type { PrinterDevice } from '@/domain/printers/types';
import { Colors, IconSize, Space, Type } from '@/theme';
import type { PrinterSetUp } from './usePrinterSetUp';

/** The printers that the last scan has found, or why it failed. A tap on one makes it the printer for bills. */
export function FoundPrinters({ setUp }: { setUp: PrinterSetUp }) {
  const { found, billingPrinter, isConnecting, linkJob } = setUp;
  // The order here sets the order of both the rows and the counts. `as const` keeps each variant a
  // literal, as the badge type of `DeviceRow` demands.
  const groups = [
    { devices: found.paired, word: 'paired', badge: { label: 'Paired', variant: 'success' } },
    { devices: found.nearby, word: 'nearby', badge: { label: 'Nearby', variant: 'warning' } },
  ] as const;
  // An empty array disappears in `flatMap`, so a group without devices leaves no "0 nearby". Two
  // paired and three nearby devices give "2 paired  ·  3 nearby"; two paired alone give "2
  // paired".
  const counts = groups.flatMap(({ devices, word }) =>
    devices.length > 0 ? `${devices.length} ${word}` : [],
  );
  // The badge label is part of the key because a device may be in both groups; its id alone would
  // then occur twice. Every row is locked during a connection attempt or any other link job, so a
  // second tap can't start a competing one.
  return (
    <>
      <RowGroup title={counts.join('  ·  ')}>
        {groups.flatMap(({ devices, badge }) =>
          devices.map((device) => (
            <DeviceRow
              key={`${badge.label} ${device.id}`}
              device={device}
              badge={badge}
              isChosen={device.id === billingPrinter?.id}
              isDisabled={isConnecting || linkJob !== null}
              onPress={() => void setUp.connect(device)}
            />
          )),
        )}
      </RowGroup>
      {found.error ? (
        <View style={styles.error}>
          <Icon name="warning-outline" size={IconSize.sm} color={Colors.badge.error.text} />
          <Text accessibilityLiveRegion="polite" style={styles.errorText}>
            {found.error}
          </Text>
        </View>
      ) : null}
    </>
  );
}

interface DeviceRowProps {
  device: PrinterDevice;
  badge: { label: string; variant: 'success' | 'warning' };
  /**
   * Changes just the icon and its colour. The row of the current printer can still be pressed,
   * which calls `connect` for it again.
   */
  isChosen: boolean;
  isDisabled: boolean;
  onPress: () => void;
}

/**
 * The name and the badge are also given as accessibility label and hint, so a screen reader tells
 * whether the device is paired or nearby.
 */
function DeviceRow({ device, badge, isChosen, isDisabled, onPress }: DeviceRowProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={device.name}
      accessibilityHint={badge.label}
      disabled={isDisabled}
      onPress={onPress}
      style={({ pressed }) => [styles.device, (pressed || isDisabled) && styles.faint]}
    >
      <View style={styles.texts}>
        <StatusRow label={device.name} badges={[badge]} />
      </View>
      <Icon
        name={isChosen ? 'checkmark-circle' : 'chevron-forward'}
        size={IconSize.sm}
        color={isChosen ? Colors.primary : Colors.textHint}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  device: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  texts: { flex: 1 },
  faint: { opacity: 0.5 },
  error: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  errorText: { ...Type.label, flex: 1, color: Colors.badge.error.text },
});
