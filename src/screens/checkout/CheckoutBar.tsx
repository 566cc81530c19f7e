import type { ComponentProps } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { PaymentSelector } from '@/components/PaymentSelector';
import { useKeyboardShown } from '@/components/useKeyboardShown';
import { isLowWindow } from '@/components/useTabletLayout';
import { Space } from '@/theme';
import { CheckoutCTA } from './CheckoutCTA';

type Props = ComponentProps<typeof CheckoutCTA> &
  Pick<ComponentProps<typeof PaymentSelector>, 'variant' | 'onSelect'>;

/** The payment method and the button that makes the sale. They stay in view however long the order is. */
export function CheckoutBar({ variant, onSelect, ...button }: Props) {
  const { width, height } = useWindowDimensions();
  const isLow = isLowWindow(height) && width > height;
  const isTyping = useKeyboardShown();
  return (
    <View style={[styles.bar, isLow && styles.low]}>
      {/* Hidden while somebody types: above the keyboard there is hardly room for the field. */}
      {!isTyping && (
        <View style={isLow && styles.half}>
          <PaymentSelector
            compact
            variant={variant}
            selected={button.method}
            onSelect={onSelect}
            disabled={button.loading}
          />
        </View>
      )}
      <View style={isLow && styles.half}>
        <CheckoutCTA {...button} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: Space[2] },
  low: { flexDirection: 'row', alignItems: 'center' },
  half: { flex: 1 },
});
