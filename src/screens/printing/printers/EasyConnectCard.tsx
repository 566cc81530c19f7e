/*
 * Offers one large button whose label and action both come from `setUp.nextStep`, so this card
 * doesn't decide itself what has to be done next. Around it are a status line, the steps as small
 * labels and links to the Bluetooth settings and to forgetting the stored printers. Results of a
 * scan are listed below the card if its origin is 'top'.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { StatePill } from '@/screens/printing/StatePill';
import { BorderRadius, Colors, IconSize, PosIcons, Space, Type } from '@/theme';
import { FoundPrinters } from './FoundPrinters';
import type { PrinterSetUp } from './usePrinterSetUp';

/**
 * The numbers are part of the texts, so a changed order needs new numbers. Each text is also the
 * React key of its label and must be unique.
 */
const STEPS = ['1. Turn printer on', '2. Tap scan', '3. Select printer', '4. Run test print'];

/** Leads to the first printer with one button, which always does the next step. */
export function EasyConnectCard({ setUp }: { setUp: PrinterSetUp }) {
  const { billingPrinter, kitchenPrinter, isConnected, isConnecting, isScanning } = setUp;
  // Undefined without a printer, which does no harm: the status below uses it just in the branch
  // where one is stored.
  const name = billingPrinter?.name;
  // A running attempt comes first, then the stored printer. One named Counter reads "Saved:
  // Counter" without a link and "Ready: Counter" with one.
  const status = isConnecting
    ? 'Connecting...'
    : billingPrinter
      ? `${isConnected ? 'Ready' : 'Saved'}: ${name}`
      : 'No printer selected';
  // The pill knows two states and depends on the link alone, so a stored but unconnected printer
  // still shows Setup. While scanning, the big button's label gives way to the progress text;
  // while connecting, it keeps the label and just shows that it is loading. Forgetting is offered
  // as soon as either of the two printers is stored.
  return (
    <View style={styles.section}>
      <ListCard
        title="Easy printer connect"
        icon={PosIcons.print}
        meta={status}
        badge={<StatePill label={isConnected ? 'Ready' : 'Setup'} tone={isConnected ? 'success' : 'error'} />}
        footer={
          <View style={styles.buttons}>
            <Button
              fullWidth
              size="lg"
              label={isScanning ? 'Scanning...' : setUp.nextStep.label}
              loading={isScanning || isConnecting}
              leftIcon={
                <Icon
                  name={billingPrinter ? 'refresh-outline' : PosIcons.search}
                  size={IconSize.sm}
                  color={Colors.textInverse}
                />
              }
              onPress={setUp.nextStep.take}
            />
            <FieldRow>
              <Button label="Bluetooth settings" variant="ghost" onPress={setUp.openBluetoothSettings} />
              {(billingPrinter || kitchenPrinter) && (
                <Button label="Forget old printer" variant="ghost" onPress={() => void setUp.forget()} />
              )}
            </FieldRow>
          </View>
        }
      >
        <View style={styles.steps}>
          {STEPS.map((step) => (
            <Text key={step} style={styles.step}>
              {step}
            </Text>
          ))}
        </View>
      </ListCard>
      {setUp.scannedFrom === 'top' && <FoundPrinters setUp={setUp} />}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: Space[3] },
  buttons: { flex: 1, gap: Space[2] },
  steps: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[1.5], paddingTop: Space[1] },
  step: {
    ...Type.caption,
    paddingVertical: Space[1],
    paddingHorizontal: Space[2],
    borderRadius: BorderRadius.sm,
    color: Colors.textMutedStrong,
    backgroundColor: Colors.surfaceMuted,
  },
});
