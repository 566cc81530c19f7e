import { useEffect, useState } from 'react';
import { SheetFor } from '@/components/SheetFor';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import type { PaymentMethod } from '@/domain/orders/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { TableOrderSheet } from './TableOrderSheet';

/** The running order of the active table: what goes to the kitchen, its bill and its payment. */
export function DineInCartSheet() {
  const isAsked = usePosUiStore((ui) => ui.showDineInCart);
  const closeDineInCart = usePosUiStore((ui) => ui.closeDineInCart);
  const tableId = useDineInStore((tables) => tables.activeTableId);
  const tableName = useDineInStore((tables) => tables.activeTableName).trim();
  // Whoever was paid by card last is often paid by card again.
  const [paymentMethod, setPaymentMethod] = useState<PaymentMethod>('cash');
  useEffect(() => {
    // Left open, it would come up over the next table that somebody chooses.
    if (isAsked && tableId === null) closeDineInCart();
  }, [isAsked, tableId, closeDineInCart]);

  return (
    <SheetFor subject={isAsked && tableId}>
      {(id, sheet) => (
        <TableOrderSheet
          {...sheet}
          tableId={id}
          tableName={tableName}
          paymentMethod={paymentMethod}
          onPaymentMethod={setPaymentMethod}
        />
      )}
    </SheetFor>
  );
}
