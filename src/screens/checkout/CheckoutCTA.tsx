import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useIsLowWindow } from '@/components/useTabletLayout';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { checkoutCtaLabel, checkoutCtaSubtitle } from './words';

interface Props {
  method: CheckoutPaymentMethod;
  total: number;
  /** The sale has been sent to the server. */
  loading: boolean;
  disabled: boolean;
  onPress: () => void;
}

const AMOUNT = /(₹\S+)/;
/** Up to this text size there is room for icon and subtitle. Beyond it they would break a large amount in two. */
const ALL_UP_TO_SCALE = 1.4;
const ALL_UP_TO_SCALE_IF_LOW = 1.1;

/** The button that makes the sale. It says what will happen, and for how much. */
export function CheckoutCTA({ method, total, loading, disabled, onPress }: Props) {
  const { fontScale } = useWindowDimensions();
  const hasRoom = fontScale <= (useIsLowWindow() ? ALL_UP_TO_SCALE_IF_LOW : ALL_UP_TO_SCALE);
  const title = loading ? 'Placing order…' : checkoutCtaLabel(method, total);
  const isInactive = disabled || loading;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      aria-busy={loading}
      disabled={isInactive}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: pressed ? Colors.primaryPressed : Colors.primary },
        isInactive && styles.inactive,
      ]}
    >
      {hasRoom && (
        <View style={styles.icon}>
          <Icon
            name={loading ? 'hourglass-outline' : method === 'pay_later' ? 'document-text' : 'wallet'}
            size={IconSize.sm}
            color={Colors.textInverse}
          />
        </View>
      )}
      <View style={styles.texts}>
        <Text style={styles.title}>
          {title.split(AMOUNT).map((part) => (
            <Text key={part} style={AMOUNT.test(part) && styles.amount}>
              {part}
            </Text>
          ))}
        </Text>
        {hasRoom && (
          <Text style={[Type.caption, { color: Colors.textInverse }]}>
            {loading ? 'One moment' : checkoutCtaSubtitle(method)}
          </Text>
        )}
      </View>
      {!loading && <Icon name="chevron-forward" size={IconSize.sm} color={Colors.textInverse} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: 60,
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
    borderRadius: BorderRadius.lg,
  },
  inactive: { opacity: 0.55 },
  icon: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.md,
    backgroundColor: 'rgba(255, 255, 255, 0.2)',
  },
  texts: { flex: 1 },
  // Larger than the words, because staff read this amount out to the guest.
  amount: { fontSize: 22, lineHeight: 28 },
  title: {
    ...Type.bodyLg,
    fontWeight: FontWeight.bold,
    fontVariant: ['tabular-nums'],
    color: Colors.textInverse,
  },
});
