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

/** One ingredient: its stock, what changes it, and what has changed it. */
export function RawMaterialDetailPane({ material, onDeleted }: Props) {
  const { _id } = material;
  const movements = useMaterialMovements(_id);
  const { data: materials = [] } = useRawMaterials();
  const { refetch: readMovements } = movements;
  // Stock and movements are read together, or they would contradict each other.
  useEffect(() => void readStock(_id), [_id]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each stock.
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
            // Its newest stock, also when the list beside has moved on to another ingredient.
            material={materials.find((one) => one._id === chosen._id) ?? chosen}
            initialType={type}
            onClose={() => setAdjusted(null)}
          />
        )}
      </SheetFor>
    </>
  );
}
