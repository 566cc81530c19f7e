import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { startTransition, useMemo, useState } from 'react';
import { useOneJob } from '@/components/useOneJob';
import { useWrite } from '@/components/useWrite';
import { exactNumber } from '@/domain/inventory/quantities';
import type { RawMaterial } from '@/domain/inventory/types';
import { summarizeEntry } from '@/domain/procurement/amounts';
import { type ReceivingLine, receivedNow } from '@/domain/procurement/arrivingGoods';
import type { BillHead } from '@/domain/procurement/billForm';
import {
  canTakeBack,
  countedIn,
  type DeliveredBill,
  type Delivery,
  dismissDelivery,
  saveDelivery,
  takeBackDelivery,
} from '@/domain/procurement/deliveries';
import { purchaseOrderShortId } from '@/domain/procurement/orderLabels';
import type { PurchaseEntrySummary, PurchaseOrder } from '@/domain/procurement/types';
import { useDeliveryOf } from '@/domain/procurement/useDeliveries';
import { formatMsg, type TranslationTable, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import type { AppStackParamList } from '@/screens/routes';
import { sanitizeUserFacingError } from '@/server/http/errors';
import {
  billLineOf,
  haveOthersCome,
  newDelivery,
  type ReceiveMode,
  readPaid,
  receivingFault,
  receivingLines,
  type TypedLine,
  typedBefore,
  withTyped,
} from './receiving';

interface Subject {
  order: PurchaseOrder;
  materials: readonly RawMaterial[];
  startMode: ReceiveMode;
  /** Reads the order anew. */
  refetch: () => Promise<{ data: PurchaseOrder | undefined }>;
}

/** The goods of an order while they are counted, and what happens when they are saved. */
export function useReceiving({ order: newest, materials, startMode, refetch }: Subject) {
  const { t } = useTranslation();
  const navigation = useNavigation<NativeStackNavigationProp<AppStackParamList>>();
  const { busy, write } = useWrite();
  const { run } = useOneJob();
  const delivery = useDeliveryOf(newest._id);
  const [typed, setTyped] = useState(() => typedBefore(delivery));
  const [chosenMode, setMode] = useState(startMode);
  const [saved, setSaved] = useState<DeliveredBill | null>(null);
  /** From the tap on, what was saved stays in view: the order counts it by and by. */
  const [kept, setKept] = useState<Pick<Subject, 'order'> & { goodsIn: typeof delivery }>();

  // What has reached the books from elsewhere, or was given up there, must not be saved once more.
  const [knownId, setKnownId] = useState(delivery?.id);
  if (!kept && delivery?.id !== knownId) {
    setKnownId(delivery?.id);
    if (!delivery) setTyped(typedBefore(undefined));
  }

  const { order, goodsIn } = kept ?? {
    order: newest,
    goodsIn: delivery?.goodsInAt == null ? undefined : delivery,
  };
  const mode = goodsIn ? 'bill' : chosenMode;
  const isGoodsIn = goodsIn !== undefined;
  // The same objects while something is typed: else all thirty cards are drawn anew with each letter.
  const known = useMemo(() => receivingLines(order, materials, goodsIn), [order, materials, goodsIn]);
  const lines = known.map((line) => withTyped(line, typed.lines[line.ingredientId], isGoodsIn));
  const priced = lines.map((line) => billLineOf(line, typed.bill));
  const summary = summarizeEntry(priced, typed.bill.paymentStatus, readPaid(typed.bill));

  const changeLine = (ingredientId: string, part: TypedLine) =>
    setTyped((before) => ({
      ...before,
      countedAt: before.countedAt ?? countedIn(order),
      lines: { ...before.lines, [ingredientId]: { ...before.lines[ingredientId], ...part } },
    }));
  const changeBill = (part: Partial<BillHead>) =>
    setTyped((before) => ({ ...before, bill: { ...before.bill, ...part } }));
  // Thirty cards change at once: the finger doesn't wait for them.
  const receiveAll = () =>
    startTransition(() => {
      for (const { ingredientId, remaining } of lines) {
        changeLine(ingredientId, { receivedQty: remaining > 0 ? exactNumber(remaining) : '' });
      }
    });

  // Back to its page where that is open below.
  const openOrder = () => navigation.popTo('PurchaseOrderDetail', { purchaseOrderId: order._id });
  const save = async () => {
    if (!isGoodsIn && haveOthersCome(typed, order)) {
      setTyped((before) => ({ ...before, countedAt: countedIn(order) }));
      return dialogs.alert(t.menuAlertTitle, t.poDeliveryOthersCame);
    }
    const bill = mode === 'bill' ? typed.bill : null;
    const fault = receivingFault(lines, bill, t);
    if (fault) return dialogs.alert(t.menuAlertTitle, fault);
    setKept({ order, goodsIn });
    const outcome = await write({
      body: newDelivery(order, lines, bill),
      send: saveDelivery,
      title: t.menuAlertTitle,
      failed: t.poReceiveFailed,
      // Without a reply it waits for the network.
      onDone: (reply) => (reply ? setSaved(reply) : openOrder()),
    });
    if (outcome !== 'failed') return;
    setKept(undefined);
    const { data } = await refetch();
    // The alert said that other goods have come: count from the new figures.
    setTyped((before) => ({ ...before, countedAt: data && countedIn(data) }));
  };

  return {
    order,
    lines,
    /** The same lines and what was typed for them: they stay the same objects while other lines change. */
    known,
    typedLines: typed.lines,
    priced,
    summary,
    bill: typed.bill,
    mode,
    setMode,
    busy,
    changeLine,
    changeBill,
    receiveAll,
    /** Only the bill is missing. */
    isGoodsIn,
    refused: kept ? null : (delivery?.refused ?? null),
    /** Often a colleague has saved these very goods. What was typed goes with it. */
    dismiss: () =>
      void run('save', async () => {
        if (delivery && (await isGivenUp(delivery, t))) {
          await dismissDelivery(delivery.id).catch(() => undefined);
        }
      }),
    /** Why nothing can be received. */
    closed: kept ? null : closedBecause(order, delivery, t),
    /** Missing while the delivery only waits for the network. */
    takeBack:
      delivery && canTakeBack(delivery)
        ? () =>
            void run('take back', () =>
              takeBackDelivery(delivery).then(refetch, (error) =>
                dialogs.alert(t.menuAlertTitle, sanitizeUserFacingError(error, t.poReceiveFailed)),
              ),
            )
        : undefined,
    confirm: () =>
      void run('save', async () => {
        if (goodsIn || (await isConfirmed(mode, lines, summary, t))) await save();
      }),
    saved,
    leave: () => {
      if (!saved?.purchaseEntryId) return openOrder();
      navigation.replace('PurchaseEntryDetail', { purchaseEntryId: saved.purchaseEntryId });
    },
  };
}

function isGivenUp({ orderId, refused }: Delivery, t: TranslationTable): Promise<boolean> {
  const title = formatMsg(t.poDeliveryTitle, { number: purchaseOrderShortId(orderId) });
  return userConfirms(title, refused ?? '', { cancel: t.cancel, destructive: t.pendingSyncDismiss });
}

function closedBecause(
  { status }: PurchaseOrder,
  delivery: Delivery | undefined,
  t: TranslationTable,
): string | null {
  if (delivery && canTakeBack(delivery))
    return formatMsg(t.poDeliveryFaults, { count: delivery.faults ?? 0 });
  if (delivery) return delivery.refused === null ? t.poDeliveryWaits : null;
  if (status === 'cancelled') return t.poOrderCancelled;
  return status === 'received' ? t.poAlreadyReceived : null;
}

function isConfirmed(
  mode: ReceiveMode,
  lines: readonly ReceivingLine[],
  { grandTotal, cgst, sgst, igst }: PurchaseEntrySummary,
  t: TranslationTable,
): Promise<boolean> {
  const { cancel } = t;
  if (mode === 'stock') {
    const answers = { cancel, confirm: t.poReceiveStockSave };
    return userConfirms(t.poReceiveModeStock, t.poReceiveModeStockSub, answers);
  }
  const question = formatMsg(t.poReceiveConfirmBody, {
    units: exactNumber(lines.reduce((sum, line) => sum + receivedNow(line), 0)),
    total: Math.round(grandTotal),
    gst: Math.round(cgst + sgst + igst),
  });
  return userConfirms(t.poReceiveConfirmTitle, question, { cancel, confirm: t.poReceiveSave });
}
