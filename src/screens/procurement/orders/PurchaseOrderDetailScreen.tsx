/*
 * Shows one purchase order with what can be done with it: share it on WhatsApp, mark it as sent,
 * receive its goods, or share it as a paper. The order is loaded by the id in the route. If it
 * lacks names, a phone number or units, it first passes through a step that fills them in from the
 * lists of vendors and materials, and then reaches the same page. Writing and sharing block each
 * other, so that one runs at a time.
 */
import { useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { useOneJob } from '@/components/useOneJob';
import { useWrite } from '@/components/useWrite';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactNumber } from '@/domain/inventory/quantities';
import { showToastDone } from '@/domain/notifications/toastStore';
import { poDisplayAmount, poItemIngredientName } from '@/domain/procurement/amounts';
import { enrichPurchaseOrderItems } from '@/domain/procurement/arrivingGoods';
import { sendOrder } from '@/domain/procurement/changes';
import { formatPoTime } from '@/domain/procurement/dates';
import { isOpenOrder, purchaseValueDisplay } from '@/domain/procurement/orderLabels';
import { usePurchaseOrder, useVendors } from '@/domain/procurement/queries';
import { chooseOrderPaper, orderPapers } from '@/domain/procurement/shareDocuments';
import type { PurchaseOrder, PurchaseOrderItem } from '@/domain/procurement/types';
import {
  buildWhatsAppMessageFromPo,
  sharePurchaseOrderOnWhatsApp,
} from '@/domain/procurement/vendorMessages';
import { vendorDisplayName } from '@/domain/procurement/vendorNames';
import { useTranslation } from '@/i18n';
import { InventoryHeroCard } from '@/screens/inventory/kit/InventoryHeroCard';
import { InventoryLineCard } from '@/screens/inventory/kit/InventoryLineCard';
import { InventorySectionLabel } from '@/screens/inventory/kit/InventorySectionLabel';
import type { ScreenRoute } from '@/screens/routes';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, Space, Type } from '@/theme';
import { PurchaseStatusBadge } from '../kit/PurchaseStatusBadge';
import { useReceiveButton } from '../kit/useReceiveButton';
import { WhatsAppButton } from '../kit/WhatsAppButton';

/**
 * Loads the order and picks the component for it; everything below can count on an order being
 * there.
 */
export function PurchaseOrderDetailScreen() {
  const { t } = useTranslation();
  const { purchaseOrderId } = useRoute<ScreenRoute<'PurchaseOrderDetail'>>().params;
  const order = usePurchaseOrder(purchaseOrderId);
  return (
    <Loaded load={order} loading={t.poLoading} scene="empty-no-purchase-orders">
      {(known) => {
        // The choice is between components and not inside one, because the lookup needs hooks:
        // this way the lists of vendors and materials are requested here just for orders that lack
        // something.
        const Details = isNamed(known) ? Order : UnnamedOrder;
        return <Details order={known} onRefresh={order.refetch} />;
      }}
    </Loaded>
  );
}

/**
 * Both components take the same props, so either can stand in for `Details`.
 */
interface Props {
  order: PurchaseOrder;
  onRefresh: () => unknown;
}

/**
 * An order without a vendor counts as named, since there is nobody to look up. One whose vendor
 * lacks a phone number does not, even if all else is there.
 */
const isNamed = ({ vendor, items }: PurchaseOrder) =>
  (!vendor || (vendor.name && vendor.phone)) && items.every(({ ingredient }) => ingredient.unit);

/** Looks up what the order lacks: some servers send ids alone, and the vendor's number may be newer than the order. */
function UnnamedOrder({ order, onRefresh }: Props) {
  // Neither list is waited for. The order shows at once with what it has, and the gaps fill when
  // the lists arrive.
  const vendors = useVendors();
  const materials = useRawMaterials();
  const { vendor } = order;
  const listed = vendors.data?.find(({ _id }) => _id === vendor?._id);
  // What the order itself says comes first and the list fills just the gaps. A missing vendor
  // stays missing, and a field found in neither place becomes an empty string.
  const named = vendor && {
    ...vendor,
    name: vendor.name || listed?.name || '',
    phone: vendor.phone || listed?.phone || '',
  };
  // The items are completed on a copy of the order, so the loaded one is left as it is.
  const known = enrichPurchaseOrderItems({ ...order, vendor: named }, materials.data ?? []);
  return <Order order={known} onRefresh={onRefresh} />;
}

/**
 * The page itself. Which buttons show depends on two things that can differ: the status of the
 * order, and the state of its delivery from `useReceiveButton`.
 */
