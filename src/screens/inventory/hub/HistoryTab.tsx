/*
 * Shows the movements of all ingredients, with chips above them to filter by kind. The caller owns
 * the chosen kind; it goes to the query and also to the list, which scrolls to the top when it
 * changes. readsToday is left out, so the totals can stay partial until enough pages are loaded.
 */
import { useEffect } from 'react';
import { ChipRow } from '@/components/ChipRow';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import type { MovementKind } from '@/domain/inventory/readMovement';
import { readMovementsFromTheTop } from '@/domain/inventory/refreshStock';
import { useAllMovements } from '@/domain/inventory/useMovements';
import { useTranslation } from '@/i18n';
import { TransactionHistoryList } from '../detail/TransactionHistoryList';

interface Props {
  kind: MovementKind | 'ALL';
  onKind: (kind: MovementKind | 'ALL') => void;
}

export function HistoryTab({ kind, onKind }: Props) {
  const { t } = useTranslation();
  const movements = useAllMovements(kind);
  // Runs once, when the tab mounts. React takes what an effect returns as its cleanup, so this
  // function must not return a promise.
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
          onChange={onKind}
        />
      }
    />
  );
}
