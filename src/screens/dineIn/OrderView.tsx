import { FlatList, Keyboard, StyleSheet, Text, View } from 'react-native';
import { SheetFooter } from '@/components/BottomSheet';
import { EmptyState } from '@/components/EmptyState';
import { mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import { newsIn } from '@/domain/orders/rules/notes';
import { useLineNames } from '@/domain/tables/useLineNames';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, Space, Type } from '@/theme';
import { LinesHeading, NewLine, SentLine } from './OrderLines';
import { GuestFields, TableKotNote, TotalCard } from './OrderParts';
import { OrderFooter } from './SheetFooter';
import { sendNewLinesToKitchen } from './sendToKitchen';
import { orderRows, type SheetRow } from './sheetRows';
import type { OrderInView } from './sheetState';

interface Props extends OrderInView {
  onSent: () => void;
  onAddMore: () => void;
  onBill: () => void;
}

/** A table's order: what the kitchen has, and what will be sent to it next. */
export function OrderView(props: Props) {
  const { tableId, row, typed, onType, isBusy, run, head, onSent, onAddMore, onBill } = props;
  const { t, language } = useTranslation();
  const nameOf = useLineNames();
  const { items, sentItems, customerNotes, orderNotes, billGenerated } = row;
  const hasLines = items.length + sentItems.length > 0;
  const isNoteTold = newsIn(customerNotes, orderNotes) === '';
  const send = () => {
    Keyboard.dismiss();
    run(() => sendNewLinesToKitchen(tableId, typed, onSent));
  };

  const renderRow = (entry: SheetRow) => {
    if (entry.kind === 'heading') return <LinesHeading {...entry} />;
    if (entry.kind === 'new') {
      return <NewLine line={entry.line} name={nameOf(entry.line)} disabled={isBusy} />;
    }
    if (entry.kind === 'sent') return <SentLine line={entry.line} name={nameOf(entry.line)} />;
    return (
      <View style={styles.notes}>
        {sentItems.length === 0 && (
          <>
            <LinesHeading title="Customer" />
            <GuestFields
              typed={typed}
              onType={onType}
              nameLabel="Name (optional)"
              phoneLabel="Phone (optional)"
            />
          </>
        )}
        <TableKotNote tableId={tableId} note={customerNotes} />
        {sentItems.length > 0 && items.length === 0 && (
          // It has its place from the start: otherwise the sheet grows with a quick text's tap, and another one comes
          // under the finger.
          <Text aria-hidden={isNoteTold} style={[styles.late, isNoteTold && styles.hidden]}>
            {t.dineNoteWaits}
          </Text>
        )}
      </View>
    );
  };
  return (
    <>
      <FlatList
        data={orderRows(row, language)}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => renderRow(item)}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <View style={styles.part}>
            {head}
            {hasLines ? (
              <TotalCard isBill={false} total={mergedDineInTotal(sentItems, items)} />
            ) : (
              <EmptyState
                title="No items yet"
                subtitle="Add dishes from the menu — they appear here for kitchen."
              />
            )}
          </View>
        }
      />
      {hasLines && (
        <SheetFooter>
          <OrderFooter
            // `isBusy` keeps "Send to kitchen" in its place while the dishes are sent. Another button there could
            // catch a second tap.
            hasNew={items.length > 0 || isBusy}
            hasSent={sentItems.length > 0}
            isBillOut={billGenerated}
            isBusy={isBusy}
            onSend={send}
            onAddMore={() => {
              void triggerHaptic('light');
              onAddMore();
            }}
            onBill={() => {
              void triggerHaptic('medium');
              onBill();
            }}
          />
        </SheetFooter>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: Space[5], paddingTop: Space[1], paddingBottom: Space[4] },
  part: { gap: Space[3] },
  notes: { gap: Space[3], paddingTop: Space[2] },
  late: { ...Type.caption, color: Colors.badge.warning.text },
  hidden: { opacity: 0 },
});
