import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { IconName } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { normalizeStockDisplay } from '@/domain/inventory/quantities';
import {
  dailyUsageDisplay,
  daysOfStockRemaining,
  formatInrFull,
  materialInventoryValue,
  stockFillPercent,
  stockHealthLooks,
  stockHealthStatus,
} from '@/domain/inventory/stockHealth';
import { materialCategoryLabel, materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { serverNow } from '@/server/session/serverClock';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { formatCompact } from '@/utils/timeFormatter';
import { LevelBar } from '../kit/LevelBar';
import { StatusBadge } from './StatusBadge';

const ICONS: Record<string, IconName> = {
  '': 'restaurant-outline',
  KITCHEN: 'restaurant-outline',
  GROCERY: 'basket-outline',
  READY_TO_SELL: 'fast-food-outline',
};

interface Props {
  material: RawMaterial;
  /** In the last 7 days, in its own unit. */
  weeklyUsed?: number;
  onOpen: (material: RawMaterial) => void;
  onOrder: () => void;
}

export function IngredientPremiumCard({ material, weeklyUsed, onOpen, onOrder }: Props) {
  const { currentStock = 0, unit, category } = material;
  const status = stockHealthStatus(material);
  const { tone } = stockHealthLooks[status];
  const fill = stockFillPercent(material);
  const updated = formatCompact(material.updatedAt, { now: serverNow() });
  const name = materialDisplayName(material);
  const open = () => onOpen(material);
  return (
    <ListCard
      title={name}
      meta={materialCategoryLabel(category).toUpperCase()}
      badge={<StatusBadge status={status} />}
      icon={ICONS[category] ?? 'cube-outline'}
      iconColor={Colors.badge[tone].text}
      onPress={open}
      footer={
        <>
          <Text style={styles.updated}>{updated ? `Updated ${updated}` : 'No recent updates'}</Text>
          <CardLink label="Adjust" of={name} onPress={open} />
          <CardLink label="Order" of={name} onPress={onOrder} />
        </>
      }
    >
      <View style={styles.level}>
        <Text style={styles.stock}>{normalizeStockDisplay(currentStock, unit).display}</Text>
        <Text style={[styles.fill, { color: Colors.badge[tone].text }]}>{fill}%</Text>
      </View>
      <LevelBar percent={fill} color={Colors[tone]} />
      <View style={styles.figures}>
        {figuresOf(material, weeklyUsed).map(([label, value]) => (
          <Text key={label} style={styles.label}>
            {label} <Text style={styles.value}>{value}</Text>
          </Text>
        ))}
      </View>
    </ListCard>
  );
}

function figuresOf(material: RawMaterial, weeklyUsed?: number): [label: string, value: string][] {
  const { minThreshold, unit } = material;
  const value = materialInventoryValue(material);
  const usage = dailyUsageDisplay(material, weeklyUsed);
  const days = daysOfStockRemaining(material, usage?.daily);
  const figures: [string, string | null | undefined | false][] = [
    ['Inventory Value', value > 0 ? formatInrFull(value) : '—'],
    ['Usage', usage?.display],
    ['Reorder Level', minThreshold > 0 && normalizeStockDisplay(minThreshold, unit).display],
    ['Stock For', days !== null && `~${days} days`],
  ];
  return figures.filter((figure): figure is [string, string] => Boolean(figure[1]));
}

const CardLink = ({ label, of, onPress }: { label: string; of: string; onPress: () => void }) => (
  <Pressable accessibilityRole="button" aria-valuetext={of} onPress={onPress} hitSlop={4} style={styles.link}>
    <Text style={styles.linkLabel}>{label}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  level: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: Space[2] },
  stock: { ...Type.bodyLg, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  fill: { ...Type.label, fontWeight: FontWeight.bold },
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[3] },
  label: { ...Type.caption, color: Colors.textSecondary },
  value: { fontWeight: FontWeight.bold, color: Colors.textPrimary },
  updated: { ...Type.caption, flex: 1, alignSelf: 'center', color: Colors.textSecondary },
  link: { minHeight: 36, justifyContent: 'center', paddingHorizontal: Space[2] },
  linkLabel: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
});
