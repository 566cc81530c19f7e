/*
 * Shows the ingredient whose materialId is in the route. It waits for the list of all materials,
 * picks the match and hands it to RawMaterialDetailPane.
 */
import { useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { EmptyState } from '@/components/EmptyState';
import { Loaded } from '@/components/Loaded';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { readStock, useRawMaterials } from '@/domain/inventory/materials';
import { readMovementsFromTheTop } from '@/domain/inventory/refreshStock';
import { useTranslation } from '@/i18n';
import type { ScreenRoute } from '@/screens/routes';
import { InventoryScreenShell } from '../kit/InventoryScreenShell';
import { RawMaterialDetailPane } from './RawMaterialDetailPane';

export function RawMaterialDetailScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { materialId } = useRoute<ScreenRoute<'RawMaterialDetail'>>().params;
  const materials = useRawMaterials({ isWatched: useIsFocused() });
  // Reads the movements along with the stock, so that history and amount stay in step. The hook
  // gets just the stock read back.
  useRefetchOnReturn(() => {
    readMovementsFromTheTop();
    return readStock(materialId);
  });
  return (
    <InventoryScreenShell>
      <Loaded load={materials} loading={t.inventoryLoading} scene="empty-inventory">
        {(all) => {
          // Looked up anew on each render, so a refreshed list brings the pane the newest stock.
          // After a deletion there may be no match, hence the empty state.
          const material = all.find(({ _id }) => _id === materialId);
          if (!material) return <EmptyState embedded title={t.inventorySelectIngredient} />;
          return <RawMaterialDetailPane material={material} onDeleted={() => navigation.goBack()} />;
        }}
      </Loaded>
    </InventoryScreenShell>
  );
}
