import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import { formatMsg, useTranslation } from '@/i18n';
import { type Guest, guestOf } from './billAndCollect';

/* State that the sheet of a table's order has while it is open. */

/** What the sheet's two views, order and bill, both need. */
export interface OrderInView {
  tableId: string;
  /** '' if the table has no name. */
  tableName: string;
  row: TableOrderRow;
  /** Who gets the bill and the receipt. */
  guest: Guest;
  /** The texts in the fields. */
  typed: Guest;
  onType: (part: Partial<Guest>) => void;
  /** The order is being sent or paid. */
  isBusy: boolean;
  run: (work: () => Promise<void>) => void;
  /** Shown above everything else: a guest's request for a change. */
  head: ReactNode;
}

/**
 * The view that was asked for at the opening, until staff switch to the other one. With unsent lines it is always the
 * order: on the bill they would be paid for but never cooked.
 */
export function useAskedView(open: boolean, hasUnsent: boolean) {
  const asked = usePosUiStore((ui) => ui.dineInCartInitialView);
  const possible = hasUnsent ? 'order' : asked;
  const [view, setView] = useState(possible);
  const [lastAsked, setLastAsked] = useState(asked);
  if (open && asked !== lastAsked) {
    setLastAsked(asked);
    setView(possible);
  }
  return [view, setView] as const;
}

/** Closes the sheet, but only if it is still this one: another may have been opened while a request was running. */
export function useOwnClosing(open: boolean): () => void {
  const isOpen = useRef(open);
  useEffect(() => {
    isOpen.current = open;
    return () => {
      isOpen.current = false;
    };
  }, [open]);
  return () => {
    if (isOpen.current) usePosUiStore.getState().closeDineInCart();
  };
}

const NOBODY: Guest = { name: '', phone: '' };

/** The guest's name and phone. What was typed here stays, even if a newer copy of the order comes without it. */
export function useGuest(tableId: string, row: TableOrderRow) {
  const [changed, setChanged] = useState<Partial<Guest>>({});
  const typed = { ...guestOf(row, NOBODY), ...changed };
  const type = (part: Partial<Guest>) => {
    setChanged((now) => ({ ...now, ...part }));
    // Stored with each letter. When the sheet closes, its fields are gone before they could report that they have
    // lost the focus.
    useDineInStore.getState().setCustomerInfo(tableId, part);
  };
  return { guest: guestOf(row, typed), typed, type };
}

/** Drops the id of an order of which nothing was sent, and hurries one that the server hasn't confirmed. */
export function useOrderCare(tableId: string, { sentItems, orderId }: TableOrderRow, isBill: boolean): void {
  const hasSent = sentItems.length > 0;
  const isUnconfirmed = hasSent && isLocalPlaceholderOrderId(orderId);
  useEffect(() => {
    if (!isBill && !hasSent) useDineInStore.getState().clearOrderIdentityIfNothingSent(tableId);
  }, [tableId, isBill, hasSent]);
  useEffect(() => {
    if (isUnconfirmed) scheduleDineInBackgroundSync(100);
  }, [isUnconfirmed]);
}

/** Tells staff when another device has paid or cancelled the order on the screen. */
export function useEndElsewhere(tableName: string, hasOrder: boolean, isOwnStep: boolean): void {
  const { t } = useTranslation();
  const hadOrder = useRef(hasOrder);
  const tell = useEffectEvent(() => {
    if (isOwnStep || !usePosUiStore.getState().showDineInCart) return;
    const subtitle = formatMsg(t.tableOrderEndedBody, { table: tableName || t.dineTableDefault });
    showToastFailure({ title: t.tableOrderEndedTitle, subtitle });
  });
  useEffect(() => {
    if (hadOrder.current && !hasOrder) tell();
    hadOrder.current = hasOrder;
  }, [hasOrder]);
}
