/*
 * Draws a dish of the menu grid, with its picture, stock state, price and buttons, and reports
 * taps on it. The stock rules and the quantity already ordered decide together what a card offers:
 * the plus alone, a stepper, or a button that makes the dish available again. Adding, details and
 * availability go out through `actions`, while taking one away calls `takeFromOrder` directly.
 * Since a card can change its dish under a finger, `useAim` notes the dish at touch start, and the
 * handlers for adding, removing and marking run only through its `ifMeant`.
 */
import { memo, useRef } from 'react';
import { ActivityIndicator, PixelRatio, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { VegMark } from '@/components/VegMark';
import { itemId } from '@/domain/menu/accessors';
import { menuItemOrderable, menuItemStockStatus } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { haptics } from '@/platform/haptics';
import { Brand, Colors } from '@/theme';
import { msSince } from '@/utils/msSince';
import { takeFromOrder } from './addToOrder';
import { DishPlate } from './DishPlate';
import { type DishFace, dishFace } from './dishFace';
import { FLAT_PICTURE_WIDTH, type GridLayout, MAX_FONT_SCALE } from './grid/gridLayout';
import { ItemStockBadge } from './ItemStockBadge';
import { useOrderedQuantity } from './useOrderedQuantity';

/**
 * Each function gets the dish as an argument, so one object can serve all cards. If the parent
 * makes a new object on each render, `memo` no longer spares the cards.
 */
export interface DishActions {
  /** A tap on the plus. */
  add(item: MenuItem): void;
  /** A tap on the dish itself. */
  quickAdd(item: MenuItem): void;
  openDetails(item: MenuItem): void;
  markAvailable(item: MenuItem): void;
}

interface Props extends Pick<GridLayout, 'imageHeight' | 'isFlat'> {
  item: MenuItem;
  /**
   * Beyond the card's own width, this sets the size of the veg mark and the round buttons, and the
   * room left for the price.
   */
  width: number;
  actions: DishActions;
  /** "Mark available" is being sent. */
  isBusy: boolean;
  /**
   * Goes into both stock rules, the one for the look and the one that decides whether the dish can
   * be ordered.
   */
  inventoryEnabled: boolean;
}

/** No tap lasts longer than this. */
const TAP_MS = 1000;

/**
 * When a search ends while a finger is down, this card may get another dish. A tap counts only if the card still has
 * the dish on which the finger came down.
 */
function useAim(id: string) {
  // A ref and not state: noting a touch must not redraw the card, and the old id must outlive the
  // change to another dish, or there would be nothing to compare. The start time of 0 lies so far
  // back that a press without any touch, as from a screen reader, still counts.
  const aim = useRef({ id: '', atMs: 0 });
  return {
    // Runs from `onTouchStart` on the card's outer view, which also hears touches that begin on
    // the buttons inside. So one note serves the whole card.
    take() {
      aim.current = { id, atMs: Date.now() };
    },
    // Example: the finger comes down on dish A, the card changes to dish B after 80 ms, and the
    // finger lifts at 150 ms. The ids differ and 150 is below `TAP_MS`, so nothing is added. An
    // older note belongs to an earlier touch and doesn't hold the press back.
    ifMeant: (act: () => void) => () => {
      const { id: aimedAt, atMs } = aim.current;
      if (aimedAt === id || msSince(atMs) > TAP_MS) act();
    },
  };
}

/**
 * A dish on the menu. While the menu scrolls, the same card is used for one dish after another, so it must keep no
 * state about its dish (except in `useAim`).
 */
export const ItemCard = memo(function ItemCard(props: Props) {
  const { item, width, imageHeight, isFlat, actions, inventoryEnabled } = props;
  const { language, t } = useTranslation();
  // `canTakeAway` is separate from the count: a dish can be in the order and still have its minus
  // disabled.
  const { count, canTakeAway } = useOrderedQuantity(itemId(item));
  const { take, ifMeant } = useAim(itemId(item));
  const face = dishFace(item, language);
  const status = menuItemStockStatus(item, inventoryEnabled);
  const isOrderable = menuItemOrderable(item, inventoryEnabled);
  // Being unorderable wins over being in the order: a paused dish with a count of 2 gets the
  // paused frame, not the ordered one. For an orderable dish that isn't in the order this is
  // `false`, which React Native ignores in a style list.
  const frame = !isOrderable
    ? status === 'blocked'
      ? styles.blocked
      : styles.paused
    : count > 0 && styles.ordered;
  const muted = !isOrderable && styles.muted;
  // For such a dish the stepper fills the footer, so that staff can still take it out. The button
  // to make it available then moves onto the picture. With a count of 0 it has its place in the
  // footer.
  const canMarkAbove = !isOrderable && count > 0;

  return (
    <View onTouchStart={take} style={[styles.card, { width }, frame]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${face.name}. ${t.menuLongPressDetails}`}
        disabled={!isOrderable && count === 0}
        onPress={ifMeant(() => {
          // Needed although the card can be disabled: an unorderable dish that is in the order
          // stays enabled, so that a long press still opens its details. A plain tap must then do
          // nothing.
          if (!isOrderable) return;
          haptics.selection();
          actions.quickAdd(item);
        })}
        onLongPress={() => {
          haptics.impact('light');
          actions.openDetails(item);
        }}
        style={[styles.body, isFlat && styles.besidePlate]}
      >
        <DishPlate face={face} height={imageHeight} isMuted={!isOrderable} style={isFlat && styles.flatPlate}>
          {(!isFlat || status === 'low') && <ItemStockBadge status={status} style={styles.stock} />}
          <VegMark veg={face.veg} size={width >= 180 && !isFlat ? 22 : 16} style={styles.veg} />
          {!isOrderable ? (
            <View style={[styles.badge, styles.pausedBadge]}>
              <Text style={styles.badgeText}>{t.paused.toUpperCase()}</Text>
            </View>
          ) : (
            count > 0 &&
            !isFlat && (
              <View
                accessible
                accessibilityLabel={`${count} in order`}
                style={[styles.badge, styles.countBadge]}
              >
                <Icon name="checkmark" size={14} color={Colors.surface} />
                <Text style={styles.badgeText}>{count}</Text>
              </View>
            )
          )}
        </DishPlate>
        <Text
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          numberOfLines={face.subtitle || (isFlat && canMarkAbove) ? 1 : 2}
          style={[styles.title, muted]}
        >
          {face.title}
        </Text>
        {face.subtitle !== null && (
          <Text maxFontSizeMultiplier={MAX_FONT_SCALE} numberOfLines={1} style={[styles.subtitle, muted]}>
            {face.subtitle}
          </Text>
        )}
      </Pressable>
      {canMarkAbove && (
        <View style={[styles.overPlate, { top: isFlat ? 26 : imageHeight - 38 }]}>
          <MarkAvailable
            name={face.name}
            isBusy={props.isBusy}
            onPress={ifMeant(() => actions.markAvailable(item))}
          />
        </View>
      )}
      <Footer
        {...props}
        face={face}
        count={count}
        canTakeAway={canTakeAway}
        isOrderable={isOrderable}
        ifMeant={ifMeant}
      />
    </View>
  );
});

interface FooterProps extends Props {
  face: DishFace;
  count: number;
  canTakeAway: boolean;
  isOrderable: boolean;
  /**
   * Must be the card's own guard. A second `useAim` in the footer would have no touches noted, as
   * only the card's outer view calls `take`.
   */
  ifMeant: ReturnType<typeof useAim>['ifMeant'];
}

/**
 * Serves both as the count's minimum width in the styles and in the sum for the price's room, so
 * the two stay in step.
 */
const COUNT_WIDTH = 24;
/** The width of its label in two lines. */
const MARK_AVAILABLE_WIDTH = 78;
/** The card's edges, and the gaps around price and buttons. */
const FOOTER_GAPS = 26;
const PRICE_SIZE = 15;
/**
 * Below this the price doesn't shrink further, even if it then no longer fits.
 */
const SMALLEST_PRICE_SIZE = 9;
/** Average width of a digit, as a part of the font size. */
const FIGURE_WIDTH = 0.62;

/** The font size at which the whole price fits: a price that is cut off reads as another price. */
function priceSize(price: string, room: number): number {
  // The price's `Text` limits the user's font scale to the same maximum. Without that limit here,
  // a larger system font would shrink the price more than needed.
  const scale = Math.min(MAX_FONT_SCALE, PixelRatio.getFontScale());
  // Six characters in a room of 40 at scale 1 give 40 / (6 × 0.62), about 10.8.
  const fitting = room / (price.length * FIGURE_WIDTH * scale);
  // Keeps the result between 9 and 15: a room of 100 for six characters would allow about 27 and
  // gives 15, while a room of 20 gives 9. A negative room also ends at 9.
  return Math.min(PRICE_SIZE, Math.max(SMALLEST_PRICE_SIZE, fitting));
}

function Footer({
  item,
  width,
  isFlat,
  actions,
  isBusy,
  face,
  count,
  canTakeAway,
  isOrderable,
  ifMeant,
}: FooterProps) {
  const size = width >= 220 && !isFlat ? 44 : 36;
  // Must follow the same cases as the buttons drawn below. At size 36 that is 96 for the stepper
  // (2 × 36 + 24), 36 for the plus alone and 78 for the availability button.
  const buttonsWidth = count > 0 ? 2 * size + COUNT_WIDTH : isOrderable ? size : MARK_AVAILABLE_WIDTH;
  // An upright card 180 wide leaves 180 - 26 - 36 = 118 for the price before the dish is ordered,
  // and 180 - 26 - 96 = 58 once the stepper is there. So a long price can get smaller with the
  // first tap.
  const room = width - (isFlat ? FLAT_PICTURE_WIDTH : 0) - FOOTER_GAPS - buttonsWidth;
  // Used by the plus alone and by the stepper's plus. The haptic is inside the guard, so a tap
  // that doesn't count isn't felt either.
  const add = ifMeant(() => {
    haptics.selection();
    actions.add(item);
  });
  return (
    <View style={[styles.footer, isFlat && styles.flatFooter]}>
      <Text
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        numberOfLines={1}
        style={[styles.price, { fontSize: priceSize(face.price, room) }, !isOrderable && styles.muted]}
      >
        {face.price}
      </Text>
      {count > 0 ? (
        <View style={styles.stepper}>
          <RoundButton
            sign="−"
            size={size}
            label={count === 1 ? `Remove ${face.name} from order` : `Remove one ${face.name}`}
            isDisabled={!canTakeAway}
            onPress={ifMeant(() => {
              haptics.selection();
              // Needs no check of `isOrderable`: a dish that has run out must still be removable,
              // and only `canTakeAway` disables this button.
              takeFromOrder(itemId(item));
            })}
          />
          {/* With the dish as key, a screen reader announces changes of the count, but not the count of the next dish
              that the card gets. */}
          <Text
            key={itemId(item)}
            accessibilityLiveRegion="polite"
            maxFontSizeMultiplier={1.2}
            style={styles.count}
          >
            {count}
          </Text>
          <RoundButton
            sign="+"
            size={size}
            label={`Add one ${face.name}`}
            isDisabled={!isOrderable}
            onPress={add}
          />
        </View>
      ) : isOrderable ? (
        <RoundButton isFilled sign="+" size={size} label={`Add ${face.name}`} onPress={add} />
      ) : (
        <MarkAvailable
          name={face.name}
          isBusy={isBusy}
          onPress={ifMeant(() => actions.markAvailable(item))}
        />
      )}
    </View>
  );
}

interface ButtonProps {
  sign: string;
  label: string;
  size: number;
  isFilled?: boolean;
  isDisabled?: boolean;
  onPress: () => void;
}

/**
 * Both sizes in use, 36 and 44, are below 48, so each button gets a touch margin of 8 on every
 * side; 36 becomes 52. The sign ignores the system font scale because the circle around it has a
 * fixed size.
 */
function RoundButton({ sign, label, size, isFilled = false, isDisabled = false, onPress }: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={isDisabled}
      hitSlop={size < 48 ? 8 : 0}
      onPress={onPress}
      style={({ pressed }) => [
        styles.round,
        { width: size, height: size },
        isFilled && styles.filled,
        pressed && styles.pressed,
        isDisabled && styles.disabled,
      ]}
    >
      <Text allowFontScaling={false} style={[styles.sign, isFilled && styles.signOnFilled]}>
        {sign}
      </Text>
    </Pressable>
  );
}

/**
 * While the request is being sent, a spinner takes the button's place, so a second tap can't send
 * it again.
 */
function MarkAvailable({ name, isBusy, onPress }: { name: string; isBusy: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  if (isBusy) return <ActivityIndicator color={Colors.success} style={styles.spinner} />;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t.markAvailable}: ${name}`}
      hitSlop={6}
      onPress={() => {
        haptics.selection();
        onPress();
      }}
      style={styles.markAvailable}
    >
      <Text style={styles.markAvailableText}>{t.markAvailable}</Text>
    </Pressable>
  );
}

/**
 * In the flat layout the picture is positioned absolutely, and `besidePlate` and `flatFooter` keep
 * its width free. All three use `FLAT_PICTURE_WIDTH` and must change together, or text and buttons
 * slide over the picture.
 */
const styles = StyleSheet.create({
  card: {
    flex: 1,
    overflow: 'hidden',
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
    borderWidth: 1,
    borderRadius: 14,
  },
  ordered: {
    borderColor: Brand.primary,
    backgroundColor: Brand.splashBg,
    boxShadow: `0 0 0 1px ${Brand.primary}`,
  },
  paused: { borderColor: Colors.borderStrong, backgroundColor: '#fafafa', opacity: 0.88 },
  blocked: { borderColor: '#fecaca', backgroundColor: Colors.errorBg, opacity: 0.72 },
  overPlate: { position: 'absolute', right: 8 },
  body: { flex: 1 },
  besidePlate: { paddingLeft: FLAT_PICTURE_WIDTH },
  flatPlate: { position: 'absolute', left: 0, top: 0, width: FLAT_PICTURE_WIDTH },
  // Leaves the picture free: it must stay tappable, for a tap on it adds the dish.
  flatFooter: { marginLeft: FLAT_PICTURE_WIDTH },
  stock: { position: 'absolute', top: 8, left: 8 },
  veg: { position: 'absolute', left: 8, bottom: 8 },
  badge: {
    position: 'absolute',
    top: 8,
    right: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 12,
  },
  badgeText: { fontSize: 12, lineHeight: 18, fontWeight: '700', color: Colors.textInverse },
  pausedBadge: { backgroundColor: 'rgba(15, 23, 42, 0.78)' },
  countBadge: { backgroundColor: Brand.primary },
  title: {
    marginTop: 5,
    marginHorizontal: 10,
    fontSize: 14,
    lineHeight: 20,
    fontWeight: '600',
    color: Colors.textPrimary,
  },
  subtitle: { marginHorizontal: 10, fontSize: 12, lineHeight: 18, color: Colors.textSecondary },
  muted: { color: Colors.textSecondary },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    height: 52,
    paddingLeft: 10,
    paddingRight: 6,
  },
  price: { flexShrink: 0, lineHeight: 22, fontWeight: '700', color: Colors.textPrimary },
  stepper: { flexDirection: 'row', alignItems: 'center' },
  count: {
    minWidth: COUNT_WIDTH,
    textAlign: 'center',
    fontSize: 16,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
  round: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    backgroundColor: Colors.primarySubtle,
  },
  filled: { backgroundColor: Brand.primary },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.35 },
  sign: { marginTop: -4, fontSize: 24, lineHeight: 28, fontWeight: '600', color: Brand.primary },
  signOnFilled: { color: Colors.textInverse },
  markAvailable: {
    flexShrink: 1,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: '#bbf7d0',
    backgroundColor: Colors.successBg,
  },
  markAvailableText: {
    textAlign: 'center',
    fontSize: 12,
    lineHeight: 18,
    fontWeight: '700',
    color: '#15803d',
  },
  spinner: { margin: 8 },
});
