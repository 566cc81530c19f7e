import { Pressable, StyleSheet, Text, View } from 'react-native';
import { selectedButton } from '@/components/browserControls';
import { formatStockAmount, normalizeStockDisplay } from '@/domain/inventory/quantities';
import { stockDotTone } from '@/domain/inventory/stockHealth';
import {
  isMaterialLowStock,
  materialAccuracyLabel,
  materialCategoryLabel,
  materialDisplayName,
} from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { BorderRadius, Box, Colors, FontWeight, Space, Type } from '@/theme';
import { StockProgressBar } from '../kit/StockProgressBar';

interface Props {
  material: RawMaterial;
  selected: boolean;
  onOpen: (material: RawMaterial) => void;
}

export function RawMaterialListRow({ material, selected, onOpen }: Props) {
  const { currentStock = 0, minThreshold, unit, category, accuracyType } = material;
  const isLow = isMaterialLowStock(material);
  const name = materialDisplayName(material);
  const stock = normalizeStockDisplay(currentStock, unit).display;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}, ${stock}`}
      {...selectedButton(selected)}
      onPress={() => onOpen(material)}
      style={({ pressed }) => [styles.row, selected && styles.selected, pressed && styles.pressed]}
    >
      {selected && <View style={styles.mark} />}
      <View style={styles.head}>
        <View style={[styles.dot, { backgroundColor: Colors[stockDotTone(material)] }]} />
        <Text style={styles.name}>{name}</Text>
        <Text style={[styles.stock, isLow && styles.low]}>{stock}</Text>
      </View>
      <Text style={styles.meta}>
        {`${materialCategoryLabel(category).toUpperCase()} · ${materialAccuracyLabel(accuracyType)}`}
      </Text>
      {isLow && minThreshold > 0 && (
        <>
          <Text style={styles.meta}>min {formatStockAmount(minThreshold, unit)}</Text>
          <StockProgressBar compact current={currentStock} min={minThreshold} />
        </>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { ...Box.md, gap: Space[0.5], padding: Space[3], overflow: 'hidden' },
  selected: { backgroundColor: Colors.primarySubtle },
  mark: { position: 'absolute', left: 0, top: 0, bottom: 0, width: 4, backgroundColor: Colors.primary },
  pressed: { opacity: 0.8 },
  head: { flexDirection: 'row', gap: Space[2] },
  dot: { width: 8, height: 8, marginTop: Space[2], borderRadius: BorderRadius.full },
  name: { ...Type.bodyMd, flex: 1, color: Colors.textPrimary },
  stock: { ...Type.bodyMd, flexShrink: 0, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  low: { color: Colors.badge.warning.text },
  meta: { ...Type.caption, color: Colors.textSecondary },
});
