import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { PaymentSelector } from '@/components/PaymentSelector';
import { useKeyboardShown } from '@/components/useKeyboardShown';
import { useIsLowAndWide } from '@/components/useTabletLayout';
import { Space } from '@/theme';
import { CheckoutCTA } from './CheckoutCTA';

type Props = ComponentProps<typeof CheckoutCTA> &
  Pick<ComponentProps<typeof PaymentSelector>, 'variant' | 'onSelect'>;

/** The payment method and the button that makes the sale. They stay in view however long the order is. */
export function CheckoutBar({ variant, onSelect, ...button }: Props) {
  const isPair = useIsLowAndWide();
  const isTyping = useKeyboardShown();
  return (
    <View style={[styles.bar, isPair && styles.pair]}>
      {/* Hidden while somebody types: above the keyboard there is hardly room for the field. */}
      {!isTyping && (
        <View style={isPair && styles.half}>
          <PaymentSelector
            compact
            variant={variant}
            selected={button.method}
            onSelect={onSelect}
            disabled={button.loading}
          />
        </View>
      )}
      <View style={isPair && styles.half}>
        <CheckoutCTA {...button} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: Space[2] },
  pair: { flexDirection: 'row', alignItems: 'center' },
  half: { flex: 1 },
});
