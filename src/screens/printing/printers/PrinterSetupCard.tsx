/*
 * Summarises how far the printer set-up has come: three steps, the state of the permission and of
 * Bluetooth, and the two default printers. It keeps no state and works everything out from `setUp`
 * on each render, so the steps move on as soon as access, printer or link change. Two things can
 * be pressed: the test step, once access and a printer are there, and a button for access, as long
 * as that is lacking.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { StatePill } from '@/screens/printing/StatePill';
import { Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import type { PrinterSetUp } from './usePrinterSetUp';

/** The steps of the set-up: which are done, and which comes next. */
export function PrinterSetupCard({ setUp }: { setUp: PrinterSetUp }) {
  const { isAllowed, isBlocked, isBluetoothOn, isConnected, billingPrinter, kitchenPrinter } = setUp;
  // Access is tested before the block, so `isBlocked` matters just while access is lacking. The
  // pill and the button further down follow the same order and have to stay in line with this
  // text.
  const accessHint = isAllowed
    ? 'Granted — Tavolex can discover and connect thermal printers.'
    : isBlocked
      ? 'Blocked in system settings. Open Settings to enable printing.'
      : 'Required for Bluetooth printer discovery and connection.';
  // The second step is done when the printer is connected, but active until one is stored. A
  // stored printer without a link is therefore neither, and the step looks faint. The test step
  // needs a stored printer, not a link, and passes no `isDone`, so it never gets a check mark.
  return (
    <RowGroup title="Printer setup">
      <View style={styles.steps}>
        <SetupStep label="1. Nearby devices access" isDone={isAllowed} isActive={!isAllowed} />
        <SetupStep
          label="2. Scan & connect printer"
          isDone={isConnected}
          isActive={isAllowed && !billingPrinter}
        />
        <SetupStep
          label="3. Test print"
          isActive={isAllowed && Boolean(billingPrinter)}
          onPress={() => void setUp.test()}
        />
      </View>
      <View style={styles.state}>
        <View style={styles.texts}>
          <Row label="Nearby devices access" hint={accessHint} />
        </View>
        <View>
          <StatePill
            label={isAllowed ? 'Granted' : isBlocked ? 'Blocked' : 'Required'}
            tone={isAllowed ? 'success' : isBlocked ? 'error' : 'warning'}
          />
        </View>
      </View>
      <View style={styles.state}>
        <View style={styles.texts}>
          <Row
            label="Bluetooth"
            hint={isBluetoothOn ? 'Radio is on' : 'Turn on Bluetooth to scan printers'}
          />
        </View>
        <View>
          <StatePill label={isBluetoothOn ? 'On' : 'Off'} tone={isBluetoothOn ? 'success' : 'warning'} />
        </View>
      </View>
      {!isAllowed && (
        <View style={styles.button}>
          <Button
            fullWidth
            label={isBlocked ? 'Open Settings' : 'Grant access'}
            onPress={() => void setUp.requestAccess()}
          />
        </View>
      )}
      <Row label="Default bill printer" value={billingPrinter?.name ?? 'Not set'} />
      <Row label="Default kitchen printer" value={kitchenPrinter?.name ?? 'Same as billing'} />
    </RowGroup>
  );
}

interface StepProps {
  label: string;
  /**
   * Left out, it counts as false.
   */
  isDone?: boolean;
  /**
   * May be true together with `isDone`, which then decides the look.
   */
  isActive: boolean;
  /** Starts the step. It can be pressed only when the steps before are done. */
  onPress?: () => void;
}

/**
 * Draws one step, as a button if it can be started now and as plain text otherwise.
 */
function SetupStep({ label, isDone = false, isActive, onPress }: StepProps) {
  // Done wins over active, and a step that is neither gets the empty circle.
  const icon = isDone ? 'checkmark-circle' : isActive ? 'radio-button-on' : 'ellipse-outline';
  // The colour of the label, and of the icon too unless the step is active and not yet done. In
  // that case the icon takes the primary colour and the label turns bold, which makes the next
  // step stand out.
  const color = isDone ? Colors.badge.success.text : isActive ? Colors.textPrimary : Colors.textHint;
  const content = (
    <>
      <Icon name={icon} size={IconSize.sm} color={isActive && !isDone ? Colors.primary : color} />
      <Text style={[styles.label, { color }, isActive && !isDone && styles.active]}>{label}</Text>
    </>
  );
  // A step with an action but not yet active ends here as well. This is what keeps the test from
  // being started before access is granted and a printer is stored.
  if (!onPress || !isActive) return <View style={styles.step}>{content}</View>;
  // The row is lower than a comfortable touch target, so `hitSlop` extends the area that reacts by
  // 12 on each side.
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={12}
      onPress={onPress}
      style={({ pressed }) => [styles.step, pressed && styles.pressed]}
    >
      {content}
      <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textHint} />
    </Pressable>
  );
}

/**
 * `state` has a minimum height, so the permission and Bluetooth rows don't shrink below a tap
 * target's height, even though they can't be pressed.
 */
const styles = StyleSheet.create({
  steps: { gap: Space[2], paddingVertical: Space[3] },
  step: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  label: { ...Type.body, flex: 1 },
  pressed: { opacity: 0.6 },
  active: { fontWeight: FontWeight.bold },
  state: { flexDirection: 'row', alignItems: 'center', gap: Space[2], minHeight: Layout.minTapTarget },
  texts: { flex: 1 },
  button: { paddingVertical: Space[3] },
});
