import { ActivityIndicator, Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { PaymentSelector } from '@/components/PaymentSelector';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useKeyboardShown } from '@/components/useKeyboardShown';
import { useIsLowAndWide, useIsLowWindow } from '@/components/useTabletLayout';
import { formatPaymentMethodLabel, PAYMENT_METHODS, type PaymentMethod } from '@/domain/orders/rules/payment';
import { formatMsg, useTranslation } from '@/i18n';
import { useArrival } from '@/platform/secondTap';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { formatIndianNumber } from '@/utils/money';

interface ActionProps {
  title: string;
  subtitle: string;
  hint?: string;
  icon?: IconName;
  isBusy?: boolean;
  disabled?: boolean;
  /** Set it on the less important one of two buttons. */
  isSecond?: boolean;
  /** From `useSteadyTaps`: makes the button pale while it takes no taps. */
  look?: ReturnType<typeof useSteadyTaps>['look'];
  onPress: () => void;
}

function ActionButton({ look, ...props }: ActionProps) {
  const { title, subtitle, hint, icon, isBusy = false, disabled = false, isSecond = false, onPress } = props;
  const ink = isSecond ? Colors.primaryPressed : Colors.textInverse;
  const [ground, pressedGround] = isSecond
    ? [Colors.primarySubtle, Colors.primaryTintBorder]
    : [Colors.primary, Colors.primaryPressed];
  return (
    <Animated.View style={[styles.place, look]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={title}
        accessibilityHint={hint}
        aria-busy={isBusy}
        disabled={disabled || isBusy}
        onPress={onPress}
        style={({ pressed }) => [
          styles.button,
          { backgroundColor: pressed ? pressedGround : ground },
          disabled && styles.disabled,
        ]}
      >
        {isBusy ? (
          <ActivityIndicator size="small" color={ink} />
        ) : (
          icon && <Icon name={icon} size={IconSize.md} color={ink} />
        )}
        <View style={[styles.texts, !icon && styles.centred]}>
          <Text style={[styles.title, !icon && styles.centredText, { color: ink }]}>{title}</Text>
          <Text style={[Type.caption, !icon && styles.centredText, { color: ink }]}>{subtitle}</Text>
        </View>
      </Pressable>
    </Animated.View>
  );
}

interface OrderFooterProps {
  hasNew: boolean;
  hasSent: boolean;
  isBillOut: boolean;
  isBusy: boolean;
  onSend: () => void;
  onAddMore: () => void;
  onBill: () => void;
}

export function OrderFooter(props: OrderFooterProps) {
  const { hasNew, hasSent, isBillOut, isBusy, onSend, onAddMore, onBill } = props;
  // Another tablet may send the dishes or make the bill while a finger is on its way, and then another button stands
  // there.
  const steady = useSteadyTaps(`${hasNew} ${hasSent} ${isBillOut}`);
  if (hasNew) {
    return (
      <ActionButton
        icon="send"
        title="Send to kitchen"
        subtitle="Print KOT · sync order"
        hint="Sends new items to the kitchen. Prints KOT if enabled in Settings."
        isBusy={isBusy}
        look={steady.look}
        onPress={steady(onSend)}
      />
    );
  }
  if (!hasSent) return null;
  if (isBillOut) {
    return (
      <ActionButton
        icon="receipt"
        title="Open bill"
        subtitle="Collect payment"
        isBusy={isBusy}
        look={steady.look}
        onPress={steady(onBill)}
      />
    );
  }
  return (
    <View style={styles.pair}>
      <ActionButton
        isSecond
        title="Add more item"
        subtitle="Keep billing on this table"
        onPress={onAddMore}
      />
      <ActionButton
        title="Generate bill"
        subtitle="Open payment · collect"
        isBusy={isBusy}
        look={steady.look}
        onPress={steady(onBill)}
      />
    </View>
  );
}

interface BillFooterProps {
  /** 0 if the bill has no lines. */
  total: number;
  isLoading: boolean;
  /** The bill could not be loaded, and loading can be tried again. */
  canRetry: boolean;
  isBusy: boolean;
  printsBill: boolean;
  method: PaymentMethod;
  onMethod: (method: PaymentMethod) => void;
  onCollect: () => void;
}

/** The payment method and the button that collects. They stay in view however long the bill is. */
export function BillFooter(props: BillFooterProps) {
  const { total, isLoading, canRetry, isBusy, printsBill, method, onMethod, onCollect } = props;
  const { t } = useTranslation();
  const isTyping = useKeyboardShown();
  const isLow = useIsLowWindow();
  const isPair = useIsLowAndWide();
  // "Collect" appears where "Generate bill" was. The second tap of a double tap must not collect the payment.
  useArrival(true);
  const paper = printsBill ? t.dinePrintBillCheckbox : t.dineCollectOnlyCheckbox;
  const hasBill = total > 0;
  // When the total changes, the button takes no taps for a moment: staff meant the old amount. The same holds when
  // the total first appears, because it moves the payment methods.
  const steady = useSteadyTaps(String(total), '', true);
  return (
    <View style={[styles.bill, isPair && styles.beside]}>
      {/* Hidden while somebody types: above the keyboard there is hardly room for the field. */}
      {hasBill && !isTyping && (
        <View style={[styles.bill, isPair && styles.half]}>
          {!isLow && (
            <View style={styles.payment}>
              <Text style={styles.paymentTitle}>Payment method</Text>
              <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>
                Tap how the guest is paying
              </Text>
            </View>
          )}
          <PaymentSelector
            compact
            choices={PAYMENT_METHODS.map((key) => [key, formatPaymentMethodLabel(key, t)])}
            selected={method}
            disabled={isBusy}
            onSelect={(key) => {
              void triggerHaptic('light');
              if (key !== 'pay_later') onMethod(key);
            }}
          />
        </View>
      )}
      <ActionButton
        hint="Marks order paid and frees the table."
        look={steady.look}
        isBusy={isBusy}
        disabled={!hasBill}
        onPress={steady(onCollect)}
        {...(isBusy
          ? { icon: 'hourglass-outline', title: 'Completing…', subtitle: 'Securely updating this order' }
          : hasBill
            ? {
                icon: 'checkmark-circle',
                title: formatMsg(t.dineCollectAmount, { amount: formatIndianNumber(total) }),
                subtitle: [formatPaymentMethodLabel(method, t), paper].join(' · '),
              }
            : missingBillWords(isLoading, canRetry))}
      />
    </View>
  );
}

function missingBillWords(isLoading: boolean, canRetry: boolean) {
  if (isLoading) {
    return {
      icon: 'hourglass-outline',
      title: 'Loading bill…',
      subtitle: 'Fetching items for this table',
    } as const;
  }
  return {
    icon: 'alert-circle-outline',
    title: 'Bill not ready',
    subtitle: canRetry ? 'Tap Retry above, then collect' : 'Items required before collect',
  } as const;
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', gap: Space[2] },
  place: { flexGrow: 1, flexShrink: 1 },
  button: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[3],
    minHeight: 60,
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
    borderRadius: BorderRadius.lg,
  },
  bill: { gap: Space[2] },
  beside: { flexDirection: 'row', alignItems: 'center' },
  half: { flex: 1 },
  disabled: { opacity: 0.5 },
  texts: { flexGrow: 1, flexShrink: 1 },
  centred: { flexGrow: 0 },
  centredText: { textAlign: 'center' },
  title: { ...Type.bodyLg, fontWeight: FontWeight.bold, fontVariant: ['tabular-nums'] },
  payment: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
  },
  paymentTitle: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