function Order({ order, onRefresh }: Props) {
  const { t } = useTranslation();
  const { stateOf, refusalOf, receive } = useReceiveButton();
  const sending = useWrite();
  // The job's name tells which button gets the spinner, while `isBusy` disables them all.
  const { job, run } = useOneJob<'whatsApp' | 'pdf'>();
  const isBusy = sending.busy || job !== null;
  const { _id, status, vendor, items, createdAt } = order;
  // A dash as the amount means that there is no value to show. The card then gets no amount, and
  // the label is written below instead.
  const value = purchaseValueDisplay(poDisplayAmount(order), order);
  // "open" shows the button to receive, "waits" a line of text, and "closed" neither. A refused
  // delivery counts as "open", so the reason for the refusal and the button to try again appear
  // together.
  const receiving = stateOf(order);
  const refusal = refusalOf(order);

  // Marks the order as sent without sharing it, for a vendor who was told in some other way.
  const markSent = () =>
    sending.write({
      body: { sent: _id },
      // The id is taken from the order and not from the body, and the key that `write` hands over
      // is passed on.
      send: (_, key) => sendOrder(_id, key),
      title: t.menuAlertTitle,
      failed: t.poSendFailed,
      done: t.poSent,
    });

  // Shares first and marks the order as sent afterwards, so that an order whose sharing did not go
  // through stays a draft.
  const sendByWhatsApp = async () => {
    // The user is read at the moment of the tap, so the page does not render again when the
    // session changes.
    const message = buildWhatsAppMessageFromPo(order, useAuthStore.getState().user);
    // An order past the draft stage can be shared again, but its status is left alone: a partly
    // received one must not go back to "sent".
    if (!(await sharePurchaseOrderOnWhatsApp(message, vendor?.phone)) || status !== 'draft') return;
    // If this fails, the order stays a draft, and the user can mark it as sent with the button.
    await sendOrder(_id).then(
      () => showToastDone({ title: t.poSent }),
      () => undefined,
    );
  };

  // The question is asked outside `run`, so the spinner starts once a paper is chosen. Without a
  // choice nothing happens.
  const choosePaper = async () => {
    const paper = await chooseOrderPaper(order);
    if (paper) await run('pdf', paper.share);
  };

  return (
    <Page onRefresh={onRefresh}>
      <InventoryHeroCard
        title={vendorDisplayName(vendor)}
        badge={<PurchaseStatusBadge status={status} />}
        meta={`${items.length} ${t.poItemsLabel} · ${formatPoTime(createdAt)}`}
        amount={value.amount === '—' ? undefined : value.amount}
        footer={
          <>
            {isOpenOrder(order) && (
              <WhatsAppButton
                label={t.poWhatsAppBtn}
                loading={job === 'whatsApp'}
                disabled={isBusy}
                onPress={() => void run('whatsApp', sendByWhatsApp)}
              />
            )}
            {status === 'draft' && (
              <Button
                label={t.poSend}
                loading={sending.busy}
                disabled={isBusy}
                onPress={() => void markSent()}
              />
            )}
            {receiving === 'open' && (
              <Button
                label={t.peMarkReceived}
                variant="secondary"
                disabled={isBusy}
                onPress={() => receive(order)}
              />
            )}
            <Button
              label="PDF"
              variant="ghost"
              loading={job === 'pdf'}
              disabled={isBusy}
              onPress={() => void choosePaper()}
            />
          </>
        }
      >
        {value.amount === '—' && <Text style={styles.noValue}>{value.label}</Text>}
        {receiving === 'waits' && <Text style={styles.waits}>{t.poDeliveryWaits}</Text>}
        {refusal && <Text style={styles.refusal}>{refusal}</Text>}
      </InventoryHeroCard>

      <RowGroup title={`${t.poDetailTitle} · PDF`.toUpperCase()}>
        {orderPapers(order, t)
          .reverse()
          .map(({ label, share }) => (
            <Row
              key={label}
              icon="document-text-outline"
              label={label}
              disabled={isBusy}
              onPress={() => void run('pdf', share)}
            />
          ))}
      </RowGroup>

      <View style={styles.lines}>
        <InventorySectionLabel label={t.poItemsLabel.toUpperCase()} />
        {items.map((item) => (
          <InventoryLineCard
            key={item.ingredient._id}
            title={poItemIngredientName(item)}
            meta={lineMeta(item, t.poOrdered, t.poReceived)}
          />
        ))}
      </View>
    </Page>
  );
}

/**
 * Joins the quantities and the price of an item into one line. A price of 0 is left out: 5
 * ordered, 2 received and no price gives two parts, and a price of 40 adds a third. Received is
 * shown even when it is 0.
 */
function lineMeta(item: PurchaseOrderItem, ordered: string, received: string): string {
  const { orderedQuantity, receivedQuantity, purchasePricePerUnit } = item;
  return [
    `${ordered}: ${exactNumber(orderedQuantity)}`,
    `${received}: ${exactNumber(receivedQuantity)}`,
    purchasePricePerUnit > 0 && `₹${exactNumber(purchasePricePerUnit)}/unit`,
  ]
    .filter(Boolean)
    .join(' · ');
}

/**
 * The waiting and refusal texts use the text colours of the warning and error badges.
 */
const styles = StyleSheet.create({
  noValue: { ...Type.bodyMd, color: Colors.textSecondary },
  waits: { ...Type.body, color: Colors.badge.warning.text },
  refusal: { ...Type.body, color: Colors.badge.error.text },
  lines: { gap: Space[2] },
});
