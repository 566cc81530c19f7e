import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { Loaded } from '@/components/Loaded';
import { filterMaterialsForPicker } from '@/domain/inventory/findMaterials';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactNumber } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { useTranslation } from '@/i18n';
import { isSecondTap } from '@/platform/secondTap';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { AddMark } from './AddMark';
import { InventorySearchBar } from './InventorySearchBar';

interface Props {
  /** Ids of those that are in the recipe, order or bill already: they aren't offered. */
  chosen: ReadonlySet<string>;
  onAdd: (material: RawMaterial) => void;
}

export function IngredientPicker(props: Props) {
  const { t } = useTranslation();
  return (
    <FormSection title={t.recipeAddIngredient}>
      <Loaded load={useRawMaterials()} loading={t.inventoryLoading}>
        {(materials) =>
          materials.length > 0 ? <Search {...props} materials={materials} /> : <NoMaterials />
        }
      </Loaded>
    </FormSection>
  );
}

export function NoMaterials() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <>
      <Text style={styles.hint}>{t.recipeNoMaterialsHint}</Text>
      <Button
        label={t.recipeCreateIngredient}
        variant="ghost"
        onPress={() => navigation.navigate('RawMaterialForm')}
      />
    </>
  );
}

function Search({ materials, chosen, onAdd }: Props & { materials: readonly RawMaterial[] }) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const offered = filterMaterialsForPicker(materials, text, chosen);
  const isSearching = text.trim() !== '';
  const none = isSearching ? t.recipeNoMatches : t.recipeAllAddedHint;
  const some = isSearching ? t.recipeSearchHint : t.recipeBrowseHint;
  const add = (material: RawMaterial) => {
    // The second tap of a double tap would add the next ingredient, which has moved up under the finger.
    if (isSecondTap()) return;
    onAdd(material);
    setText('');
  };
  return (
    <>
      <InventorySearchBar value={text} onChangeText={setText} placeholder={t.recipeSearchToAdd} />
      <Text style={styles.hint}>{offered.length > 0 ? some : none}</Text>
      {offered.length > 0 && (
        <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.box}>
          {offered.map((material) => (
            <Offer key={material._id} material={material} onPress={() => add(material)} />
          ))}
        </ScrollView>
      )}
    </>
  );
}

function Offer({ material, onPress }: { material: RawMaterial; onPress: () => void }) {
  const { unit, currentStock } = material;
  const stock = currentStock === undefined ? '' : `${exactNumber(currentStock)} in stock`;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.offer, pressed && styles.pressed]}
    >
      <View style={styles.texts}>
        <Text style={styles.name}>{materialDisplayName(material)}</Text>
        <Text style={styles.hint}>{[unit, stock].filter(Boolean).join(' · ')}</Text>
      </View>
      <AddMark />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  box: { ...Box.md, flexGrow: 0, maxHeight: 220 },
  offer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[3],
    paddingVertical: Space[2],
    borderBottomWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  pressed: { backgroundColor: Colors.surfaceMuted },
  texts: { flex: 1 },
  name: { ...Type.bodyMd, color: Colors.textPrimary },
});
