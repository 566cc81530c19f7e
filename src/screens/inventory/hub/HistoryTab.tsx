import { useEffect, useState } from 'react';
import { ChipRow } from '@/components/ChipRow';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import type { MovementKind } from '@/domain/inventory/readMovement';
import { readMovementsFromTheTop } from '@/domain/inventory/refreshStock';
import { useAllMovements } from '@/domain/inventory/useMovements';
import { useTranslation } from '@/i18n';
import { TransactionHistoryList } from '../detail/TransactionHistoryList';

/** Everything that came in and went out. */
export function HistoryTab() {
  const { t } = useTranslation();
  const [kind, setKind] = useState<MovementKind | 'ALL'>('ALL');
  const movements = useAllMovements(kind);
  useEffect(readMovementsFromTheTop, []);
  useRefetchOnReturn(readMovementsFromTheTop);
  return (
    <TransactionHistoryList
      load={movements}
      contentKey={kind}
      head={
        <ChipRow
          options={[
            { value: 'ALL', label: t.inventoryChipAll },
            { value: 'DEDUCTION', label: t.inventoryHistoryDeduction },
            { value: 'PURCHASE', label: t.inventoryHistoryPurchase },
            { value: 'ADJUSTMENT', label: t.inventoryHistoryAdjustment },
          ]}
          value={kind}
          onChange={setKind}
        />
      }
    />
  );
}
