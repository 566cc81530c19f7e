/*
 * Draws the search field, the diet chips and the category chips above the dish list. It holds no
 * filter state: the chosen values come in through `filters`, and an input reports just the part
 * that it changes, which the parent has to merge with the rest. A link beside the category label
 * leads to the screen that manages the categories.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { SearchField } from '@/components/SearchField';
import { translateCategoryForDisplay } from '@/domain/menu/displayNames';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, FontWeight, Type } from '@/theme';
import type { MenuFilters } from './menuRows';

interface Props {
  filters: MenuFilters;
  /**
   * The names serve as chip values as they are and only their labels are translated, so the filter
   * doesn't depend on the language. An extra chip with the value '' comes first and stands for no
   * limit.
   */
  categories: readonly string[];
  /** Keep it the same function: a new one would draw all chips again at each typed letter. */
  onChange: (part: Partial<MenuFilters>) => void;
}

/**
 * A category that is reported while it is already chosen turns into '', so with 'Drinks' chosen
 * another 'Drinks' sends { category: '' } and shows all again.
 */
export function MenuFilterBar({ filters, categories, onChange }: Props) {
  const { t, language } = useTranslation();
  const navigation = useNavigation();
  const { search, diet, category } = filters;
  return (
    <>
      <SearchField
        value={search}
        onChangeText={(text) => onChange({ search: text })}
        placeholder={t.searchPlaceholder}
        autoCapitalize="none"
        onFocus={() => void triggerHaptic('selection')}
      />
      <View>
        <Text style={styles.label}>{t.diet}</Text>
        <ChipRow
          accessibilityLabel={t.diet}
          value={diet}
          onChange={(value) => onChange({ diet: value })}
          options={[
            { value: 'all', label: t.all },
            { value: 'veg', label: t.veg },
            { value: 'nonveg', label: t.nonVeg },
          ]}
        />
      </View>
      <View>
        <View style={styles.head}>
          <Text style={styles.label}>{t.category}</Text>
          <Pressable
            accessibilityRole="link"
            hitSlop={12}
            onPress={() => navigation.navigate('CategoryManage')}
          >
            <Text style={styles.link}>Manage</Text>
          </Pressable>
        </View>
        <ChipRow
          accessibilityLabel={t.category}
          value={category}
          onChange={(value) => onChange({ category: value === category ? '' : value })}
          options={[
            { value: '', label: t.all },
            ...categories.map((name) => ({
              value: name,
              label: translateCategoryForDisplay(name, language),
            })),
          ]}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', justifyContent: 'space-between' },
  label: { ...Type.label, color: Colors.textMutedStrong },
  link: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textLink },
});
