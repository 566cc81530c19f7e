/*
 * Turns two counts and a ready-made price text into three labelled tiles; it computes nothing, so
 * the parent has to format the average itself.
 */
import { StatTiles } from '@/components/StatTiles';
import { useTranslation } from '@/i18n';

interface Props {
  activeCount: number;
  pausedCount: number;
  avgPriceLabel: string;
}

export function StatsStrip({ activeCount, pausedCount, avgPriceLabel }: Props) {
  const { t } = useTranslation();
  return (
    <StatTiles
      stats={[
        { label: t.active, value: activeCount },
        { label: t.paused, value: pausedCount },
        { label: t.avg, value: avgPriceLabel },
      ]}
    />
  );
}
