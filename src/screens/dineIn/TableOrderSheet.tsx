import { useRef, useState } from 'react';
import { FlatList, Keyboard, StyleSheet, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { EmptyState } from '@/components/EmptyState';
import { Icon } from '@/components/Icon';
import { Pill } from '@/components/Pill';
import { useOneJob } from '@/components/useOneJob';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import type { PaymentMethod } from '@/domain/orders/types';
import { receiptSenderOf, sendWhatsAppReceiptAfterPayment } from '@/domain/receipts/sendReceipt';
import type { WhatsAppDeliveryMode } from '@/domain/receipts/types';
import { isValidWhatsAppMobile } from '@/domain/receipts/whatsApp';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { normalizeTableOrderRow, useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthUser } from '@/server/session/user';
import { IconSize, Space, useThemeColors } from '@/theme';
import { BillTotals, GuestCard, MissingBill, PrintChoice, Receipt, usualBillChoices } from './BillParts';
import { type CollectedOrder, collectTablePayment } from './billAndCollect';
import { ChangeRequestBox } from './ChangeRequestBox';
import { LinesHeading, NewLine, SentLine } from './OrderLines';
import { GuestFields, TableKotNote, TotalCard } from './OrderParts';
import { BillFooter, OrderFooter } from './SheetFooter';
import { sendNewLinesToKitchen } from './sendToKitchen';
import { billRows, orderRows, type SheetRow } from './sheetRows';
import { useAskedView, useEndElsewhere, useGuest, useOrderCare, useOwnClosing } from './sheetState';
import { useChangeRequest } from './useChangeRequest';
import { useTableBill } from './useTableBill';

/** A longer name of a table leaves no room for the sheet's title beside it. */
const SHORT_NAME = 10;

interface Props {
  tableId: string;
  tableName: string;
  open: boolean;
  onClosed: () => void;
  paymentMethod: PaymentMethod;
  onPaymentMethod: (method: PaymentMethod) => void;
}

export function TableOrderSheet(props: Props) {
  const { tableId, tableName, open, onClosed, paymentMethod, onPaymentMethod } = props;
  const { language } = useTranslation();
  const colors = useThemeColors();
  const { openTablePicker } = usePosUiStore.getState();
  const row = useDineInStore(({ tableOrders }) => normalizeTableOrderRow(tableOrders[tableId]));
  const { items, sentItems, orderId, billGenerated } = row;
  const total = mergedDineInTotal(sentItems, items);

  const [view, setView] = useAskedView(open, items.length > 0);
  const isBill = view === 'billing';
  const { job, run } = useOneJob<'main' | 'answer'>();
  const { guest, typed, type } = useGuest(tableId, row);
  const [choices, setChoices] = useState(usualBillChoices);
  const choose = (part: Partial<typeof choices>) => setChoices((now) => ({ ...now, ...part }));
  const [isEditingGuest, setEditingGuest] = useState(false);
  const leadsToTables = useRef(false);
  const list = useRef<FlatList<SheetRow>>(null);

  const { request, answer } = useChangeRequest(tableId, orderId);
  const { printsBill } = choices;
  const bill = useTableBill({
    tableId,
    tableName,
    orderId,
    hasLines: sentItems.length > 0,
    isShown: open && isBill,
    printsBill,
    guest,
  });
  useOrderCare(tableId, row, isBill);
  useEndElsewhere(tableName, sentItems.length > 0, job !== null);

  const close = useOwnClosing(open);
  const closeAndGoToTables = () => {
    leadsToTables.current = true;
    close();
  };
  const closeByHand = () => {
    void triggerHaptic('light');
    leadsToTables.current = isBill || billGenerated;
    close();
  };
  const send = () => {
    Keyboard.dismiss();
    const { customerNotes: notes } = row;
    void run('main', () => sendNewLinesToKitchen(tableId, { ...typed, notes }, closeAndGoToTables));
  };
  const editGuest = () => {
    setEditingGuest(true);
    // The fields stand below a bill that can be long.
    setTimeout(() => list.current?.scrollToEnd(), 100);
  };
  const collect = () => {
    Keyboard.dismiss();
    const { sendsReceipt, deliveryMode } = choices;
    const isReceiptWanted = sendsReceipt && usePosSettingsStore.getState().whatsappReceiptEnabled;
    const { user } = useAuthStore.getState();
    const receipt = {
      isPhoneValid: isValidWhatsAppMobile(guest.phone),
      editPhone: editGuest,
      send: (order: CollectedOrder) => sendReceipt(order, deliveryMode, user),
    };
    const payment = {
      tableId,
      tableName,
      amount: total,
      paymentMethod,
      printsBill,
      guest,
      receipt: isReceiptWanted ? receipt : null,
    };
    void run('main', async () => {
      await bill.whenLoaded();
      await collectTablePayment(payment, close);
    });
  };

  const hasLines = items.length + sentItems.length > 0;
  const isBusy = job === 'main';
  const tableBadge = tableName !== '' && (
    <Pill label={tableName} look={{ bg: colors.badge.info.bg, fg: colors.badge.info.text }} />
  );
  const renderRow = (entry: SheetRow) => {
    if (entry.kind === 'heading') return <LinesHeading {...entry} />;
    if (entry.kind === 'notes') {
      return (
        <View style={styles.notes}>
          {sentItems.length === 0 && (
            <>
              <LinesHeading title="Customer" />
              <GuestFields
                typed={typed}
                onType={type}
                nameLabel="Name (optional)"
                phoneLabel="Phone (optional)"
              />
            </>
          )}
          <TableKotNote tableId={tableId} note={row.customerNotes} />
        </View>
      );
    }
    const name = displayMenuItemName(entry.line.menuItem, language);
    return entry.kind === 'new' ? (
      <NewLine line={entry.line} name={name} disabled={isBusy} />
    ) : (
      <SentLine line={entry.line} name={name} />
    );
  };

  return (
    <BottomSheet
      ownScroll
      tabletSide
      maxHeight={0.94}
      open={open}
      onClose={closeByHand}
      onClosed={() => {
        onClosed();
        if (leadsToTables.current) openTablePicker();
      }}
      icon={
        <Icon
          name={isBill ? 'receipt-outline' : 'restaurant-outline'}
          size={IconSize.md}
          color={colors.primary}
        />
      }
      title={isBill ? 'Generate bill' : 'Running order'}
      subtitle={
        isBill
          ? 'Ready to collect'
          : hasLines
            ? 'Review before sending to kitchen'
            : 'Add dishes from the menu'
      }
      action={tableName.length <= SHORT_NAME && tableBadge}
      footer={
        isBill ? (
          <BillFooter
            total={total}
            isLoading={bill.isLoading}
            canRetry={!bill.isNone}
            isBusy={isBusy}
            printsBill={printsBill}
            method={paymentMethod}
            onMethod={onPaymentMethod}
            onCollect={collect}
          />
        ) : (
          hasLines && (
            <OrderFooter
              // While they are being sent, no other button takes the place of this one.
              hasNew={items.length > 0 || isBusy}
              hasSent={sentItems.length > 0}
              isBillOut={billGenerated}
              isBusy={isBusy}
              onSend={send}
              onAddMore={() => {
                void triggerHaptic('light');
                close();
              }}
              onBill={() => {
                void triggerHaptic('medium');
                setView('billing');
              }}
            />
          )
        )
      }
    >
      <FlatList
        ref={list}
        data={isBill ? billRows(row) : orderRows(row, language)}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => renderRow(item)}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <View style={styles.part}>
            {tableName.length > SHORT_NAME && tableBadge}
            {request && (
              <ChangeRequestBox
                request={request}
                isBusy={job === 'answer'}
                onAnswer={(action) => void run('answer', () => answer(action))}
              />
            )}
            {hasLines && <TotalCard isBill={isBill} total={total} />}
            {isBill && hasLines && <GuestCard {...guest} />}
            {!hasLines &&
              (isBill ? (
                <MissingBill isLoading={bill.isLoading} isNone={bill.isNone} onRetry={bill.retry} />
              ) : (
                <EmptyState
                  title="No items yet"
                  subtitle="Add dishes from the menu — they appear here for kitchen."
                />
              ))}
          </View>
        }
        ListFooterComponent={
          isBill && hasLines ? (
            <View style={styles.part}>
              <BillTotals total={total} />
              <PrintChoice
                tableName={tableName}
                printsBill={printsBill}
                onChange={(prints) => {
                  choose({ printsBill: prints });
                  if (prints) bill.printAgain();
                }}
              />
              <Receipt
                choices={choices}
                onChange={choose}
                guest={guest}
                typed={typed}
                onType={type}
                isEditing={isEditingGuest}
                onEdit={editGuest}
                disabled={isBusy}
              />
            </View>
          ) : null
        }
      />
    </BottomSheet>
  );
}

function sendReceipt(order: CollectedOrder, deliveryMode: WhatsAppDeliveryMode, user: AuthUser | null): void {
  void sendWhatsAppReceiptAfterPayment({
    orderId: order.orderId,
    invoiceNumber: order.invoiceNumber,
    customerPhone: order.guest.phone,
    customerName: order.guest.name,
    amountPaid: order.amount,
    paymentMode: order.paymentMethod,
    ...receiptSenderOf(user),
    deliveryMode,
    openDeviceShare: deliveryMode !== 'cloud_api',
  });
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: Space[5], paddingTop: Space[1], paddingBottom: Space[4] },
  part: { gap: Space[3] },
  notes: { gap: Space[3], paddingTop: Space[2] },
});
