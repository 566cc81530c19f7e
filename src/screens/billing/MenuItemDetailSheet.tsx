/*
 * Shows one dish in full in a bottom sheet, with a button below that puts it into the order. The
 * caller owns the state: the sheet is open as long as it gets an item, and closing and adding both
 * go back through callbacks. The texts come from the dish's cached face and the combo parser,
 * while stock status and orderability are worked out from the item and `inventoryEnabled` at each
 * render.
 */
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { SectionTitle } from '@/components/SectionTitle';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { VegMark } from '@/components/VegMark';
import { itemId } from '@/domain/menu/accessors';
import { menuItemDescription, parseMenuItemComboDisplay } from '@/domain/menu/comboNames';
import { menuItemOrderable, menuItemStockStatus } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { DishPlate } from './DishPlate';
import { dishFace } from './dishFace';
import { ItemStockBadge } from './ItemStockBadge';
import { useOrderedQuantity } from './useOrderedQuantity';

interface Props {
  /** Null closes the sheet. */
  item: MenuItem | null;
  /**
   * Goes to both stock helpers, so that the badge and the add button judge the dish by the same
   * setting.
   */
  inventoryEnabled: boolean;
  onClose: () => void;
  onAdd: (item: MenuItem) => void;
}

/**
 * With a null item, neither footer nor details are rendered, so the parts below can rely on a real
 * dish.
 */
export function MenuItemDetailSheet({ item, inventoryEnabled, onClose, onAdd }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      open={item !== null}
      onClose={onClose}
      title={t.menuItemDetails}
      footer={
        item && (
          <AddButton
            item={item}
            isOrderable={menuItemOrderable(item, inventoryEnabled)}
            onPress={() => {
              void triggerHaptic('medium');
              // The sheet is told to close before the dish is handed over. `item` belongs to this
              // render, so `onAdd` still gets the dish after the caller has set its own state to
              // null.
              onClose();
              onAdd(item);
            }}
          />
        )
      }
    >
      {item && <Details item={item} inventoryEnabled={inventoryEnabled} />}
    </BottomSheet>
  );
}

function Details({ item, inventoryEnabled }: { item: MenuItem; inventoryEnabled: boolean }) {
  const { t, language } = useTranslation();
  const face = dishFace(item, language);
  const description = menuItemDescription(item);
  // Parsed from the plain name, not from the face's title, which may be rewritten for combos.
  const { includes } = parseMenuItemComboDisplay(face.name);
  // In a low window the picture, 200 high, would push the texts out of view, so it is left out.
  const hasRoom = !useIsLowWindow();
  return (
    <>
      {hasRoom && (
        <View style={styles.picture}>
          <DishPlate face={face} height={200} />
        </View>
      )}
      <Text style={styles.name}>{face.name}</Text>
      <View style={styles.row}>
        <Text style={[styles.price, { color: Colors.textPrimary }]}>{face.price}</Text>
        {face.veg !== 'unknown' && <VegMark veg={face.veg} />}
        <ItemStockBadge status={menuItemStockStatus(item, inventoryEnabled)} />
      </View>
      {description !== '' && (
        <View>
          <SectionTitle>{t.menuItemDescription}</SectionTitle>
          <Text style={[Type.body, { color: Colors.textSecondary }]}>{description}</Text>
        </View>
      )}
      {includes.length > 0 && (
        <View>
          <SectionTitle>{t.menuItemIncludes}</SectionTitle>
          {includes.map((part) => (
            <Text key={part} style={[Type.body, { color: Colors.textSecondary }]}>{`•  ${part}`}</Text>
          ))}
        </View>
      )}
    </>
  );
}

interface AddProps {
  item: MenuItem;
  isOrderable: boolean;
  onPress: () => void;
}

/**
 * A component of its own because its hook needs the id of a real dish, and a hook can't be called
 * conditionally in the sheet. With two ordered, the label ends in "(2)"; with none, the number is
 * left out.
 */
function AddButton({ item, isOrderable, onPress }: AddProps) {
  const { t } = useTranslation();
  const { count } = useOrderedQuantity(itemId(item));
  return (
    <>
      <Button
        fullWidth
        size="lg"
        label={count > 0 ? `${t.menuAddToCart} (${count})` : t.menuAddToCart}
        leftIcon={<Icon name="cart-outline" size={20} color={Colors.textInverse} />}
        disabled={!isOrderable}
        onPress={onPress}
      />
      {!isOrderable && <Text style={styles.paused}>{t.paused}</Text>}
    </>
  );
}

const styles = StyleSheet.create({
  picture: { overflow: 'hidden', borderRadius: BorderRadius.lg },
  name: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  row: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: Space[2] },
  price: Type.amountSm,
  paused: { ...Type.label, textAlign: 'center', color: Colors.textSecondary },
});
