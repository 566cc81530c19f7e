/*
 * Leads through three steps (type, customer, details) and saves the pre-order setup at the end.
 * Wizard reads the setup once into its own state, and the steps edit that copy through change.
 * goOn checks the step that is shown and moves on; on the last step it calls saveSetup, then
 * onComplete and onClose. Quick mode presets pickup and starts at the customer step. It is held
 * outside Wizard, so it outlasts a single run.
 */
import { useRef, useState } from 'react';
import { Keyboard, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { CustomerStep } from './wizard/CustomerStep';
import { DetailsStep } from './wizard/DetailsStep';
import { FullSheet } from './wizard/FullSheet';
import { faultOfCustomer, type PreOrderSetup, readSetup, saveSetup } from './wizard/setup';
import { TypeStep } from './wizard/TypeStep';
import { useReturningCustomer } from './wizard/useReturningCustomer';

interface Props {
  visible: boolean;
  onClose: () => void;
  /** Called when the pre-order is filled in, before `onClose`. */
  onComplete?: () => void;
}

/** Asks who gets the pre-order in the cart, how and when. */
export function PreorderWizardModal({ visible, ...wizard }: Props) {
  // Kept above SheetFor because Wizard reads it for its first step: a Wizard that mounts while
  // Quick is on starts at the customer.
  const [isQuick, setQuick] = useState(false);
  return (
    <SheetFor subject={visible}>
      {(_, sheet) => <Wizard {...wizard} {...sheet} isQuick={isQuick} onQuick={setQuick} />}
    </SheetFor>
  );
}

/**
 * The place in this list is the step number. The conditions in the body, the button label and the
 * "of 3" in the header use plain numbers, so a new step has to be added there too.
 */
const STEPS = ['type', 'customer', 'details'] as const;
/**
 * Matches STEPS by index: step 1 is 'customer' here and 'Customer' in the header.
 */
const STEP_NAMES = ['Order type', 'Customer', 'Schedule & details'];

interface WizardProps extends Omit<Props, 'visible'>, SheetState {
  /** Skips the first step: the order will be picked up. */
  isQuick: boolean;
  onQuick: (isQuick: boolean) => void;
}

function Wizard({ open, isQuick, onQuick, onClose, onClosed, onComplete }: WizardProps) {
  // The mode counts only for the first render. Later changes of it go through toggleQuick, which
  // moves the step itself.
  const [step, setStep] = useState(isQuick ? 1 : 0);
  // Read once on mount. Edits stay in this copy until goOn passes it to saveSetup on the last
  // step.
  const [setup, setSetup] = useState(readSetup);
  // Merges into the latest state, not that of the render, so two changes in one go don't undo each
  // other.
  const change = (part: Partial<PreOrderSetup>) => setSetup((before) => ({ ...before, ...part }));
  const { name, email } = setup;
  // A name or email of only spaces counts as empty and is replaced by the known one. Anything else
  // stays exactly as typed.
  const lookup = useReturningCustomer(setup.phone, (known) =>
    // Only fills fields that are still empty.
    change({ name: name.trim() ? name : known.name, email: email.trim() ? email : known.email }),
  );
  const page = useRef<ScrollView>(null);

  // The steps share one ScrollView, which would keep its offset: without the scroll, a step could
  // open halfway down.
  const goTo = (next: number) => {
    Keyboard.dismiss();
    setStep(next);
    page.current?.scrollTo({ y: 0, animated: false });
  };
  // Leaves the wizard from the first step of the mode, which is 1 in Quick, since the type step is
  // skipped there. From step 2 both modes go back to 1. A tap that isSecondTap reports is dropped,
  // so a double tap doesn't go back two steps.
  const goBack = () => {
    if (isSecondTap()) return;
    if (step === 0 || (step === 1 && isQuick)) onClose();
    else goTo(step - 1);
  };
  const toggleQuick = () => {
    if (isSecondTap()) return;
    onQuick(!isQuick);
    // isQuick is still the value from before the tap. When Quick was on, it is now being turned
    // off, and the type and step stay as they are. Turning it on sets pickup and goes to the
    // customer step, even from step 2.
    if (isQuick) return;
    change({ type: 'pickup' });
    goTo(1);
  };
  const goOn = () => {
    if (isSecondTap()) return;
    const isLast = step === STEPS.length - 1;
    // saveSetup does the saving and also returns the fault, if there is one, so it must run only
    // on the last step. Step 1 is checked without saving, and step 0 has nothing to check.
    const fault = isLast ? saveSetup(setup) : step === 1 ? faultOfCustomer(setup) : null;
    if (fault) {
      // The fault holds the arguments of the alert. The step and everything entered stay, so that
      // staff can correct it.
      void dialogs.alert(...fault);
    } else if (isLast) {
      onComplete?.();
      onClose();
    } else {
      goTo(step + 1);
    }
  };

  // The fallback satisfies the type checker, as an array index may give undefined. The steps
  // themselves stay between 0 and 2.
  const [title, hint] = {
    type: ['What type of pre-order?', 'Choose how this order will be fulfilled.'],
    customer: ['Who is this order for?', 'Customer identity is required for every pre-order.'],
    details: [`${fulfillmentTypeLabel(setup.type)} details`, 'When should the kitchen prepare this order?'],
  }[STEPS[step] ?? 'type'] as [string, string];
  return (
    <FullSheet open={open} name="Pre-order setup" onClose={onClose} onClosed={onClosed}>
      <Header step={step} isQuick={isQuick} onBack={goBack} onQuick={toggleQuick} />
      <ScrollView
        ref={page}
        keyboardShouldPersistTaps="handled"
        style={styles.page}
        contentContainerStyle={[styles.column, styles.content]}
      >
        <Heading title={title} hint={hint} />
        {step === 0 && <TypeStep type={setup.type} onChange={(type) => change({ type })} />}
        {step === 1 && <CustomerStep setup={setup} onChange={change} lookup={lookup} />}
        {step === 2 && <DetailsStep setup={setup} onChange={change} />}
      </ScrollView>
      <View style={[styles.column, styles.footer]}>
        <Button fullWidth label={step === 2 ? 'Save & add items' : 'Continue'} onPress={goOn} />
      </View>
    </FullSheet>
  );
}

function Heading({ title, hint }: { title: string; hint: string }) {
  return (
    <View style={styles.heading}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={[Type.body, { color: Colors.textSecondary }]}>{hint}</Text>
    </View>
  );
}

/**
 * Unlike in WizardProps, onQuick takes no value here: the header just reports the tap, and
 * toggleQuick works out the new mode.
 */
interface HeaderProps {
  step: number;
  isQuick: boolean;
  onBack: () => void;
  onQuick: () => void;
}

/**
 * Shows the place in the wizard. At step 1 it says "Step 2 of 3" and fills two of the three
 * segments, and a Quick run starts out like that.
 */
function Header({ step, isQuick, onBack, onQuick }: HeaderProps) {
  return (
    <View style={[styles.column, styles.header]}>
      <View style={styles.bar}>
        <Pressable accessibilityRole="button" accessibilityLabel="Back" onPress={onBack} style={styles.back}>
          <Icon name={step === 0 ? 'close' : 'arrow-back'} size={IconSize.md} color={Colors.textPrimary} />
        </Pressable>
        <View style={styles.barTexts}>
          <Text style={styles.barTitle}>Pre-order setup</Text>
          <Text style={[Type.caption, { color: Colors.textSecondary }]}>
            {`Step ${step + 1} of 3 · ${STEP_NAMES[step]}`}
          </Text>
        </View>
        <Pressable
          accessibilityRole="button"
          onPress={onQuick}
          style={({ pressed }) => [
            styles.mode,
            { borderColor: isQuick ? Colors.primary : Colors.border },
            pressed && styles.pressed,
          ]}
        >
          <Text style={[styles.modeText, { color: isQuick ? Colors.primary : Colors.textMutedStrong }]}>
            {isQuick ? 'Quick' : 'Full'}
          </Text>
        </Pressable>
      </View>
      <View style={styles.progress}>
        {STEPS.map((name, place) => (
          <View
            key={name}
            style={[styles.segment, { backgroundColor: place <= step ? Colors.primary : Colors.border }]}
          />
        ))}
      </View>
    </View>
  );
}

/**
 * The header, the content and the footer share the column style, so on a wide screen they line up
 * in the same centred 640.
 */
const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: 640, alignSelf: 'center', paddingHorizontal: Layout.screenPaddingH },
  header: { gap: Space[2], paddingTop: Space[2] },
  bar: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginLeft: -Space[2] },
  barTexts: { flex: 1 },
  barTitle: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  mode: {
    minWidth: 64,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space[3],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.full,
  },
  modeText: { ...Type.label, fontWeight: FontWeight.bold },
  pressed: { opacity: 0.8 },
  progress: { flexDirection: 'row', gap: Space[1.5] },
  segment: { flex: 1, height: 4, borderRadius: BorderRadius.full },
  page: { flex: 1 },
  content: { gap: Space[4], paddingVertical: Space[4] },
  heading: { gap: Space[1] },
  title: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  footer: { paddingVertical: Space[3] },
});
