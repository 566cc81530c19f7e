/*
 * Runs the screen on which the goods of a purchase order are received, either into stock alone or
 * together with the supplier's bill. The order in view and the typed goods are held by hooks;
 * their lines and totals feed the header, the cards and the footer, and edits go back through the
 * same goods object. A save goes through one job runner, and its result brings up the overlay that
 * leads on to the next page. A closed order replaces the whole form with a notice.
 */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useState } from 'react';
import { FormSection } from '@/components/FormSection';
import { Page } from '@/components/Page';
import { Segments } from '@/components/Segments';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useOneJob } from '@/components/useOneJob';
import type { RawMaterial } from '@/domain/inventory/types';
import { poDisplayAmount, poHasQuotedPricing } from '@/domain/procurement/amounts';
import { computeReceivingStats } from '@/domain/procurement/arrivingGoods';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { once } from '@/platform/secondTap';
import type { AppStackParamList } from '@/screens/routes';
import { AmountRows, balanceRows } from '../bills/AmountRows';
import { PaymentFields } from '../bills/PaymentFields';
import { Closed, closedBecause, Refused } from './DeliveryNotices';
import { ReceivingActionBar } from './ReceivingActionBar';
import { ReceivingInvoicePanel } from './ReceivingInvoicePanel';
import { ReceivingLines } from './ReceivingLines';
import { ReceivingStickyFooter } from './ReceivingStickyFooter';
import { ReceivingSuccessOverlay } from './ReceivingSuccessOverlay';
import { ReceivingWorkspaceHeader } from './ReceivingWorkspaceHeader';
import { changedLines, type ReceiveMode } from './typedGoods';
import { useOrderInView } from './useOrderInView';
import { useSaveGoods } from './useSaveGoods';
import { useTypedGoods } from './useTypedGoods';

interface Props {
  order: PurchaseOrder;
  materials: readonly RawMaterial[];
  /**
   * Read for the first drawing only; later changes of this prop don't switch the mode.
   */
  startMode: ReceiveMode;
  /** Reads the order anew. */
  refetch: () => Promise<{ data: PurchaseOrder | undefined }>;
}

export function ReceivingWorkspace({ order: newest, materials, startMode, refetch }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation<NativeStackNavigationProp<AppStackParamList>>();
  // The same runner is handed to the notices for a closed or refused delivery, so their jobs and
  // the save go through one place.
  const { run } = useOneJob<string>();
  const [chosenMode, setMode] = useState(startMode);
  // The order on screen is taken from this view and not straight from the prop, so the rest of the
  // component should use view.order rather than newest.
  const view = useOrderInView(newest);
  const { order, delivery, isSaved } = view;
  const isGoodsIn = view.goodsIn !== undefined;
  // Goods that are already in the books leave just the bill to finish, so the mode is forced to
  // bill. The mode switch and the action bar are hidden for the same reason, and the lines are
  // fixed.
  const mode = isGoodsIn ? 'bill' : chosenMode;
  const goods = useTypedGoods(view, materials);
  const { lines, summary, changeBill } = goods;
  const { bill } = goods.typed;
  // A saved order isn't tested for being closed. Otherwise the save itself could close the order,
  // and the notice would take the place of the overlay that reports the success.
  const closed = isSaved ? null : closedBecause(order, delivery, t);
  // The question about leaving looks at the lines changed from the known ones and at the bill. It
  // is switched off after a save and for a closed order, where there is nothing left to lose.
  useLeaveQuestion([changedLines(goods.typed.lines, goods.known), bill], isSaved || closed !== null);
  // Returns to the order's page if that is open below, else opens it.
  const openOrder = () => navigation.popTo('PurchaseOrderDetail', { purchaseOrderId: order._id });
  // A delivery that is queued leads straight to the order's page; one that is saved fills `saved`
  // and so opens the overlay.
  const { busy, saved, confirm } = useSaveGoods({ view, goods, mode, refetch, onQueued: openOrder });

  // This return has to stay below all the hooks, since React would fail if a drawing with a closed
  // order called fewer of them than the one before.
  if (closed) return <Closed reason={closed} delivery={delivery} run={run} refetch={refetch} />;

  const save = () => void run('save', confirm);
  // The counts drive several parts at once: the header, the footer's button and the action bar,
  // which gets its complete action only when no line is pending and no save is running.
  const stats = computeReceivingStats(lines);
  const isBill = mode === 'bill';
  // A bill total above zero counts as a price even if the order was placed without one. If neither
  // exists, the header is given null and not an amount.
  const isPriced = poHasQuotedPricing(order) || (isBill && summary.grandTotal > 0);
  // In bill mode the header follows the bill once something is being received: with a total of
  // 376.66 it shows that. Before the first quantity, and in stock mode, it shows the order's own
  // amount.
  const value = isBill && stats.receivingLines > 0 ? summary.grandTotal : poDisplayAmount(order);
  // Goods already in must be tested first, because the mode is then bill as well and would pick
  // the label for receiving.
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
          saving={busy || goods.isFilling}
          onSave={save}
        />
      }
    >
      {!isSaved && delivery?.refused && <Refused delivery={delivery} run={run} />}
      <ReceivingWorkspaceHeader order={order} stats={stats} value={isPriced ? value : null} />
      {!isGoodsIn && (
        <Segments
          value={mode}
          options={[
            { key: 'stock', label: t.poReceiveModeStock, icon: 'cube-outline' },
            { key: 'bill', label: t.poReceiveModeBill, icon: 'receipt-outline' },
          ]}
          onChange={setMode}
        />
      )}
      {isBill && <ReceivingInvoicePanel bill={bill} onChange={changeBill} onScan={scan} />}
      {!isGoodsIn && (
        <ReceivingActionBar
          onScan={isBill ? scan : undefined}
          onReceiveAll={once(goods.receiveAll)}
          onMarkComplete={stats.pendingLines === 0 && !busy ? once(save) : undefined}
        />
      )}
      <FormSection title={t.poLineItemsSection}>
        <ReceivingLines goods={goods} mode={mode} isFixed={isGoodsIn} />
      </FormSection>
      {isBill && (
        <FormSection title={t.pePaymentStatus}>
          <PaymentFields bill={bill} grandTotal={summary.grandTotal} onChange={changeBill} />
          <AmountRows
            rows={[
              { label: t.peTaxable, amount: summary.taxable },
              { label: t.peGrandTotal, amount: summary.grandTotal, tone: 'total' },
              ...balanceRows(t.peBalanceDue, bill.paymentStatus, summary.balanceAmount),
            ]}
          />
        </FormSection>
      )}
      {saved && (
        <ReceivingSuccessOverlay
          title={isGoodsIn ? t.peSaved : isBill ? t.poReceiveSaved : t.poReceiveStockSaved}
          subtitle="Inventory updated and ready for kitchen operations."
          actionLabel="Continue"
          onAction={() => {
            // With a purchase entry this screen is replaced by the entry's page, so going back
            // doesn't return to a finished form. Without one, as the id may be absent, the order's
            // page is opened instead.
            const { purchaseEntryId } = saved;
            if (purchaseEntryId) navigation.replace('PurchaseEntryDetail', { purchaseEntryId });
            else openOrder();
          }}
        />
      )}
    </Page>
  );
}
