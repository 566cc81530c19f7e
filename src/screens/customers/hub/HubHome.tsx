/*
 * Builds the hub's home tab from two separate queries, one for the figures and one for the
 * customers, so either part can show while the other is loading or has failed. Quick actions and
 * "See all" are handed to the parent, which changes the tab, while a customer card opens the
 * detail screen directly.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon, type IconName } from '@/components/Icon';
import type { Load } from '@/components/Load';
import { NotLoaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { SectionTitle } from '@/components/SectionTitle';
import { StatTiles } from '@/components/StatTiles';
import type { CrmDashboardStats } from '@/domain/customers/types';
import { useCrmDashboard, useCustomers } from '@/domain/customers/useCustomers';
import { Box, Colors, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { CustomerCard } from '../CustomerCard';
import { Intro } from '../Intro';
import type { HubSegment } from './HubCustomers';

interface Props {
  onAdd: () => void;
  onShow: (segment: HubSegment) => void;
}

const RECENT = 5;

export function HubHome({ onAdd, onShow }: Props) {
  const navigation = useNavigation();
  const dashboard = useCrmDashboard();
  // Uses the unfiltered list with no search text. The first rows are shown in the order they
  // arrive, as nothing here sorts them or looks at their dates.
  const customers = useCustomers('', 'all');
  // Starts both queries together and waits for both. It is also the retry of the figures, which is
  // why one "Retry" is enough when both have failed.
  const reload = () => Promise.all([dashboard.refetch(), customers.refetch()]);
  const open = (customerId: string) => navigation.navigate('CrmCustomerDetail', { customerId });
  // Customers that were loaded earlier stay visible when a reload fails. Their own error shows
  // only if there are none and the figures show no error: if the dashboard fails but still has old
  // figures, and the customers fail with nothing loaded, the notice appears here. During the first
  // load the space below the heading is empty.
  return (
    <Page onRefresh={reload} width={720}>
      <Intro title="CRM" line="Run customers from your phone — QR, counter, delivery & walk-in" />
      <Figures load={{ data: dashboard.data, isError: dashboard.isError, refetch: reload }} />
      <SectionTitle>Quick actions</SectionTitle>
      <View style={styles.actions}>
        <Action label="Add" icon="person-add-outline" onPress={onAdd} />
        <Action label="Today" icon="today-outline" onPress={() => onShow('today')} />
        <Action label="All" icon="people-outline" onPress={() => onShow('all')} />
        <Action label="VIP" icon="star-outline" onPress={() => onShow('vip')} />
      </View>
      <View style={styles.heading}>
        <SectionTitle>Recent</SectionTitle>
        <Button size="sm" variant="ghost" label="See all" onPress={() => onShow('recent')} />
      </View>
      {customers.data?.rows.slice(0, RECENT).map((customer) => (
        <CustomerCard key={customer.id} customer={customer} onOpen={open} />
      ))}
      {/* If the figures failed to load as well, they have a "Retry" already. One is enough. */}
      {!customers.data && customers.isError && !(dashboard.isError && !dashboard.data) && (
        <NotLoaded load={customers} loading="" />
      )}
      <View style={styles.floatingButton} />
    </Page>
  );
}

/**
 * An error replaces the tiles only when there are no figures at all, so a failed reload leaves the
 * old ones standing.
 */
function Figures({ load }: { load: Load<CrmDashboardStats> }) {
  const { data, isError } = load;
  if (!data && isError) return <NotLoaded load={load} loading="" />;
  // The tiles are drawn during loading too, with dashes, so the page keeps its shape when the
  // figures arrive. `??` lets a real zero show as 0. The revenue tests `data` itself, because the
  // amount has to exist before it can be formatted.
  return (
    <StatTiles
      perRow={3}
      stats={[
        { label: 'Total', value: data?.totalCustomers ?? '–' },
        { label: 'New 30d', value: data?.newCustomers ?? '–' },
        { label: 'Repeat', value: data?.repeatCustomers ?? '–' },
        { label: 'Repeat ₹', value: data ? formatWholeRupees(data.revenueFromRepeatCustomers) : '–' },
        { label: 'Inactive', value: data?.inactive90 ?? '–' },
        { label: 'VIP', value: data?.vipCount ?? '–' },
      ]}
    />
  );
}

/**
 * The visible text also names the button for screen readers, so no separate label is set. `flex:
 * 1` in its style gives the actions in the row equal widths.
 */
const Action = ({ label, icon, onPress }: { label: string; icon: IconName; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.action, pressed && styles.pressed]}
  >
    <Icon name={icon} color={Colors.primary} />
    <Text style={styles.actionLabel}>{label}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', gap: Space[2] },
  action: { ...Box.md, flex: 1, alignItems: 'center', gap: Space[1], paddingVertical: Space[3] },
  pressed: { backgroundColor: Colors.surfaceMuted },
  actionLabel: { ...Type.label, color: Colors.textPrimary },
  /** Room at the end of the page, which the floating button would cover. */
  floatingButton: { height: 56 },
  heading: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
