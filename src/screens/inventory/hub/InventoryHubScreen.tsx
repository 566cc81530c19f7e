import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { HeaderButton } from '@/components/HeaderButton';
import { useScreenHeader } from '@/components/ScreenHeader';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { useRawMaterials } from '@/domain/inventory/materials';
import type { MovementKind } from '@/domain/inventory/readMovement';
import { formatCompactInr, materialInventoryValue } from '@/domain/inventory/stockHealth';
import type { RawMaterial } from '@/domain/inventory/types';
import { useTranslation } from '@/i18n';
import { Layout, Space } from '@/theme';
import { InventoryScreenShell } from '../kit/InventoryScreenShell';
import { InventorySegmentedControl } from '../kit/InventorySegmentedControl';
import { GenerateIngredientsFromMenuModal } from './GenerateIngredientsFromMenuModal';
import { HistoryTab } from './HistoryTab';
import { MaterialsTab } from './MaterialsTab';
import { filterMaterials, type HubFilter } from './materialFilter';
import { useGeneration } from './useGeneration';

export function InventoryHubScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const [tab, setTab] = useState<'materials' | 'history'>('materials');
  const [filter, setFilter] = useState<HubFilter>({ search: '', category: 'ALL' });
  const [kind, setKind] = useState<MovementKind | 'ALL'>('ALL');
  const [isGenerating, setGenerating] = useState(false);
  const generation = useGeneration();
  const materials = useRawMaterials({ isWatched: useIsFocused() });
  // Screens opened from here update the list themselves: read it again only if it is old.
  useRefetchOnReturn(() => materials.isStale && materials.refetch());
  const found = filterMaterials(materials.data ?? [], filter);
  const isFiltered = filter.search.trim() !== '' || filter.category !== 'ALL';

  useScreenHeader({
    title: t.inventoryHubTitle,
    subtitle: materials.data && summaryOf(found, isFiltered),
    right: (
      <>
        <HeaderButton
          icon="sparkles-outline"
          label={t.generateIngredientsTitle}
          onPress={() => setGenerating(true)}
        />
        <HeaderButton
          label={`+ ${t.inventoryAddShort}`}
          onPress={() => navigation.navigate('RawMaterialForm')}
        />
      </>
    ),
  });
  return (
    <InventoryScreenShell>
      <View style={styles.tabs}>
        <InventorySegmentedControl
          value={tab}
          options={[
            { key: 'materials', label: t.inventoryTabMaterials },
            { key: 'history', label: t.inventoryTabHistory },
          ]}
          onChange={setTab}
        />
      </View>
      {tab === 'materials' ? (
        <MaterialsTab load={materials} found={found} filter={filter} onFilter={setFilter} />
      ) : (
        <HistoryTab kind={kind} onKind={setKind} />
      )}
      <GenerateIngredientsFromMenuModal
        open={isGenerating}
        generation={generation}
        onClose={() => setGenerating(false)}
      />
    </InventoryScreenShell>
  );
}

function summaryOf(materials: readonly RawMaterial[], isFiltered: boolean): string {
  const value = formatCompactInr(materials.reduce((sum, one) => sum + materialInventoryValue(one), 0));
  return isFiltered
    ? `${materials.length} shown · ${value} value`
    : `${materials.length} Items · ${value} Value`;
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: Layout.screenPaddingH, paddingTop: Space[3] },
});
