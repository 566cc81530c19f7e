/*
 * Offers the ingredients that need reordering as a box of rows that can be tapped, and hands the
 * chosen ones to the parent through `onAdd`. The parent keeps what is chosen: its `chosen` set
 * comes back as a prop and decides which rows are ticked and how many are left. The box disappears
 * once every suggestion is chosen. Both the button for all and the single rows go through `add`,
 * which ignores second taps.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Badge } from '@/components/Badge';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactNumber, formatStockAmount } from '@/domain/inventory/quantities';
import {
  buildPurchaseOrderSuggestions,
  materialDisplayName,
  type PurchaseOrderSuggestion,
} from '@/domain/inventory/stockRules';
import { formatMsg, useTranslation } from '@/i18n';
import { isSecondTap, noteUncovered } from '@/platform/secondTap';
import { AddMark } from '@/screens/inventory/kit/AddMark';
import { Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

/**
 * The component holds no state of its own, so a row is ticked when the parent has put its id into
 * `chosen`, not when it is tapped.
 */
interface Props {
  /** Ids of those that are in the order or bill already. */
  chosen: ReadonlySet<string>;
  /** The most depleted first. */
  onAdd: (suggestions: readonly PurchaseOrderSuggestion[]) => void;
}

/** Ingredients that run out, with how much to order. */
export function ReorderSuggestions({ chosen, onAdd }: Props) {
  const { t } = useTranslation();
  // Until the materials are loaded this works on an empty list, which leaves nothing to suggest
  // and so draws no box.
  const suggestions = buildPurchaseOrderSuggestions(useRawMaterials().data ?? []);
  // The rows are drawn from `suggestions`, the button adds `left`. With three suggestions and one
  // of them chosen, three rows show, one ticked, and the button counts and adds two.
  const left = suggestions.filter(({ material }) => !chosen.has(material._id));
  if (left.length === 0) return null;
  // Takes a list, so that one row and the whole rest are added the same way.
  const add = (added: readonly PurchaseOrderSuggestion[]) => {
    // This comes before `onAdd`, so a tap that counts as the second of a double tap adds nothing.
    if (isSecondTap()) return;
    onAdd(added);
    // Nothing is left after this add, so the box goes away and what lies below moves up under the
    // finger. With two left and one added, the box stays and there is nothing to note.
    if (added.length === left.length) noteUncovered();
  };
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <View style={styles.texts}>
          <View style={[styles.title, styles.oneLine]}>
            <Icon name="bulb-outline" size={IconSize.sm} color={Colors.warning} />
            <Text accessibilityRole="header" style={styles.name}>
              {t.poSuggestionsTitle}
            </Text>
          </View>
          <Text style={styles.hint}>{t.poSuggestionsSub}</Text>
        </View>
        {suggestions.length > 1 && (
          <Button
            size="sm"
            label={formatMsg(t.poSuggestAddAll, { count: left.length })}
            onPress={() => add(left)}
          />
        )}
      </View>
      <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.list}>
        {suggestions.map((suggestion) => (
          <Suggestion
            key={suggestion.material._id}
            {...suggestion}
            // What was added stays in the list: else the next one would move under the finger.
            isAdded={chosen.has(suggestion.material._id)}
            onPress={() => add([suggestion])}
          />
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * One row of the list. An added row is disabled but keeps its place and size: the plus mark turns
 * transparent instead of going away, and the tick is laid over it.
 */
function Suggestion({
  material,
  suggestedQuantity,
  reason,
  isAdded,
  onPress,
}: PurchaseOrderSuggestion & { isAdded: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  // A material without a stock figure counts as 0. Where the threshold is 0 or less, the row shows
  // the current stock alone, as there is no minimum to compare it with.
  const { unit, currentStock = 0, minThreshold } = material;
  const current = formatStockAmount(currentStock, unit);
  const min = formatStockAmount(minThreshold, unit);
  return (
    <Pressable
      accessibilityRole="button"
      disabled={isAdded}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.texts}>
        <View style={styles.title}>
          <Text style={styles.name}>{materialDisplayName(material)}</Text>
          <Badge
            variant="warning"
            label={reason === 'low_stock' ? t.poSuggestLowStock : t.poSuggestNearMin}
          />
        </View>
        <Text style={styles.hint}>
          {minThreshold > 0 ? formatMsg(t.poSuggestStockLine, { current, min }) : current}
        </Text>
        <Text style={styles.order}>
          {formatMsg(t.poSuggestOrderQty, { qty: exactNumber(suggestedQuantity), unit }).trim()}
        </Text>
      </View>
      <View>
        <View aria-hidden={isAdded} style={isAdded && styles.hidden}>
          <AddMark />
        </View>
        {isAdded && (
          <View style={styles.added}>
            <Icon name="checkmark-circle" size={IconSize.md} color={Colors.success} />
          </View>
        )}
      </View>
    </Pressable>
  );
}

/**
 * `flexGrow: 0` lets a short list be as low as its rows, and beyond 220 it scrolls inside the box.
 * `added` fills the space of the hidden mark, which is what gives that corner its size.
 */
const styles = StyleSheet.create({
  box: { ...Box.lg, borderColor: Colors.warning, overflow: 'hidden' },
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    backgroundColor: Colors.warningBg,
  },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[2] },
  oneLine: { flexWrap: 'nowrap' },
  texts: { flex: 1, minWidth: 180, gap: Space[0.5] },
  name: { ...Type.bodyMd, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  order: { ...Type.label, color: Colors.primary },
  list: { flexGrow: 0, maxHeight: 220 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  hidden: { opacity: 0 },
  added: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  pressed: { backgroundColor: Colors.surfaceMuted },
});
