import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { formatCompactInr, type HubStats, type StockTone } from '@/domain/inventory/stockHealth';
import { Box, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { LevelBar } from '../kit/LevelBar';

interface Props {
  /** Missing until they are known. */
  stats: HubStats | undefined;
  consumptionTrend?: string;
  wasteTrend?: string;
}

const scoreTone = (score: number): StockTone => (score >= 85 ? 'success' : score >= 60 ? 'warning' : 'error');

export function InventoryHealthCard({ stats, consumptionTrend, wasteTrend }: Props) {
  const tone = stats && scoreTone(stats.healthScore);
  const low = stats && stats.lowStockCount + stats.criticalCount;
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.title}>Inventory Health</Text>
        <Text style={[styles.score, tone && { color: Colors.badge[tone].text }]}>
          {stats ? `${stats.healthScore}%` : '–'}
        </Text>
      </View>
      <LevelBar percent={stats?.healthScore ?? 0} color={Colors[tone ?? 'success']} />
      <View style={styles.figures}>
        <Figure label="Items" value={stats?.totalItems} color={Colors.primary} />
        <Figure label="Value" value={stats && formatCompactInr(stats.totalValue)} color={Colors.primary} />
        <Figure label="Low Stock" value={low} color={inkOf(low)} />
        <Figure label="Reorder" value={stats?.reorderSoonCount} color={inkOf(stats?.reorderSoonCount)} />
      </View>
      <View style={styles.trends}>
        {consumptionTrend && <Trend icon="trending-up" tone="warning" text={consumptionTrend} />}
        {wasteTrend && <Trend icon="trending-down" tone="success" text={wasteTrend} />}
        {/* Keeps a line free for the trends, which load later: else the page would move. */}
        {!consumptionTrend && !wasteTrend && <Text style={Type.caption}> </Text>}
      </View>
    </View>
  );
}

const inkOf = (count = 0) => Colors.badge[count > 0 ? 'warning' : 'success'].text;

const Figure = ({ label, value = '–', color }: { label: string; value?: string | number; color: string }) => (
  <View style={styles.figure}>
    <Text style={[styles.value, { color }]}>{value}</Text>
    <Text style={styles.label}>{label}</Text>
  </View>
);

const Trend = ({ icon, tone, text }: { icon: IconName; tone: StockTone; text: string }) => (
  <View style={styles.trend}>
    <Icon name={icon} size={IconSize.xs} color={Colors.badge[tone].text} />
    <Text style={[Type.caption, { color: Colors.badge[tone].text }]}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2], padding: Space[3] },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  score: Type.amountSm,
  figures: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: Space[2] },
  figure: { flexShrink: 1 },
  value: { ...Type.bodyLg, fontWeight: FontWeight.bold, fontVariant: ['tabular-nums'] },
  label: { ...Type.caption, color: Colors.textSecondary },
  trends: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[3] },
  trend: { flexDirection: 'row', alignItems: 'center', gap: Space[1] },
});
