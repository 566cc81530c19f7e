/*
 * Renders the ranking of sold items as rows with a rank badge, name, revenue, an optional tag, a
 * line of details and a bar. The rows arrive already ranked, with their shares worked out, and are
 * drawn in the given order. Nothing is sorted or loaded here, so the order of the input decides
 * what the bars are measured against.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Pill, type PillLook } from '@/components/Pill';
import { RatioBar } from '@/components/RatioBar';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import { Section } from './Section';
import type { SoldItemRow } from './useTopItemsWithShare';

/**
 * Indexed by `rank - 1`, so ranks start at 1. Rank 4 finds no entry and falls back to "#4".
 */
const badges = ['🥇', '🥈', '🥉'];

const BEST: PillLook = { bg: Colors.badge.success.bg, fg: Colors.badge.success.text };
const LOW: PillLook = { bg: Colors.badge.warning.bg, fg: Colors.badge.warning.text };

/**
 * The two tags exclude each other, as one needs rank 1 and the other a later rank. With three
 * items at 70, 22 and 8 percent, the first is tagged best seller and the third low; the second
 * gets none, since 22 counts only for rank 1. A share of 0 is never tagged low.
 */
export function TopSold({ items }: { items: readonly SoldItemRow[] }) {
  const { t } = useTranslation();
  // The first item sets the full length of the bars: after a first quantity of 40, a quantity of
  // 10 gives the ratio 0.25. The floor of 1 prevents a division by zero.
  const mostSold = Math.max(1, items[0]?.quantity ?? 0);
  return (
    <Section icon="flame-outline" title={t.reportTopSoldTitle} lede={t.reportTopSoldLede}>
      {items.length === 0 && <Text style={styles.details}>{t.reportTopSoldEmpty}</Text>}
      {items.map(({ rank, name, displayName, revenue, quantity, sharePct }) => (
        <View key={`${rank} ${name}`} style={styles.row}>
          <Text style={styles.badge}>{badges[rank - 1] ?? `#${rank}`}</Text>
          <View style={styles.item}>
            <View style={styles.line}>
              <Text numberOfLines={2} style={styles.name}>
                {displayName}
              </Text>
              <Text style={styles.revenue}>{formatRupees(revenue)}</Text>
            </View>
            {rank === 1 && sharePct >= 22 && <Pill label={t.reportTagBestSeller} look={BEST} />}
            {items.length >= 3 && rank > 1 && sharePct > 0 && sharePct <= 10 && (
              <Pill label={t.reportTagLowPerformance} look={LOW} />
            )}
            <Text style={styles.details}>
              {[
                formatRupees(revenue),
                formatMsg(t.reportTopSubOrders, { qty: quantity }),
                formatMsg(t.reportTopSubShare, { pct: sharePct }),
              ].join(' · ')}
            </Text>
            <RatioBar ratio={quantity / mostSold} color={Colors.primary} />
          </View>
        </View>
      ))}
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: Space[3] },
  badge: { ...Type.bodyLg, minWidth: 28, textAlign: 'center', color: Colors.textSecondary },
  item: { flex: 1, gap: Space[1] },
  line: { flexDirection: 'row', gap: Space[3] },
  name: { ...Type.bodyMd, flex: 1, color: Colors.textPrimary },
  revenue: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  details: { ...Type.caption, color: Colors.textSecondary },
});
