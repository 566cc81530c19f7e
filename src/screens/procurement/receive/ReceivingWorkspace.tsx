import { useNavigation } from '@react-navigation/native';
import { useDeferredValue, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { Page } from '@/components/Page';
import { Segments } from '@/components/Segments';
import { poDisplayAmount, poHasQuotedPricing } from '@/domain/procurement/amounts';
import { computeReceivingStats } from '@/domain/procurement/arrivingGoods';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { once } from '@/platform/secondTap';
import { BorderRadius, Colors, Space, Type } from '@/theme';
import { AmountRows, balanceRows } from '../bills/AmountRows';
import { PaymentFields } from '../bills/PaymentFields';
import { ReceivingActionBar } from './ReceivingActionBar';
import { ReceivingInvoicePanel } from './ReceivingInvoicePanel';
import { ReceivingLineCard } from './ReceivingLineCard';
import { ReceivingLineTable } from './ReceivingLineTable';
import { ReceivingStickyFooter } from './ReceivingStickyFooter';
import { ReceivingSuccessOverlay } from './ReceivingSuccessOverlay';
import { ReceivingWorkspaceHeader } from './ReceivingWorkspaceHeader';
import { useReceiving } from './useReceiving';

type Receiving = ReturnType<typeof useReceiving>;

export function ReceivingWorkspace(subject: Parameters<typeof useReceiving>[0]) {
  const { t } = useTranslation();
  const receiving = useReceiving(subject);
  const { order, lines, summary, bill, mode, busy, isGoodsIn, refused } = receiving;
  const isWide = useWindowDimensions().width >= 720;
  // What fits on a phone is there at once, the other lines a moment later.
  const drawnLines = useDeferredValue(lines.length, 4);
  if (receiving.closed) return <Closed reason={receiving.closed} onTakeBack={receiving.takeBack} />;

  const stats = computeReceivingStats(lines);
  const isBill = mode === 'bill';
  const isPriced = poHasQuotedPricing(order) || (isBill && summary.grandTotal > 0);
  const value = isBill && stats.receivingLines > 0 ? summary.grandTotal : poDisplayAmount(order);
  const saveLabel = isGoodsIn ? t.peSaveAction : isBill ? t.poReceiveSaveComplete : t.poReceiveStockSave;
  const scan = () => void dialogs.alert(t.poScanInvoiceTitle, t.poScanInvoiceComingSoon);
  return (
    <Page
      width={1080}
      footer={
        <ReceivingStickyFooter
          stats={stats}
          grandTotal={summary.grandTotal}
          mode={mode}
          saveLabel={saveLabel}
          saving={busy}
          onSave={receiving.confirm}
        />
      }
    >
      {refused && (
        <View style={styles.refused}>
          <Text accessibilityLiveRegion="polite" style={styles.refusal}>
            {refused}
          </Text>
          <Button label={t.pendingSyncDismiss} variant="ghost" size="sm" onPress={receiving.dismiss} />
        </View>
      )}
      <ReceivingWorkspaceHeader order={order} stats={stats} value={isPriced ? value : null} />
      {!isGoodsIn && (
        <Segments
          value={mode}
          options={[
            { key: 'stock', label: t.poReceiveModeStock, icon: 'cube-outline' },
            { key: 'bill', label: t.poReceiveModeBill, icon: 'receipt-outline' },
          ]}
          onChange={receiving.setMode}
        />
      )}
      {isBill && <ReceivingInvoicePanel bill={bill} onChange={receiving.changeBill} onScan={scan} />}
      {!isGoodsIn && (
        <ReceivingActionBar
          onScan={isBill ? scan : undefined}
          onReceiveAll={once(receiving.receiveAll)}
          onMarkComplete={stats.pendingLines === 0 && !busy ? once(receiving.confirm) : undefined}
        />
      )}
      <FormSection title={t.poLineItemsSection}>
        {isWide ? (
          <TableAndLine receiving={receiving} />
        ) : (
          lines.slice(0, drawnLines).map((_, place) => lineCard(receiving, place))
        )}
      </FormSection>
      {isBill && (
        <FormSection title={t.pePaymentStatus}>
          <PaymentFields bill={bill} grandTotal={summary.grandTotal} onChange={receiving.changeBill} />
          <AmountRows
            rows={[
              { label: t.peTaxable, amount: summary.taxable },
              { label: t.peGrandTotal, amount: summary.grandTotal, tone: 'total' },
              ...balanceRows(t.peBalanceDue, bill.paymentStatus, summary.balanceAmount),
            ]}
          />
        </FormSection>
      )}
      {receiving.saved && (
        <ReceivingSuccessOverlay
          title={isGoodsIn ? t.peSaved : isBill ? t.poReceiveSaved : t.poReceiveStockSaved}
          subtitle="Inventory updated and ready for kitchen operations."
          actionLabel="Continue"
          onAction={receiving.leave}
        />
      )}
    </Page>
  );
}

/** Given what stays the same while other lines change: of thirty cards only that of the typed line is drawn anew. */
function lineCard({ known, typedLines, priced, mode, isGoodsIn, changeLine }: Receiving, place: number) {
  const line = known[place];
  if (!line) return null;
  return (
    <ReceivingLineCard
      key={line.ingredientId}
      known={line}
      typed={typedLines[line.ingredientId]}
      index={place}
      mode={mode}
      lineTotal={priced[place]?.total ?? 0}
      isFixed={isGoodsIn}
      onChange={changeLine}
    />
  );
}

/** From the top of a card to the buttons for its quantity. */
const CARD_HEAD = 76;

/** The quantity of the chosen line stands beside its row, however far down that is. */
function TableAndLine({ receiving }: { receiving: Receiving }) {
  const { t } = useTranslation();
  const { lines } = receiving;
  const [selectedId, setSelectedId] = useState(
    () => (lines.find(({ remaining }) => remaining > 0) ?? lines[0])?.ingredientId,
  );
  const [tops, setTops] = useState<Readonly<Record<string, number>>>({});
  const top = (selectedId && tops[selectedId]) || 0;
  const place = lines.findIndex(({ ingredientId }) => ingredientId === selectedId);
  return (
    <View style={styles.sides}>
      <View style={styles.table}>
        <ReceivingLineTable
          lines={lines}
          selectedId={selectedId}
          onSelect={setSelectedId}
          onPlace={(id, y) => setTops((before) => ({ ...before, [id]: y }))}
        />
      </View>
      <View style={[styles.line, { marginTop: Math.max(0, top - CARD_HEAD) }]}>
        {place < 0 ? <Text style={styles.hint}>{t.poEmptyLines}</Text> : lineCard(receiving, place)}
      </View>
    </View>
  );
}

function Closed({ reason, onTakeBack }: { reason: string; onTakeBack?: () => void }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <View style={styles.closed}>
      <Text style={styles.reason}>{reason}</Text>
      {onTakeBack && <Button label={t.poDeliveryTakeBack} onPress={onTakeBack} />}
      <Button label={t.cancel} variant="ghost" onPress={() => navigation.goBack()} />
    </View>
  );
}

const styles = StyleSheet.create({
  refused: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: Space[2],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.errorBg,
  },
  refusal: { ...Type.body, flexGrow: 1, flexBasis: 200, flexShrink: 1, color: Colors.badge.error.text },
  sides: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[4] },
  table: { flex: 44 },
  line: { flex: 56 },
  hint: { ...Type.body, color: Colors.textSecondary },
  closed: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: Space[4], padding: Space[6] },
  reason: { ...Type.bodyLg, textAlign: 'center', color: Colors.textPrimary },
});
