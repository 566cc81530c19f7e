/*
 * Takes counted goods from the tap on save to the written delivery. `confirm` is the way in: it
 * puts the question to the user and then runs `save`, which stops at the first problem it finds
 * and otherwise writes goods and bill as one delivery. While the write runs, the shared view holds
 * on to the order as it was. A failed write lets go of it and starts the count afresh from a newly
 * read order.
 */
import { useState } from 'react';
import { useWrite } from '@/components/useWrite';
import { exactNumber } from '@/domain/inventory/quantities';
import { receivedNow } from '@/domain/procurement/arrivingGoods';
import { type DeliveredBill, saveDelivery } from '@/domain/procurement/deliveries';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { formatMsg, type TranslationTable, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { haveOthersCome, newDelivery, type ReceiveMode, receivingFault } from './typedGoods';
import type { OrderInView } from './useOrderInView';
import type { TypedGoods } from './useTypedGoods';

interface Subject {
  view: OrderInView;
  goods: TypedGoods;
  mode: ReceiveMode;
  /** Reads the order anew. */
  refetch: () => Promise<{ data: PurchaseOrder | undefined }>;
  /** Called when the goods are stored on the device and wait for the network. */
  onQueued: () => void;
}

/** Checks what was typed and saves it. `saved` is set once all of it is in the books. */
export function useSaveGoods({ view, goods, mode, refetch, onQueued }: Subject) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  const [saved, setSaved] = useState<DeliveredBill | null>(null);
  const { order, goodsIn } = view;
  const { typed, lines, countFrom } = goods;

  const save = async () => {
    // The new starting point makes the warning appear once: a second tap goes through unless still
    // more goods have come.
    if (!goodsIn && haveOthersCome(typed, order)) {
      countFrom(order);
      return dialogs.alert(t.menuAlertTitle, t.poDeliveryOthersCame);
    }
    // With null, neither GST nor the paid amount is checked, and the delivery carries no bill.
    const bill = mode === 'bill' ? typed.bill : null;
    const fault = receivingFault(lines, bill, t);
    if (fault) return dialogs.alert(t.menuAlertTitle, fault);
    // Must come before the write: an order read anew meanwhile may count these goods already, and
    // the lines would change on the screen.
    view.setSaved(true);
    const outcome = await write({
      body: newDelivery(order, lines, bill),
      send: saveDelivery,
      title: t.menuAlertTitle,
      failed: t.poReceiveFailed,
      onDone: (reply) => (reply ? setSaved(reply) : onQueued()),
    });
    if (outcome !== 'failed') return;
    // Release the view first, so that the newest order shows again. If the reread brings no order,
    // the starting point is cleared, and the next typed line sets it.
    view.setSaved(false);
    // The alert has said whether other goods have come.
    countFrom((await refetch()).data);
  };
  const confirm = async () => {
    // Goods that are in the books already lack only their bill, so there is nothing left to ask.
    if (goodsIn || (await isConfirmed(mode, goods, t))) await save();
  };
  return { busy, saved, confirm };
}

/**
 * The units are one plain sum across all lines, whatever each is measured in: 2 of one and 3 of
 * another make 5. Amounts are rounded for the question only: 12.3 CGST and 12.3 SGST show as 25,
 * while the delivery is built from the lines themselves.
 */
function isConfirmed(mode: ReceiveMode, { lines, summary }: TypedGoods, t: TranslationTable) {
  const { cancel } = t;
  if (mode === 'stock') {
    const answers = { cancel, confirm: t.poReceiveStockSave };
    return userConfirms(t.poReceiveModeStock, t.poReceiveModeStockSub, answers);
  }
  const { grandTotal, cgst, sgst, igst } = summary;
  const question = formatMsg(t.poReceiveConfirmBody, {
    units: exactNumber(lines.reduce((sum, line) => sum + receivedNow(line), 0)),
    total: Math.round(grandTotal),
    gst: Math.round(cgst + sgst + igst),
  });
  return userConfirms(t.poReceiveConfirmTitle, question, { cancel, confirm: t.poReceiveSave });
}
