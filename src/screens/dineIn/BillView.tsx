/*
 * Shows the bill of one table as a list, with the guest and total above, the choices below and a
 * footer that takes the payment. The order and guest come from the parent through props,
 * useTableBill looks after loading and printing, and this component holds the choices for the
 * current bill. Collecting gathers these into one payment object, waits for the bill to load and
 * hands over to collectTablePayment. A receipt, if wanted, is sent through a callback inside that
 * object.
 */
import { useRef, useState } from 'react';
import { FlatList, Keyboard, StyleSheet, View } from 'react-native';
import { SheetFooter } from '@/components/BottomSheet';
import { mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import type { PaymentMethod } from '@/domain/orders/rules/payment';
import { receiptSenderOf, sendWhatsAppReceiptAfterPayment } from '@/domain/receipts/sendReceipt';
import type { WhatsAppDeliveryMode } from '@/domain/receipts/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { isValidWhatsAppMobile } from '@/domain/support/whatsApp';
import { useLineNames } from '@/domain/tables/useLineNames';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthUser } from '@/server/session/user';
import { Space } from '@/theme';
import { BillTotals, GuestCard, MissingBill, PrintChoice, Receipt, usualBillChoices } from './BillParts';
import { type CollectedOrder, collectTablePayment } from './billAndCollect';
import { LinesHeading, SentLine } from './OrderLines';
import { TotalCard } from './OrderParts';
import { BillFooter } from './SheetFooter';
import { billRows, type SheetRow } from './sheetRows';
import type { OrderInView } from './sheetState';
import { useTableBill } from './useTableBill';

interface Props extends OrderInView {
  paymentMethod: PaymentMethod;
  onPaymentMethod: (method: PaymentMethod) => void;
  onCollected: () => void;
}

/** The bill of a table and its payment. */
export function BillView(props: Props) {
  const { tableId, tableName, row, guest, typed, onType, isBusy, run, head } = props;
  const { paymentMethod, onPaymentMethod, onCollected } = props;
  const nameOf = useLineNames();
  const list = useRef<FlatList<SheetRow>>(null);
  // The function itself is passed, so React calls it on mount only. Later changes to the settings
  // do not overwrite what staff chose for this bill.
  const [choices, setChoices] = useState(usualBillChoices);
  // Merges into the latest state rather than the rendered one, so two changes in quick succession
  // both count.
  const choose = (part: Partial<typeof choices>) => setChoices((now) => ({ ...now, ...part }));
  const [isEditingGuest, setEditingGuest] = useState(false);
  const { printsBill } = choices;
  const { sentItems, items, orderId } = row;
  const hasLines = items.length + sentItems.length > 0;
  const total = mergedDineInTotal(sentItems, items);
  // Narrower than hasLines, which counts unsent items too. With two unsent items and none sent,
  // the totals are shown, yet useTableBill is told that there are no lines to bill.
  const hasBill = sentItems.length > 0;
  const bill = useTableBill({ tableId, tableName, orderId, hasLines: hasBill, printsBill, guest });

  const editGuest = () => {
    setEditingGuest(true);
    // The fields are below the bill, which can be long: scroll down to them once they are drawn.
    setTimeout(() => list.current?.scrollToEnd(), 100);
  };
  // Builds the whole payment at the moment of the tap. Amount, method and guest are those on
  // screen then, and a redraw during the wait below does not alter them.
  const collect = () => {
    Keyboard.dismiss();
    const { sendsReceipt, deliveryMode } = choices;
    // The setting is read again here, since it may have been switched off after the choices were
    // made. The Receipt card is hidden in that case, and its old choice must not send anything.
    const isReceiptWanted = sendsReceipt && usePosSettingsStore.getState().whatsappReceiptEnabled;
    const { user } = useAuthStore.getState();
    const receipt = {
      isPhoneValid: isValidWhatsAppMobile(guest.phone),
      editPhone: editGuest,
      // Uses the delivery mode and user captured at the tap, while the order details come from the
      // collected order that is passed in.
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
    run(async () => {
      // Payment waits for the bill. If loading fails with an error, the await throws and
      // collectTablePayment is not reached.
      await bill.whenLoaded();
      await collectTablePayment(payment, onCollected);
    });
  };

  // Rows are told apart by their fields: one with a line is a dish, one with a title is a heading,
  // and others draw nothing. Header and footer belong to the list, so they scroll with a long
  // bill, while the payment footer stays below it. Taps are handled while the keyboard is up, so a
  // button works without closing it first.
  return (
    <>
      <FlatList
        ref={list}
        data={billRows(row)}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) =>
          'line' in item ? (
            <SentLine line={item.line} name={nameOf(item.line)} />
          ) : 'title' in item ? (
            <LinesHeading {...item} />
          ) : null
        }
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <View style={styles.part}>
            {head}
            {hasLines ? (
              <>
                <TotalCard isBill total={total} />
                <GuestCard {...guest} />
              </>
            ) : (
              <MissingBill isLoading={bill.isLoading} isNone={bill.isNone} onRetry={bill.retry} />
            )}
          </View>
        }
        ListFooterComponent={
          hasLines ? (
            <View style={styles.part}>
              <BillTotals total={total} />
              <PrintChoice
                tableName={tableName}
                printsBill={printsBill}
                onChange={(prints) => {
                  choose({ printsBill: prints });
                  // Choosing to print calls this in addition to setting the flag; choosing to
                  // collect without printing changes the flag alone.
                  if (prints) bill.printAgain();
                }}
              />
              <Receipt
                choices={choices}
                onChange={choose}
                guest={guest}
                typed={typed}
                onType={(part) => {
                  // Or the fields would go as soon as the digits look like a whole number.
                  setEditingGuest(true);
                  onType(part);
                }}
                isEditing={isEditingGuest}
                onEdit={editGuest}
                disabled={isBusy}
              />
            </View>
          ) : null
        }
      />
      <SheetFooter>
        <BillFooter
          // Staff have told the guest this total. If another device changes it, the footer counts as new on the
          // screen, which then takes no taps for a moment.
          key={total}
          total={total}
          isLoading={bill.isLoading}
          canRetry={!bill.isNone}
          isBusy={isBusy}
          printsBill={printsBill}
          method={paymentMethod}
          onMethod={onPaymentMethod}
          onCollect={collect}
        />
      </SheetFooter>
    </>
  );
}

/**
 * Starts the sending without waiting for it, so the caller is not held up. The device's share
 * screen is allowed for each mode except "cloud_api". The delivery mode comes after the spread
 * sender fields, so the choice made on the bill takes precedence.
 */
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
});
