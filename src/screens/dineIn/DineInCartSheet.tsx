import { useEffect, useState } from 'react';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import type { PaymentMethod } from '@/domain/orders/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { TableOrderSheet } from './TableOrderSheet';

interface Opening {
  /** Each opening starts afresh. */
  key: number;
  tableId: string;
  /** '' without one. */
  tableName: string;
}

/** The running order of the active table: what goes to the kitchen, its bill and its payment. */
export function DineInCartSheet() {
  const isAsked = usePosUiStore((ui) => ui.showDineInCart);
  const closeDineInCart = usePosUiStore((ui) => ui.closeDineInCart);
  const tableId = useDineInStore((tables) => tables.activeTableId);
  const tableName = useDineInStore((tables) => tables.activeTableName).trim();
  // Whoever was paid by card last is often paid by card again.
  const [paymentMethod, setPaymentMethod] = useState<PaymentMethod>('cash');
  const [opening, setOpening] = useState<Opening | null>(null);
  const [openTableId, setOpenTableId] = useState<string | null>(null);

  const askedTableId = isAsked ? tableId : null;
  if (openTableId !== askedTableId) {
    setOpenTableId(askedTableId);
    if (askedTableId) setOpening({ key: (opening?.key ?? 0) + 1, tableId: askedTableId, tableName });
  }
  useEffect(() => {
    // Left open, it would come up over the next table that somebody chooses.
    if (isAsked && tableId === null) closeDineInCart();
  }, [isAsked, tableId, closeDineInCart]);

  if (!opening) return null;
  return (
    <TableOrderSheet
      key={opening.key}
      tableId={opening.tableId}
      tableName={opening.tableName}
      open={openTableId !== null}
      onClosed={() => setOpening(null)}
      paymentMethod={paymentMethod}
      onPaymentMethod={setPaymentMethod}
    />
  );
}
