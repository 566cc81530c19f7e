/*
 * Offers the library's defaults for the name in the form and applies them when asked. For a new
 * ingredient they go into the form through onApply and are saved with it. For an existing one the
 * link is written to the server at once, and the form then receives at most a minimum.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { useSettledText } from '@/components/useSettledText';
import { useWrite } from '@/components/useWrite';
import {
  applyLibraryToIngredient,
  libraryCategory,
  libraryUnit,
  type MasterLibrarySuggestion,
  useLibraryIngredientSuggest,
} from '@/domain/inventory/librarySuggestion';
import type { RawMaterial } from '@/domain/inventory/types';
import { entryQtyToBase, stockEntryUnits, usualUnit } from '@/domain/inventory/units';
import { formatMsg, useTranslation } from '@/i18n';
import { BorderRadius, Colors, Space, Type } from '@/theme';
import { libraryLine } from '../masters/library/libraryLine';
import type { MaterialForm } from './materialForm';

interface Props {
  /** Missing for a new ingredient. */
  material?: RawMaterial;
  form: MaterialForm;
  onApply: (defaults: Partial<MaterialForm>) => void;
}

export function LibrarySuggestion({ material, form, onApply }: Props) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // The library is asked about the name once typing has settled, not at each keystroke.
  const name = useSettledText(form.name.trim(), 300);
  // An ingredient that already has a libraryKey gets no suggestion: the hook is told so, and the
  // check below hides the box.
  const isWanted = !material?.libraryKey;
  const { data: item } = useLibraryIngredientSuggest(name, isWanted);
  if (!isWanted || !item) return null;

  const apply = () => {
    // There is no record to link yet, so the defaults just fill the form. A null reorderLevel
    // leaves the minimum as it was, while 0 is a real level and is copied.
    if (!material) {
      onApply({
        unit: libraryUnit(item),
        category: libraryCategory(item),
        ...(item.reorderLevel !== null && { minimum: String(item.reorderLevel) }),
      });
      return;
    }
    // This saves the link right away, independent of the form's own save button.
    void write({
      body: { rawMaterialId: material._id, libraryKey: item.libraryKey },
      send: applyLibraryToIngredient,
      title: t.inventoryFormTitle,
      failed: t.masterLibraryLinkFailed,
      done: formatMsg(t.masterLibraryLinkApplied, { name: form.name.trim() || 'Ingredient' }),
      // Converts to the unit in the form as it stood when the button was pressed, since the
      // minimum stands beside that unit.
      onDone: () => onApply(minimumIn(form.unit, item)),
    });
  };
  return (
    <View style={styles.box}>
      <Text style={styles.text}>
        {libraryLine(t, {
          category: item.categoryName,
          unit: item.unitCode,
          gst: item.gstPct,
          storage: item.storageCode,
        })}
      </Text>
      <Button
        size="sm"
        variant="secondary"
        label={t.masterLibrarySuggestApply}
        loading={busy}
        onPress={apply}
      />
    </View>
  );
}

/** The library's reorder level in the ingredient's own unit; nothing if the units can't be converted. */
function minimumIn(unit: string, item: MasterLibrarySuggestion): Partial<MaterialForm> {
  // Searches the units in which this ingredient's stock can be entered for the library's one. If
  // an ingredient kept in grams can be entered in kg, a library level of 2 kg becomes "2000".
  const entryUnit = stockEntryUnits(unit).find(({ key }) => usualUnit(key) === libraryUnit(item));
  // An empty object gives the form nothing to change, which is better than a number in the wrong
  // unit.
  if (!entryUnit || item.reorderLevel === null) return {};
  return { minimum: String(entryQtyToBase(item.reorderLevel, entryUnit)) };
}

const styles = StyleSheet.create({
  box: {
    gap: Space[2],
    alignItems: 'flex-start',
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.primarySubtle,
  },
  text: { ...Type.label, color: Colors.textPrimary },
});
