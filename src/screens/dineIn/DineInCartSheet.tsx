import { useEffect, useState } from 'react';
import { SheetFor } from '@/components/SheetFor';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import type { PaymentMethod } from '@/domain/orders/rules/payment';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { TableOrderSheet } from './TableOrderSheet';

/** The order of the active table: sending it to the kitchen, its bill and its payment. */
export function DineInCartSheet() {
  const isAsked = usePosUiStore((ui) => ui.showDineInCart);
  const closeDineInCart = usePosUiStore((ui) => ui.closeDineInCart);
  const tableId = useDineInStore((tables) => tables.activeTableId);
  const tableName = useDineInStore((tables) => tables.activeTableName).trim();
  // Kept outside of the sheet, so that the next bill begins with the payment method of the last one.
  const [paymentMethod, setPaymentMethod] = useState<PaymentMethod>('cash');
  useEffect(() => {
    // No table is active any more. If the request stayed, the sheet would open by itself for the next active table.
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
