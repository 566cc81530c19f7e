/*
 * Draws one dish as a card: the upper part opens the form, the line below holds the price, the
 * edit, recipe and delete buttons and the stock switch, and the footer changes the dish's place.
 * The card keeps no state. What it shows comes from `row`, taps go out through `actions`, and
 * progress returns as a new `row` whose flags tell which buttons have to rest while a job for the
 * dish runs.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { pressedBySpace } from '@/components/browserControls';
import { DishPicture } from '@/components/DishPicture';
import { Icon } from '@/components/Icon';
import { VegMark } from '@/components/VegMark';
import {
  itemCategoryLabel,
  itemIsAvailable,
  itemIsVegTri,
  itemSortOrder,
  UNSET_SORT_ORDER,
} from '@/domain/menu/accessors';
import { displayMenuItemName, translateCategoryForDisplay } from '@/domain/menu/displayNames';
import { menuItemImageRef } from '@/domain/menu/images';
import { shownPrice } from '@/domain/menu/options';
import type { MenuItem } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { BorderRadius, Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import { CardButton } from '../CardButton';
import type { DishRow } from './menuRows';
import type { DishActions } from './useDishActions';

interface Props {
  row: DishRow;
  actions: DishActions;
  hasRecipes: boolean;
}

/** A dish on the menu, with all changes that don't need its form. */
export function MenuItemCard({ row, actions, hasRecipes }: Props) {
  const { t, language } = useTranslation();
  // The neighbours are those of the filtered list: if a search leaves just the first and fourth
  // dish of a category, the fourth has the first as `above`. They are undefined at the ends, which
  // turns off the arrow there. `isMoving` rests both arrows, the pin and the switch, `isLeaving`
  // rests the bin too, while `isSwitching` stops only the switch. Editing stays possible
  // throughout.
  const { item, above, below, isMoving, isLeaving } = row;
  // Goes to the buttons as `of`, since their labels are the same on each card and don't tell which
  // dish is meant.
  const name = displayMenuItemName(item, language);
  return (
    <View style={[styles.card, isLeaving && styles.leaving]}>
      <About row={row} onPress={() => actions.open(item)} />
      <View style={styles.line}>
        <Text style={styles.price}>{formatRupees(shownPrice(item))}</Text>
        <CardButton
          icon="pencil-outline"
          label={t.editItemA11y}
          of={name}
          onPress={() => actions.open(item)}
        />
        {hasRecipes && (
          <CardButton
            icon="nutrition-outline"
            label={t.recipeCardA11y}
            of={name}
            onPress={() => actions.openRecipe(item)}
          />
        )}
        <CardButton
          icon="trash-outline"
          label={t.deleteItemA11y}
          of={name}
          isDestructive
          disabled={isLeaving}
          onPress={() => actions.remove(item)}
        />
        <AvailabilitySwitch
          item={item}
          name={name}
          disabled={row.isSwitching || isMoving || isLeaving}
          onChange={(isAvailable) => actions.setAvailable(item, isAvailable)}
        />
      </View>
      <View style={[styles.line, styles.footer]}>
        <CardButton
          icon="arrow-up"
          label={t.menuMoveUp}
          of={name}
          disabled={!above || isMoving || isLeaving}
          onPress={() => above && actions.move(item, above, 'up')}
        />
        <CardButton
          icon="arrow-down"
          label={t.menuMoveDown}
          of={name}
          disabled={!below || isMoving || isLeaving}
          onPress={() => below && actions.move(item, below, 'down')}
        />
        <View style={styles.gap} />
        <CardButton
          icon="pin"
          label={t.menuPinTop}
          of={name}
          text={t.menuPinTop}
          disabled={isMoving || isLeaving}
          onPress={() => actions.pin(item)}
        />
      </View>
    </View>
  );
}

/**
 * The upper part of the card, one large button. `rank` and the priority are two different numbers:
 * dishes with the sort orders 10 and 40 that are alone in their category are shown as #1 and #2,
 * with 10 and 40 as their priority. A filter can change the rank but not the priority.
 */
