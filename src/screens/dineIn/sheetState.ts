import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableOrderRow } from '@/domain/tables/dineIn/dineInTypes';
import { formatMsg, useTranslation } from '@/i18n';
import { type Guest, guestOf } from './billAndCollect';

/* What the sheet of a table's order keeps while it is open. */

/** What both views of the sheet are about. */
export interface OrderInView {
  tableId: string;
  /** '' without one. */
  tableName: string;
  row: TableOrderRow;
  /** Who gets the bill and the receipt. */
  guest: Guest;
  /** What the fields hold. */
  typed: Guest;
  onType: (part: Partial<Guest>) => void;
  /** The order is being sent or collected. */
  isBusy: boolean;
  run: (work: () => Promise<void>) => void;
  /** What a guest asks for, above everything else. */
  head: ReactNode;
}

/**
 * The view that the opener asked for, until staff go on to the other one. Lines that nobody has sent would be billed and
 * never cooked: with them it is always the order.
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

/** Closes this sheet, and never one that was opened after it while something still ran here. */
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

/** Who sits there. What was typed here counts, also where a newer copy of the order comes without it. */
export function useGuest(tableId: string, row: TableOrderRow) {
  const [changed, setChanged] = useState<Partial<Guest>>({});
  const typed = { ...guestOf(row, NOBODY), ...changed };
  const type = (part: Partial<Guest>) => {
    setChanged((now) => ({ ...now, ...part }));
    // At once: a sheet that closes takes its fields away before they tell that they were left.
    useDineInStore.getState().setCustomerInfo(tableId, part);
  };
  return { guest: guestOf(row, typed), typed, type };
}

/** Keeps the table's order in order while somebody looks at it. */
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

/** Tells when another device pays or cancels the order that somebody is looking at. */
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
