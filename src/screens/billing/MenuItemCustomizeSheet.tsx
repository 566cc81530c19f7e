/*
 * Lets staff choose a size and a quantity for one dish, shows the resulting price and hands the
 * choice to `onAdd`. `SheetFor` supplies the dish and the sheet's open state, and `Choice` keeps
 * only the quantity and the size's id as state. Prices are worked out anew on each render. Add-ons
 * can't be chosen here; a dish that has them just shows a notice.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { FilterChip } from '@/components/FilterChip';
import { SectionTitle } from '@/components/SectionTitle';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { Stepper } from '@/components/Stepper';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { itemPrice } from '@/domain/menu/accessors';
import { getMenuItemAddons, getMenuItemVariants, type MenuItemOption } from '@/domain/menu/options';
import { menuItemOrderable, menuItemStockStatus } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, Space, Type } from '@/theme';
import { formatRupees, round2 } from '@/utils/money';
import { DishPlate } from './DishPlate';
import { dishFace } from './dishFace';
import { ItemStockBadge } from './ItemStockBadge';

interface Props {
  /** Null closes the sheet. */
  item: MenuItem | null;
  /**
   * Decides, with the dish's own state, which stock badge appears and whether the add button is
   * enabled.
   */
  inventoryEnabled: boolean;
  onClose: () => void;
  /**
   * `size` is undefined for a dish without sizes.
   */
  onAdd: (item: MenuItem, quantity: number, size?: MenuItemOption) => void;
}

/** Asks for size and quantity before a dish is added. */
export const MenuItemCustomizeSheet = ({ item, ...rest }: Props) => (
  <SheetFor subject={item}>{(dish, sheet) => <Choice {...rest} {...sheet} item={dish} />}</SheetFor>
);

/**
 * Narrows `item` to a real dish, so nothing in `Choice` has to deal with null.
 */
interface ChoiceProps extends Props, SheetState {
  item: MenuItem;
}

function Choice({ item, open, inventoryEnabled, onClose, onClosed, onAdd }: ChoiceProps) {
  const { t, language } = useTranslation();
  const sizes = getMenuItemVariants(item);
  // Can't fall below 1, because the stepper gets no `onDecrease` at 1. There is no upper limit
  // here.
  const [quantity, setQuantity] = useState(1);
  // The first size is chosen in advance, so a dish with sizes can be added at once. This start
  // value is read only when `Choice` mounts.
  const [sizeId, setSizeId] = useState(sizes[0]?.id);
  // Looked up on each render, so a changed price of the chosen size shows at once. If the id is no
  // longer in the list, the dish's own price applies.
  const size = sizes.find(({ id }) => id === sizeId);
  // `??` and not `||`, so a size priced at 0 stays at 0. Only a size without a price falls back to
  // the dish's: with 180.5 and a quantity of 3 the button shows 541.5.
  const unitPrice = size?.price ?? itemPrice(item);
  const face = dishFace(item, language);
  // On a phone on its side a picture would push the choices out of sight.
  const hasRoom = !useIsLowWindow();
  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      onClosed={onClosed}
      title={face.name}
      subtitle={formatRupees(unitPrice)}
      footer={
        <View style={styles.footer}>
          <Stepper
            value={quantity}
            onDecrease={quantity > 1 ? () => setQuantity(quantity - 1) : undefined}
            onIncrease={() => setQuantity(quantity + 1)}
          />
          <Button
            size="lg"
            style={styles.add}
            label={`${t.menuAddFor} ${formatRupees(round2(unitPrice * quantity))}`}
            disabled={!menuItemOrderable(item, inventoryEnabled)}
            onPress={() => {
              // Not awaited, so the haptic can't delay adding the dish.
              void triggerHaptic('medium');
              // Closing first loses nothing: dish, quantity and size are already held by this
              // handler.
              onClose();
              onAdd(item, quantity, size);
            }}
          />
        </View>
      }
    >
      {hasRoom && (
        <View style={styles.picture}>
          <DishPlate face={face} height={140} />
        </View>
      )}
      <ItemStockBadge status={menuItemStockStatus(item, inventoryEnabled)} />
      {sizes.length > 0 && (
        <View role="radiogroup" aria-label={t.menuChooseVariant} style={styles.section}>
          <SectionTitle>{t.menuChooseVariant}</SectionTitle>
          <View style={styles.sizes}>
            {sizes.map(({ id, name, price }) => (
              <FilterChip
                tall
                key={id}
                label={price === undefined ? name : `${name} · ${formatRupees(price)}`}
                active={id === sizeId}
                onPress={() => setSizeId(id)}
              />
            ))}
          </View>
        </View>
      )}
      {getMenuItemAddons(item).length > 0 && (
        <Text style={[Type.body, { color: Colors.textSecondary }]}>{t.menuAddonsComingSoon}</Text>
      )}
    </BottomSheet>
  );
}

/**
 * The add button takes all the footer's width that the stepper leaves.
 */
const styles = StyleSheet.create({
  picture: { overflow: 'hidden', borderRadius: BorderRadius.lg },
  section: { gap: Space[2] },
  sizes: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  footer: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  add: { flex: 1 },
});
