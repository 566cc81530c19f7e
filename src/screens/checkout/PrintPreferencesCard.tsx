/*
 * Lets the user choose whether bill and KOT are printed, and shows the order of printing, the
 * invoice number and the progress. The choices belong to the caller; only the folded states live
 * here, in `useFold`, one for the card and one for the timing part inside it. The card works out
 * `flow` once, uses it in its own hint and passes it down to `Timing`. A refused printer
 * permission adds a banner and limits the two switches, but does not change the choices.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { SwitchRow } from '@/components/SwitchRow';
import type { SalePrints } from '@/domain/checkout/salePapers';
import type { PrinterPermissionStatus } from '@/domain/printers/permission';
import { BorderRadius, Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { PrinterPermissionBanner } from './PrinterPermissionBanner';
import { fullPrintOrder, type PrintOrder, type PrintStep, printSteps, shortPrintOrder } from './printWords';

interface Props {
  printBill: boolean;
  printKot: boolean;
  onPrintBillChange: (prints: boolean) => void;
  onPrintKotChange: (prints: boolean) => void;
  order: PrintOrder;
  /** The number of the next invoice. */
  invoicePreview?: string;
  /** Null while nothing is printing. */
  progress: SalePrints | null;
  permission: PrinterPermissionStatus;
  onGrantPrinterAccess: () => void;
  onOpenPrinterSettings: () => void;
  onAdvancedPress: () => void;
}

/** Chooses what is printed for this sale. Folded up it takes one line; it unfolds when printing begins. */
export function PrintPreferencesCard(props: Props) {
  const { printBill, printKot, order, progress, permission } = props;
  const [isOpen, setOpen] = useFold(progress !== null);
  // Only these two count as a refusal. With any other status there is no banner, and both switches
  // work freely.
  const isRefused = permission === 'denied' || permission === 'blocked';
  // The order of two papers means something only if both are printed, and during printing the
  // steps take its place. An empty string stands for "nothing to say" here and in `Timing`.
  const flow = printBill && printKot && !progress ? shortPrintOrder(order) : '';
  // With both papers on, the parts are "Bill", "KOT" and the short order. With only the bill on,
  // `false` and the empty string are filtered out and "Bill" is left without a stray dot.
  const hint = [printBill && 'Bill', printKot && 'KOT', flow].filter(Boolean).join(' · ');
  // During a refusal only a switch that is on gets this hint. It can still be turned off, while
  // one that is off is disabled and cannot be turned on.
  const hintOf = (isOn: boolean) => (isRefused && isOn ? 'Permission required' : undefined);
  return (
    <View style={styles.card}>
      <FoldHead title="Printing preferences" hint={hint} isOpen={isOpen} onPress={() => setOpen(!isOpen)} />
      {isOpen && (
        <>
          {isRefused && (
            <PrinterPermissionBanner
              status={permission}
              onGrantAccess={props.onGrantPrinterAccess}
              onOpenSettings={props.onOpenPrinterSettings}
            />
          )}
          <SwitchRow
            label="Print bill"
            hint={hintOf(printBill)}
            value={printBill}
            disabled={isRefused && !printBill}
            onValueChange={props.onPrintBillChange}
          />
          <View style={{ height: Layout.divider, backgroundColor: Colors.divider }} />
          <SwitchRow
            label="Print KOT"
            hint={hintOf(printKot)}
            value={printKot}
            disabled={isRefused && !printKot}
            onValueChange={props.onPrintKotChange}
          />
          <Timing {...props} flow={flow} />
        </>
      )}
    </View>
  );
}

/**
 * A fold that the user can open and close, and that also reacts when printing begins. The end of
 * printing leaves it as it is, so the last state stays readable.
 */
function useFold(isPrinting: boolean) {
  const [isOpen, setOpen] = useState(false);
  const [wasPrinting, setWasPrinting] = useState(isPrinting);
  // Acts only on the change, not on the state. Opening it whenever `isPrinting` is true would make
  // it impossible to fold up during printing. The new value is stored first, so the repeated
  // drawing finds both equal and stops.
  if (wasPrinting !== isPrinting) {
    setWasPrinting(isPrinting);
    if (isPrinting) setOpen(true);
  }
  return [isOpen, setOpen] as const;
}

