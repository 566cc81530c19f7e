/*
 * Shows stock against its minimum as a bar, with the percentage below it if wanted. The ratio sets
 * the length and, together with the current amount, the tone that colours both bar and text.
 */
import { StyleSheet, Text, View } from 'react-native';
import { stockBarTone } from '@/domain/inventory/stockHealth';
import { stockRatio } from '@/domain/inventory/stockRules';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, Space, Type } from '@/theme';
import { LevelBar } from './LevelBar';

interface Props {
  current: number;
  min: number;
  compact?: boolean;
  showLabel?: boolean;
}

/**
 * The label is on by default only in the compact form, and is left out if the minimum isn't above
 * zero.
 */
export function StockProgressBar({ current, min, compact = false, showLabel = compact }: Props) {
  const { t } = useTranslation();
  const ratio = stockRatio(current, min);
  const tone = stockBarTone(ratio, current);
  // A ratio of 0.456 gives 46. The bar is drawn at least 4 percent wide, so that a ratio of 0
  // still shows a sliver, while the text keeps the 0.
  const pct = Math.round(ratio * 100);
  return (
    <View style={styles.bar}>
      <LevelBar percent={Math.max(4, pct)} color={Colors[tone]} height={compact ? 4 : 8} />
      {showLabel && min > 0 && (
        <Text style={[Type.caption, { color: Colors.badge[tone].text }]}>
          {formatMsg(t.inventoryProgressOfMin, { pct })}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ bar: { gap: Space[0.5] } });
