import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Icon } from '@/components/Icon';
import { Pill } from '@/components/Pill';
import { useOneJob } from '@/components/useOneJob';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import type { PaymentMethod } from '@/domain/orders/rules/payment';
import { normalizeTableOrderRow, useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, IconSize, Space, Type } from '@/theme';
import { BillView } from './BillView';
import { ChangeRequestBox } from './ChangeRequestBox';
import { OrderView } from './OrderView';
import { useAskedView, useEndElsewhere, useGuest, useOrderCare, useOwnClosing } from './sheetState';
import { useChangeRequest } from './useChangeRequest';

/** With a longer table name there is no room for the sheet's title beside it. */
const SHORT_NAME = 10;

interface Props {
  tableId: string;
  tableName: string;
  open: boolean;
  onClosed: () => void;
  paymentMethod: PaymentMethod;
  onPaymentMethod: (method: PaymentMethod) => void;
}

/** The sheet around a table's order and its bill. */
export function TableOrderSheet(props: Props) {
  const { tableId, open, onClosed, paymentMethod, onPaymentMethod } = props;
  // The name from the opening. While the sheet slides away, another table may be active already.
  const [tableName] = useState(props.tableName);
  const openTablePicker = usePosUiStore((ui) => ui.openTablePicker);
  const row = useDineInStore(({ tableOrders }) => normalizeTableOrderRow(tableOrders[tableId]));
  const { items, sentItems, orderId, billGenerated } = row;

  const [view, setView] = useAskedView(open, items.length > 0);
  const isBill = view === 'billing';
  const { job, run } = useOneJob<'main' | 'answer'>();
  const { guest, typed, type } = useGuest(tableId, row);
  const { request, answer } = useChangeRequest(tableId, orderId);
  useOrderCare(tableId, row, isBill);
  useEndElsewhere(tableName, sentItems.length > 0, job !== null);

  const leadsToTables = useRef(false);
  const closeSheet = useOwnClosing(open);
  const close = (andGoToTables = false) => {
    leadsToTables.current = andGoToTables;
    closeSheet();
  };

  const tableBadge = tableName !== '' && (
    <View style={styles.badge}>
      <Pill label={tableName} look={{ bg: Colors.badge.info.bg, fg: Colors.badge.info.text }} />
    </View>
  );
  const hasHead = tableName.length > SHORT_NAME || request !== null;
  const order = {
    tableId,
    tableName,
    row,
    guest,
    typed,
    onType: type,
    isBusy: job === 'main',
    run: (work: () => Promise<void>) => void run('main', work),
    head: hasHead && (
      <View style={styles.head}>
        {tableName.length > SHORT_NAME && tableBadge}
        {request && (
          <ChangeRequestBox
            key={request.requestId}
            request={request}
            isBusy={job === 'answer'}
            onAnswer={(action) => void run('answer', () => answer(action))}
          />
        )}
      </View>
    ),
  };
  return (
    <BottomSheet
      ownScroll
      tabletSide
      maxHeight={0.94}
      isFinishing={job === 'main'}
      open={open}
      onClose={() => {
        void triggerHaptic('light');
        close(isBill || billGenerated);
      }}
      onClosed={() => {
        onClosed();
        if (leadsToTables.current) openTablePicker();
      }}
      {...wordsOf(isBill, items.length + sentItems.length > 0)}
      icon={
        <Icon
          name={isBill ? 'receipt-outline' : 'restaurant-outline'}
          size={IconSize.md}
          color={Colors.primary}
        />
      }
      action={tableName.length <= SHORT_NAME && tableBadge}
    >
      {isBill ? (
        <BillView
          {...order}
          paymentMethod={paymentMethod}
          onPaymentMethod={onPaymentMethod}
          onCollected={() => close()}
        />
      ) : (
        <OrderView
          {...order}
          onSent={() => close(true)}
          onAddMore={() => close()}
          onBill={() => setView('billing')}
        />
      )}
    </BottomSheet>
  );
}

function wordsOf(isBill: boolean, hasLines: boolean) {
  if (isBill) return { title: 'Generate bill', subtitle: 'Ready to collect' };
  const subtitle = hasLines ? 'Review before sending to kitchen' : 'Add dishes from the menu';
  return { title: 'Running order', subtitle };
}

const styles = StyleSheet.create({
  head: { gap: Space[3] },
  // As high as a line of the sheet's title, to stand level with it.
  badge: { alignSelf: 'flex-start', justifyContent: 'center', minHeight: Type.h3.lineHeight },
});
