import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { itemId } from '@/domain/menu/accessors';
import type { MenuItem } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { haptics } from '@/platform/haptics';
import { Brand, Colors } from '@/theme';
import { dishFace } from './dishFace';

interface Props {
  items: readonly MenuItem[];
  onQuickAdd: (item: MenuItem) => void;
}

export function BillingQuickPicksRow({ items, onQuickAdd }: Props) {
  const { language } = useTranslation();
  if (items.length === 0) return null;
  return (
    <View style={styles.section}>
      <View style={styles.heading}>
        <Icon name="flash" size={14} color={Colors.warning} />
        <Text style={styles.title}>QUICK PICKS</Text>
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.picks}
      >
        {items.map((item) => {
          const { name, price } = dishFace(item, language);
          return (
            <Pressable
              key={itemId(item)}
              accessibilityRole="button"
              accessibilityLabel={`Quick add ${name}`}
              aria-valuetext={price}
              onPress={() => {
                haptics.selection();
                onQuickAdd(item);
              }}
              style={({ pressed }) => [styles.pick, pressed && styles.pressed]}
            >
              <View style={styles.texts}>
                <Text numberOfLines={1} style={styles.name}>
                  {name}
                </Text>
                <Text style={styles.price}>{price}</Text>
              </View>
              <View style={styles.plus}>
                <Icon name="add" size={16} color="#fff" />
              </View>
            </Pressable>
          );
        })}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { paddingTop: 8 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 12 },
  title: { fontSize: 12, lineHeight: 18, fontWeight: '700', letterSpacing: 0.5, color: Colors.textSecondary },
  picks: { gap: 8, paddingHorizontal: 12, paddingVertical: 6 },
  pick: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingLeft: 12,
    paddingRight: 8,
    borderWidth: 1,
    borderColor: Colors.border,
    borderRadius: 14,
    backgroundColor: Colors.surface,
  },
  pressed: { backgroundColor: Colors.primarySubtle },
  texts: { maxWidth: 150 },
  name: { fontSize: 13, lineHeight: 20, fontWeight: '600', color: Colors.textPrimary },
  price: { fontSize: 12, lineHeight: 16, color: Colors.textSecondary },
  plus: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: Brand.primary,
  },
});