function About({ row: { item, rank }, onPress }: { row: DishRow; onPress: () => void }) {
  const { t, language } = useTranslation();
  const name = displayMenuItemName(item, language);
  const label = itemCategoryLabel(item);
  // Outside Hindi the label is put in capitals, so 'Drinks' and 'DRINKS' look alike here, just as
  // they share one section.
  const category = language === 'hi' ? translateCategoryForDisplay(label, language) : label.toUpperCase();
  const place = itemSortOrder(item);
  // Three cases: true and false each give a mark, null gives none. A plain truth test would drop
  // the mark of the non-veg dishes.
  const isVeg = itemIsVegTri(item);
  // Also the key of the picture, so another photo mounts a new `DishPicture` and no state of the
  // last one is carried over.
  const picture = menuItemImageRef(item);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}, ${category}`}
      onPress={onPress}
      style={({ pressed }) => [styles.about, pressed && styles.pressed]}
    >
      <View style={styles.plate}>
        <Icon name="restaurant-outline" color={Colors.textHint} />
        {picture ? <DishPicture key={picture} picture={picture} /> : null}
        {isVeg !== null && <VegMark veg={isVeg ? 'veg' : 'nonveg'} size={14} style={styles.veg} />}
      </View>
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text numberOfLines={2} style={styles.name}>
            {name}
          </Text>
          <Text style={styles.rank}>#{rank}</Text>
        </View>
        <Text style={styles.meta}>
          {`${category}\n${t.menuPriorityLabel}: ${place === UNSET_SORT_ORDER ? '—' : place}`}
        </Text>
      </View>
    </Pressable>
  );
}

interface SwitchProps {
  item: MenuItem;
  name: string;
  disabled: boolean;
  /**
   * Gets the state that is wanted, the opposite of the one shown.
   */
  onChange: (isAvailable: boolean) => void;
}

/** An icon in place of the usual switch, whose animation would cost too much in a list of a thousand dishes. */
function AvailabilitySwitch({ item, name, disabled, onChange }: SwitchProps) {
  const { t } = useTranslation();
  // Read from the dish at each drawing, so a tap alone doesn't turn the switch; it turns when the
  // dish itself comes back changed.
  const isOn = itemIsAvailable(item);
  return (
    <Pressable
      {...pressedBySpace}
      accessibilityRole="switch"
      accessibilityLabel={t.inStock}
      aria-valuetext={name}
      aria-checked={isOn}
      disabled={disabled}
      onPress={() => onChange(!isOn)}
      style={[styles.switch, !isOn && styles.off, disabled && styles.faint]}
    >
      <Icon
        name={isOn ? 'toggle' : 'toggle-outline'}
        size={44}
        color={isOn ? Colors.primary : Colors.textHint}
      />
    </Pressable>
  );
}

/**
 * `plate` hides what overflows so that a picture keeps to its round corners; `card` does the same
 * for the background of a pressed upper part.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, overflow: 'hidden' },
  leaving: { opacity: 0.5 },
  about: { flexDirection: 'row', gap: Space[3], padding: Space[3], paddingBottom: Space[1] },
  pressed: { backgroundColor: Colors.surfaceMuted },
  plate: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.surfaceMuted,
    overflow: 'hidden',
  },
  veg: { position: 'absolute', top: 3, left: 3 },
  texts: { flex: 1 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[2] },
  name: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  rank: {
    ...Type.caption,
    paddingHorizontal: Space[2],
    borderRadius: BorderRadius.full,
    fontWeight: FontWeight.bold,
    color: Colors.primary,
    backgroundColor: Colors.primarySubtle,
  },
  meta: { ...Type.caption, color: Colors.textSecondary },
  line: { flexDirection: 'row', alignItems: 'center', paddingLeft: Space[3], paddingRight: Space[2] },
  price: { ...Type.bodyLg, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  footer: { paddingLeft: Space[1], borderTopWidth: Layout.divider, borderColor: Colors.divider },
  gap: { flex: 1 },
  switch: { minWidth: 52, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  // Mirrored: the icon font has its knob at the right for "off" too.
  off: { transform: [{ scaleX: -1 }] },
  faint: { opacity: 0.4 },
});
