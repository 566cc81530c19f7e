/*
 * Previews a stock adjustment: one line with the current stock, the change and the result, and
 * below it a coloured message when verdict has one. Everything is computed from the props, and
 * nothing is saved.
 */
import { StyleSheet, Text, View } from 'react-native';
import { exactStockAmount } from '@/domain/inventory/quantities';
import type { RawMaterial, StockAdjustRequest } from '@/domain/inventory/types';
import { formatMsg, type MessageKey, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';

interface Props extends Pick<StockAdjustRequest, 'type' | 'quantity'> {
  material: RawMaterial;
}

export function StockPreview({ material, type, quantity }: Props) {
  const { t } = useTranslation();
  const { currentStock = 0, minThreshold, unit } = material;
  const isAdded = type === 'add';
  // A reduction stops at 0: taking 5 from 3 shows 0, not -2. An addition has no upper limit.
  const result = isAdded ? currentStock + quantity : Math.max(0, currentStock - quantity);
  // verdict may return undefined; the empty array then leaves both parts undefined and no message
  // is drawn.
  const [message, tone] = verdict(isAdded, result, minThreshold) ?? [];
  return (
    <View style={styles.box}>
      <Text style={styles.sum}>
        {formatMsg(t.inventoryAdjustPreviewLine, {
          current: exactStockAmount(currentStock, unit),
          op: isAdded ? '+' : '−',
          delta: exactStockAmount(quantity, unit),
          result: exactStockAmount(result, unit),
        })}
      </Text>
      {message && tone && <Text style={[Type.label, { color: Colors.badge[tone].text }]}>{t[message]}</Text>}
    </View>
  );
}

type Verdict = [message: MessageKey, tone: 'success' | 'warning' | 'error'];

/**
 * The order matters: running out comes first, even without a minimum. With a minimum of 5,
 * reducing to 0 gives the error, to 4 the warning and to 5 nothing, while adding up to 5 gives the
 * success message.
 */
function verdict(isAdded: boolean, result: number, minimum: number): Verdict | undefined {
  if (!isAdded && result <= 0) return ['inventoryAdjustWillBlock', 'error'];
  if (minimum <= 0) return undefined;
  if (result < minimum) return ['inventoryAdjustPreviewBelow', 'warning'];
  return isAdded ? ['inventoryAdjustPreviewAbove', 'success'] : undefined;
}

const styles = StyleSheet.create({
  box: {
    gap: Space[1],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.surfaceMuted,
  },
  sum: { ...Type.body, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
