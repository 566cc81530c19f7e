import { Pressable, StyleSheet, Text, View } from 'react-native';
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
import { isSecondTap } from '@/platform/secondTap';
import { AddMark } from '@/screens/inventory/kit/AddMark';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

interface Props {
  /** Ids of those that are in the order or bill already. */
  chosen: ReadonlySet<string>;
  /** The most depleted first. */
  onAdd: (suggestions: readonly PurchaseOrderSuggestion[]) => void;
}

/** Ingredients that run out, with how much to order; nothing when there are none. */
export function ReorderSuggestions({ chosen, onAdd }: Props) {
  const { t } = useTranslation();
  const suggestions = buildPurchaseOrderSuggestions(useRawMaterials().data ?? [], chosen);
  if (suggestions.length === 0) return null;
  const add = (added: readonly PurchaseOrderSuggestion[]) => {
    // The next ingredient is under the finger by then.
    if (!isSecondTap()) onAdd(added);
  };
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <View style={styles.texts}>
          <View style={styles.title}>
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
            label={formatMsg(t.poSuggestAddAll, { count: suggestions.length })}
            onPress={() => add(suggestions)}
          />
        )}
      </View>
      {suggestions.map((suggestion) => (
        <Suggestion key={suggestion.material._id} {...suggestion} onPress={() => add([suggestion])} />
      ))}
    </View>
  );
}

function Suggestion({
  material,
  suggestedQuantity,
  reason,
  onPress,
}: PurchaseOrderSuggestion & { onPress: () => void }) {
  const { t } = useTranslation();
  const { unit, currentStock = 0, minThreshold } = material;
  const current = formatStockAmount(currentStock, unit);
  const min = formatStockAmount(minThreshold, unit);
  return (
    <Pressable
      accessibilityRole="button"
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
      <AddMark />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: {
    borderWidth: Layout.divider,
    borderColor: Colors.warning,
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.surface,
    overflow: 'hidden',
  },
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    backgroundColor: Colors.warningBg,
  },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[2] },
  texts: { flex: 1, minWidth: 180, gap: Space[0.5] },
  name: { ...Type.bodyMd, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  order: { ...Type.label, color: Colors.primary },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  pressed: { backgroundColor: Colors.surfaceMuted },
});
