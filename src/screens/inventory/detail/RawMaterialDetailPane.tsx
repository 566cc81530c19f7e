import { useEffect, useState } from 'react';
import { SheetFor } from '@/components/SheetFor';
import { readStock, useRawMaterials } from '@/domain/inventory/materials';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial, StockAdjustRequest } from '@/domain/inventory/types';
import { useMaterialMovements } from '@/domain/inventory/useMovements';
import { AdjustStockSheet } from './AdjustStockSheet';
import { MaterialHead } from './MaterialHead';
import { TransactionHistoryList } from './TransactionHistoryList';

interface Props {
  material: RawMaterial;
  onDeleted?: () => void;
}

/** One ingredient with its movements: a screen on phones, on tablets beside the list. */
export function RawMaterialDetailPane({ material, onDeleted }: Props) {
  const { _id } = material;
  const movements = useMaterialMovements(_id);
  const { data: materials = [] } = useRawMaterials();
  const { refetch: readMovements } = movements;
  useEffect(() => void readStock(_id), [_id]);
  // Whenever the stock changes, read the movements too: else they don't add up to it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the stock changes.
  useEffect(() => void readMovements({ cancelRefetch: false }), [material.currentStock, readMovements]);
  const [adjusted, setAdjusted] = useState<{
    _id: string;
    material: RawMaterial;
    type: StockAdjustRequest['type'];
  } | null>(null);
  return (
    <>
      <TransactionHistoryList
        load={movements}
        contentKey={_id}
        readsToday
        fallbackName={materialDisplayName(material)}
        head={
          <MaterialHead
            key={_id}
            material={material}
            onAdjust={(type) => setAdjusted({ _id, material, type })}
            onDeleted={onDeleted}
          />
        }
      />
      <SheetFor subject={adjusted}>
        {({ material: chosen, type }, sheet) => (
          <AdjustStockSheet
            {...sheet}
            // The sheet stays with its ingredient when the list beside it moves on to another one.
            material={materials.find((one) => one._id === chosen._id) ?? chosen}
            initialType={type}
            onClose={() => setAdjusted(null)}
          />
        )}
      </SheetFor>
    </>
  );
}
