import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { SearchField } from '@/components/SearchField';
import { useSettledText } from '@/components/useSettledText';
import { isCustomerQrPendingAccept, isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import { orderMatchesSearch } from '@/domain/orders/rules/search';
import type { PosOrder } from '@/domain/orders/types';
import { listOpenTableOrdersForTable, orderInList } from '@/domain/tables/tableOrders';
import { orderIdOf, resolveTableRowId } from '@/domain/tables/tableStatus';
import { tableLabel } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { useOrdersOfTable } from '@/domain/tables/useOrdersOfTable';
import { type TranslationTable, useTranslation } from '@/i18n';
import { sanitizeUserFacingError } from '@/server/http';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { formatTableOrderPreviewLabel, orderPreviewCustomerName, orderPreviewTotal } from './orderTexts';
import { printGuestOrderTicket } from './tableTickets';

const TYPING_MS = 280;

interface Props {
  open: boolean;
  table: TableRow;
  /** The orders of all tables that the device has loaded already. */
  knownOrders: readonly PosOrder[];
  onClose: () => void;
  onClosed: () => void;
  onSelectOrder: (orderId: string) => void;
  onVerifiedCount: (tableId: string, count: number) => void;
}

/** For a table with several running orders: staff choose the one that they mean. */
export function TableQrOrdersSheet(props: Props) {
  const { open, table, knownOrders, onClose, onClosed, onSelectOrder, onVerifiedCount } = props;
  const { t } = useTranslation();
  const tableId = resolveTableRowId(table);
  const [text, setText] = useState('');
  const search = useSettledText(text.trim(), TYPING_MS);
  const all = useOrdersOfTable(tableId, '', { onCounted: onVerifiedCount });
  const found = useOrdersOfTable(tableId, search, { enabled: search !== '' });
  const [printingId, setPrintingId] = useState('');

  const known = listOpenTableOrdersForTable(tableId, knownOrders);
  const load = search === '' ? all : found;
  // The server's list of open orders lacks guests who have paid in advance, but these too wait for their order to be
  // accepted.
  const paidAhead = known.filter(isPaidAndWaiting);
  const paidBeside = (listed: readonly PosOrder[]) =>
    paidAhead.filter((order) => !listed.some((one) => orderIdOf(one) === orderIdOf(order)));
  const listed = load.data?.orders ?? (search === '' ? known : []);
  const orders = [...paidBeside(listed).filter((order) => orderMatchesSearch(order, search)), ...listed];
  const count = all.data ? all.data.count + paidBeside(all.data.orders).length : known.length;
  const print = (order: PosOrder) => {
    const orderId = orderIdOf(order);
    setPrintingId(orderId);
    void printGuestOrderTicket(orderId, order, 'table_qr_orders_sheet').finally(() => setPrintingId(''));
  };

  const content = () => {
    if (orders.length > 0) {
      return orders.map((order) => (
        <OrderRow
          key={orderIdOf(order)}
          order={order}
          waits={isCustomerQrPendingAccept(orderInList(orderIdOf(order), knownOrders))}
          isPrinting={printingId === orderIdOf(order)}
          canPrint={printingId === ''}
          onPrint={() => print(order)}
          onPress={() => onSelectOrder(orderIdOf(order))}
        />
      ));
    }
    if (load.isFetching) return <ActivityIndicator color={Colors.primary} style={styles.alone} />;
    if (!load.isError) return <Text style={[styles.message, styles.alone]}>{t.tableQrOrdersEmpty}</Text>;
    return (
      <View style={styles.alone}>
        <Text style={styles.message}>{sanitizeUserFacingError(load.error, t.tableErrorLoad)}</Text>
        <Button variant="secondary" label={t.tableRetry} onPress={() => void load.refetch()} />
      </View>
    );
  };
  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      onClosed={onClosed}
      maxHeight={0.78}
      title={tableLabel(table)}
      subtitle={`${countOfOrders(count, t)}${all.isFetching ? ' · …' : ''}`}
    >
      <SearchField
        value={text}
        onChangeText={setText}
        placeholder={t.tableQrOrdersSearchPlaceholder}
        autoCapitalize="none"
      />
      {content()}
    </BottomSheet>
  );
}

function countOfOrders(count: number, t: TranslationTable): string {
  if (count === 0) return t.tableQrOrdersEmpty;
  return `${count} ${count === 1 ? t.tableQrOrdersCountOne : t.tableQrOrdersCountMany}`;
}

interface RowProps {
  order: PosOrder;
  waits: boolean;
  isPrinting: boolean;
  canPrint: boolean;
  onPrint: () => void;
  onPress: () => void;
}

function OrderRow({ order, waits, isPrinting, canPrint, onPrint, onPress }: RowProps) {
  const { t } = useTranslation();
  const isPending = waits || order.guestQrAddOnPending === true;
  const label = [
    formatTableOrderPreviewLabel(order),
    ...(isPending ? [t.tablePendingShort] : []),
    ...(isPaidAndWaiting(order) ? [t.tablePaidShort] : []),
  ].join(' · ');
  return (
    <View style={[styles.row, isPending && styles.waiting]}>
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        style={({ pressed }) => [styles.press, pressed && styles.pressed]}
      >
        <Icon
          name={isPending ? 'hourglass' : 'person'}
          size={IconSize.sm}
          color={isPending ? '#7C2D12' : Colors.textMutedStrong}
        />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.guest}>
            {orderPreviewCustomerName(order, t)}
          </Text>
          <Text style={styles.label}>{label}</Text>
        </View>
        <Text style={styles.guest}>{formatWholeRupees(orderPreviewTotal(order))}</Text>
        <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textSecondary} />
      </Pressable>
      <Button
        size="sm"
        variant="secondary"
        label={t.tableKotShort}
        loading={isPrinting}
        disabled={!canPrint}
        onPress={onPrint}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  alone: { gap: Space[3], paddingVertical: Space[6] },
  message: { ...Type.body, textAlign: 'center', color: Colors.textSecondary },
  row: { ...Frame.md, flexDirection: 'row', alignItems: 'center', paddingRight: Space[2] },
  waiting: { borderWidth: 2, borderColor: '#B93815', backgroundColor: '#FFEDD5' },
  press: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    minHeight: 56,
    padding: Space[2.5],
  },
  pressed: { opacity: 0.7 },
  texts: { flex: 1 },
  guest: { ...Type.body, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  label: { ...Type.caption, color: Colors.textMutedStrong },
});