function Timing({ invoicePreview, progress, order, flow, onAdvancedPress }: Props & { flow: string }) {
  const [isOpen, setOpen] = useFold(progress !== null);
  const link = <Link label="Advanced printer settings" onPress={onAdvancedPress} />;
  // With no invoice number, order or progress there is nothing to unfold, so the link stands alone
  // instead of behind an empty heading. In the unfolded part it comes again, below the other
  // details.
  if (!invoicePreview && !flow && !progress) return link;
  return (
    <>
      <FoldHead title="Timing & invoice" hint={flow} isOpen={isOpen} onPress={() => setOpen(!isOpen)} />
      {isOpen && (
        <>
          {invoicePreview ? (
            <Text style={[Type.label, { color: Colors.textMutedStrong }]}>Invoice · {invoicePreview}</Text>
          ) : null}
          {flow ? (
            <Pressable
              accessibilityRole="button"
              hitSlop={4}
              onPress={onAdvancedPress}
              style={({ pressed }) => [styles.pill, pressed && styles.pressed]}
            >
              <Icon name="time-outline" size={IconSize.xs} color={Colors.primaryPressed} />
              <Text style={[Type.label, { color: Colors.primaryPressed }]}>{fullPrintOrder(order)}</Text>
            </Pressable>
          ) : null}
          {link}
          {progress && <Progress steps={printSteps(progress, order.kotBillDelaySeconds)} />}
        </>
      )}
    </>
  );
}

/**
 * `as const` keeps the names as literals, which the icon's `name` needs; as plain strings they
 * would not fit its type.
 */
const MARKS = { done: 'checkmark', now: 'ellipsis-horizontal', next: 'ellipse-outline' } as const;

/**
 * The polite live region has a screen reader tell of a new step once it has finished speaking.
 * Labels serve as keys, so two steps of one print run must not share a label.
 */
function Progress({ steps }: { steps: readonly PrintStep[] }) {
  return (
    <View accessibilityLiveRegion="polite" style={styles.progress}>
      {steps.map(({ label, state }) => {
        // Only steps still to come are muted. The finished and the current one share a colour and
        // differ by their icon.
        const ink = state === 'next' ? Colors.textSecondary : Colors.primaryPressed;
        return (
          <View key={label} style={styles.step}>
            <Icon name={MARKS[state]} size={IconSize.xs} color={ink} />
            <Text style={[Type.label, { color: ink }]}>{label}</Text>
          </View>
        );
      })}
    </View>
  );
}

interface FoldHeadProps {
  title: string;
  /** Shown while the card is folded up. */
  hint: string;
  /**
   * Held by the caller: the head only reports the press, and the caller flips the value and draws
   * the content below.
   */
  isOpen: boolean;
  onPress: () => void;
}

/**
 * The hint goes away on unfolding, since the content then says the same in full. The ternary keeps
 * an empty hint from becoming a child of the View, where React Native accepts no bare text.
 */
function FoldHead({ title, hint, isOpen, onPress }: FoldHeadProps) {
  return (
    <Pressable
      accessibilityRole="button"
      aria-expanded={isOpen}
      onPress={onPress}
      style={({ pressed }) => [styles.head, pressed && styles.pressed]}
    >
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {!isOpen && hint ? <Text style={[Type.label, { color: Colors.textSecondary }]}>{hint}</Text> : null}
      </View>
      <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={IconSize.xs} color={Colors.textMutedStrong} />
    </Pressable>
  );
}

function Link({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.link, pressed && styles.pressed]}
    >
      <Text style={[Type.label, { color: Colors.primaryPressed }]}>{label}</Text>
      <Icon name="chevron-forward" size={IconSize.xs} color={Colors.primaryPressed} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: { ...Box.lg, paddingHorizontal: Space[3] },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2], minHeight: Layout.minTapTarget },
  texts: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: Space[2],
    paddingVertical: Space[2],
  },
  title: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: Space[1.5],
    minHeight: 36,
    marginTop: Space[2],
    paddingHorizontal: Space[3],
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.primarySubtle,
  },
  link: { flexDirection: 'row', alignItems: 'center', gap: Space[1], minHeight: 44 },
  progress: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[4], paddingBottom: Space[3] },
  step: { flexDirection: 'row', alignItems: 'center', gap: Space[1] },
  pressed: { opacity: 0.7 },
});
