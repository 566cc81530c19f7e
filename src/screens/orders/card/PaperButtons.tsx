/*
 * Draws two equally wide buttons, one that prints the order's bill and one that asks the caller to
 * show the full details. Printing and its messages are left to `printOrderBillWithFeedback`, which
 * reports back whether it is under way.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import type { PosOrder } from '@/domain/orders/types';
import { printOrderBillWithFeedback } from '@/domain/printing/orderBill';
import { useTranslation } from '@/i18n';
import { Colors, IconSize, Space } from '@/theme';

export function PaperButtons({ order, onDetails }: { order: PosOrder; onDetails: () => void }) {
  const { t } = useTranslation();
  // Set only through the `onPrinting` callback below. While it is true the button is disabled, so
  // another press can't start a second print from this card; it also swaps the label and the icon.
  const [isPrinting, setPrinting] = useState(false);
  return (
    <View style={styles.buttons}>
      <Button
        size="sm"
        variant="ghost"
        label={isPrinting ? t.orderPrintingBill : t.orderPrintBill}
        leftIcon={
          isPrinting ? (
            <ActivityIndicator size="small" color={Colors.textPrimary} />
          ) : (
            <Icon name="print-outline" size={IconSize.xs} color={Colors.textPrimary} />
          )
        }
        disabled={isPrinting}
        onPress={() => void printOrderBillWithFeedback(order, { onPrinting: setPrinting })}
        style={styles.button}
      />
      <Button
        size="sm"
        variant="ghost"
        label={t.orderFullDetails}
        leftIcon={<Icon name="eye-outline" size={IconSize.xs} color={Colors.textPrimary} />}
        onPress={onDetails}
        style={styles.button}
      />
    </View>
  );
}

/**
 * Both buttons have the same `flex`, so the longer label while printing doesn't shift the other
 * button.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  button: { flex: 1, minHeight: 40, paddingHorizontal: Space[2] },
});
