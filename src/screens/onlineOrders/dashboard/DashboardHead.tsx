/*
 * Forms the top of the online orders dashboard: key figures, an optional button to accept all
 * waiting orders, a bar leading to the QR settings, and the search and filter controls. Filter,
 * counts and today's figures come from the parent, and every change goes back up through
 * callbacks, so nothing here filters orders. The settings bar is the exception: it reads the
 * current settings itself, because it has to describe them.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { Icon } from '@/components/Icon';
import { SearchField } from '@/components/SearchField';
import { StatTiles } from '@/components/StatTiles';
import type { OnlineOrdersSummary } from '@/domain/onlineOrders/summary';
import { tableQrSettingsFromUser } from '@/domain/tables/qrSettings';
import { useTranslation } from '@/i18n';
import { useGuestTicketSwitch } from '@/screens/tables/useGuestTicketSwitch';
import { useAuthStore } from '@/server/session/authStore';
import { Box, Colors, IconSize, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import type { AcceptAll } from './useAcceptAll';

/**
 * One object for all three criteria. Each control sends back a full copy with only its own field
 * replaced, so changing the status keeps the channel and the search text.
 */
export interface OnlineFilter {
  channel: string;
  status: string;
  search: string;
}

/**
 * The values are compared with the filter's channel, whereas the labels are only for display.
 * "all" is a value like the others here; the code that applies the filter has to treat it as no
 * restriction.
 */
const CHANNELS = [
  { value: 'all', label: 'All' },
  { value: 'qr-table', label: 'Table QR' },
  { value: 'qr-global', label: 'Store QR' },
  { value: 'takeaway', label: 'Takeaway' },
  { value: 'delivery', label: 'Delivery' },
  { value: 'pre-order', label: 'Pre-orders' },
  { value: 'dine-in', label: 'Dine-in' },
  { value: 'counter', label: 'Counter' },
];

/**
 * A function because the label carries the live count: 3 gives "New 3", 0 gives plain "New". The
 * value stays "new" in both cases, so the chip remains selected when the count changes.
 */
const statuses = (newCount: number) => [
  { value: 'all', label: 'All' },
  { value: 'new', label: newCount > 0 ? `New ${newCount}` : 'New' },
  { value: 'cooking', label: 'Cooking' },
  { value: 'packed', label: 'Packed' },
  { value: 'cancelled', label: 'Cancelled' },
];

interface Props {
  isWide: boolean;
  counts: OnlineOrdersSummary['counts'];
  /** Undefined until the server has answered. */
  today: OnlineOrdersSummary['today'] | undefined;
  filter: OnlineFilter;
  onFilter: (filter: OnlineFilter) => void;
  onSettings: () => void;
  /** Undefined if no order waits, or if the header has this button already. */
  acceptAll: AcceptAll | undefined;
}

export function DashboardHead(props: Props) {
  const { isWide, counts, today, filter, onFilter, onSettings, acceptAll } = props;
  return (
    <>
      <Figures isWide={isWide} counts={counts} today={today} />
      {acceptAll && (
        <Button fullWidth label={acceptAll.label} loading={acceptAll.isBusy} onPress={acceptAll.onPress} />
      )}
      <QrSettingsBar onPress={onSettings} />
      <SearchField
        value={filter.search}
        onChangeText={(search) => onFilter({ ...filter, search })}
        placeholder="Search order, customer, phone…"
      />
      <View>
        <ChipRow
          options={statuses(counts.new)}
          value={filter.status}
          onChange={(status) => onFilter({ ...filter, status })}
        />
        <ChipRow
          options={CHANNELS}
          value={filter.channel}
          onChange={(channel) => onFilter({ ...filter, channel })}
        />
      </View>
    </>
  );
}

/**
 * The first three figures come from counts and are there at once; those for today need the
 * server's answer and show a dash until then.
 */
function Figures({ isWide, counts, today }: Pick<Props, 'isWide' | 'counts' | 'today'>) {
  // `??` replaces only a missing value, so a day without orders shows 0 and not the dash.
  const stats = [
    { label: 'New', value: counts.new, color: '#d97706' },
    { label: 'Cooking', value: counts.cooking, color: Colors.primary },
    { label: 'Packed', value: counts.packed, color: '#16a34a' },
    { label: 'Today', value: today?.orders ?? '—' },
  ];
  // Narrow screens get these four tiles only. Wide ones get a fixed tile width and two more, for
  // revenue and average ticket.
  if (!isWide) return <StatTiles stats={stats} />;
  return (
    <StatTiles
      tileWidth={132}
      stats={[
        ...stats,
        { label: 'Revenue', value: today ? formatWholeRupees(today.revenue) : '—' },
        { label: 'Avg ticket', value: today ? `₹${today.averageTicket}` : '—' },
      ]}
    />
  );
}

/** Shows how guests' orders are accepted at present, and leads to the settings for it. */
function QrSettingsBar({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  // The selector ignores its argument and asks tableQrSettingsFromUser instead. Running it through
  // the auth store means that it is evaluated again when that store changes, so the bar follows a
  // changed setting.
  const isAutoAccept = useAuthStore(() => tableQrSettingsFromUser().autoAcceptTableQrOrders);
  const { isOn } = useGuestTicketSwitch();
  // The ticket switch takes precedence: while it is off, its text is shown whether or not orders
  // are accepted automatically. Only with it on does the hint tell automatic from manual
  // acceptance.
  const hint = !isOn
    ? t.onlineOrdersQrSettingsSummaryKotOff
    : isAutoAccept
      ? t.onlineOrdersQrSettingsSummaryOn
      : t.onlineOrdersQrSettingsSummaryManual;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.bar, pressed && { backgroundColor: Colors.surfaceMuted }]}
    >
      <Icon name="flash" size={IconSize.sm} color={isAutoAccept ? Colors.success : Colors.textHint} />
      <View style={styles.texts}>
        <Text style={[Type.bodyMd, { color: Colors.textPrimary }]}>{t.onlineOrdersQrSettingsBar}</Text>
        <Text style={[Type.caption, { color: Colors.textSecondary }]}>
          {hint} · Dine-in by name is in this sheet
        </Text>
      </View>
      <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textHint} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
  },
  texts: { flex: 1 },
});
