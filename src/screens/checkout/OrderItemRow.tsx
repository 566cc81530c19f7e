/*
 * Draws one line of the order with its price, stepper, notes and buttons, and lets the whole row
 * be dragged sideways. Buttons and swipe end in the same `LineActions`, which get the line itself,
 * so the row changes nothing on its own. `useSwipe` owns the drag: it moves an animated value that
 * shifts the row and tells whether the coloured strips underneath have to be there. Once `actions`
 * is null, the buttons are disabled, the drag handlers are left off and the strips are gone.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Animated, PanResponder, Pressable, StyleSheet, Text, View } from 'react-native';
import { glide, NATIVE_DRIVER } from '@/components/animation';
import { Icon, type IconName } from '@/components/Icon';
import { Stepper } from '@/components/Stepper';
import { unitPriceOf } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { BorderRadius, Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';
import { formatRupees, round2 } from '@/utils/money';

/** All lines get the same object, so that a change draws only its own line again. */
export interface LineActions {
  /**
   * `quantity` is the new total for the line, not a step. The minus at quantity 1 therefore asks
   * for 0, and the receiver has to cope with that.
   */
  changeQuantity(line: CartLine, quantity: number): void;
  remove(line: CartLine): void;
  editNotes(line: CartLine): void;
}

interface Props {
  line: CartLine;
  name: string;
  /** Null while the order is being placed. */
  actions: LineActions | null;
}

/** A line of the order. A swipe to the right opens its notes, one to the left uncovers "Delete". */
export const OrderItemRow = memo(function OrderItemRow({ line, name, actions }: Props) {
  const { quantity, notes } = line;
  const price = unitPriceOf(line);
  // The optional call matters because a swipe that began before the order was placed can end when
  // `actions` is already null.
  const { x, isMoved, panHandlers } = useSwipe(() => actions?.editNotes(line));
  return (
    <View style={styles.frame}>
      {isMoved && actions && <Undersides onDelete={() => actions.remove(line)} />}
      <Animated.View {...(actions && panHandlers)} style={[styles.row, { transform: [{ translateX: x }] }]}>
        <View style={styles.line}>
          <Text numberOfLines={2} style={styles.name}>
            {name}
          </Text>
          <Text style={styles.total}>{formatRupees(round2(price * quantity))}</Text>
        </View>
        <View style={[styles.line, styles.wrapping]}>
          <Text style={styles.price}>{`${formatRupees(price)}\u00a0×\u00a0${quantity}`}</Text>
          <View style={styles.buttons}>
            <RowButton
              icon="create-outline"
              label={`Notes · ${name}`}
              color={Colors.textMutedStrong}
              onPress={actions && (() => actions.editNotes(line))}
            />
            <Stepper
              value={quantity}
              onDecrease={actions ? () => actions.changeQuantity(line, quantity - 1) : undefined}
              onIncrease={actions ? () => actions.changeQuantity(line, quantity + 1) : undefined}
            />
            <View style={styles.thumb} />
            <RowButton
              icon="trash-outline"
              label={`Remove ${name}`}
              color={Colors.badge.error.text}
              onPress={actions && (() => actions.remove(line))}
            />
          </View>
        </View>
        {notes ? (
          <Text numberOfLines={2} style={styles.notes}>
            {notes}
          </Text>
        ) : null}
      </Animated.View>
    </View>
  );
});

interface RowButtonProps {
  icon: IconName;
  label: string;
  color: string;
  /**
   * Null disables the button and greys its icon, whatever `color` says.
   */
  onPress: (() => void) | null;
}

function RowButton({ icon, label, color, onPress }: RowButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && { backgroundColor: Colors.surfaceMuted }]}
    >
      <Icon name={icon} size={IconSize.sm} color={onPress ? color : Colors.disabled} />
    </Pressable>
  );
}

/**
 * The strips lie behind the row and exist only while it is out of place, so a row at rest has no
 * covered "Delete" button. Only "Delete" can be pressed, because the row comes to rest beside it.
 * "Notes" is just a sign: letting go there springs the row back and opens the notes.
 */
function Undersides({ onDelete }: { onDelete: () => void }) {
  return (
    <View style={styles.undersides}>
      <Underside icon="create-outline" label="Notes" color={Colors.primary} width={NOTES_WIDTH} />
      <Pressable accessibilityRole="button" accessibilityLabel="Delete" onPress={onDelete}>
        <Underside icon="trash" label="Delete" color={Colors.error} width={DELETE_WIDTH} />
      </Pressable>
    </View>
  );
}

interface UndersideProps {
  icon: IconName;
  label: string;
  color: string;
  width: number;
}

function Underside({ icon, label, color, width }: UndersideProps) {
  return (
    <View style={[styles.underside, { width, backgroundColor: color }]}>
      <Icon name={icon} size={IconSize.sm} color={Colors.textInverse} />
      <Text style={styles.undersideLabel}>{label}</Text>
    </View>
  );
}

/**
 * Both widths are also the limits of the drag, so the row uncovers exactly one strip and no gap
 * beyond it.
 */
const NOTES_WIDTH = 72;
const DELETE_WIDTH = 88;

function useSwipe(onNotes: () => void) {
  // Made once by the initializer. A new value on each drawing would throw the row back to 0 in the
  // middle of a drag.
  const [x] = useState(() => new Animated.Value(0));
  // Stays true while the row rests at "Delete", and turns false only when a spring back has run to
  // its end. If a new drag interrupts the spring, `finished` is false and the strips stay.
  const [isMoved, setMoved] = useState(false);
  // The same swipe goes on when the row is drawn again, so it must call the newest function.
  const openNotes = useRef(onNotes);
  useEffect(() => {
    openNotes.current = onNotes;
  });

  // Created once, since a new responder in mid-gesture would lose `lead`. Its functions see the
  // variables of the first drawing for good, hence the ref for the notes.
  const [responder] = useState(() => {
    const springBack = () =>
      Animated.spring(x, { toValue: 0, speed: 40, bounciness: 0, useNativeDriver: NATIVE_DRIVER }).start(
        ({ finished }) => finished && setMoved(false),
      );
    // How far the finger had moved when the drag became a swipe. From then on `dx` counts from 0 again.
    let lead = 0;
    return PanResponder.create({
      // Claims the touch only for a clearly sideways move, so that the list can still scroll. With
      // dx 12 and dy 5 the row takes it; with dx 12 and dy 20 it does not, and neither does a tap
      // that trembles by 8 or less.
      onMoveShouldSetPanResponder(_event, { dx, dy }) {
        lead = dx;
        return Math.abs(dx) > 8 && Math.abs(dx) > Math.abs(dy);
      },
      onPanResponderGrant: () => setMoved(true),
      onPanResponderMove: (_event, { dx }) =>
        x.setValue(Math.max(-DELETE_WIDTH, Math.min(NOTES_WIDTH, lead + dx))),
      // The decision uses the finger's whole way, not the row's clamped place. Claimed at -10 and
      // dragged on by -50, the sum is -60, which is past -56: the row glides to -88 and stays
      // open. At -40 it would spring back.
      onPanResponderRelease(_event, { dx }) {
        if (lead + dx < -56) return glide(x, -DELETE_WIDTH, 120).start();
        springBack();
        // Claimed at 10 and dragged on by 45, the sum is 55, so the notes open while the row is
        // already on its way back. Between -56 and 48 nothing but the spring happens.
        if (lead + dx > 48) openNotes.current();
      },
      onPanResponderTerminate: springBack,
    });
  });
  return { x, isMoved, panHandlers: responder.panHandlers };
}

const styles = StyleSheet.create({
  frame: { ...Frame.lg, marginBottom: Space[2], overflow: 'hidden' },
  row: {
    gap: Space[1],
    paddingVertical: Space[2],
    paddingLeft: Space[3],
    paddingRight: Space[1],
    userSelect: 'none',
    backgroundColor: Colors.surface,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  name: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  total: {
    ...Type.bodyLg,
    paddingRight: Space[2],
    fontWeight: FontWeight.bold,
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
  wrapping: { flexWrap: 'wrap', rowGap: 0 },
  price: { ...Type.label, flexGrow: 1, fontVariant: ['tabular-nums'], color: Colors.textMutedStrong },
  buttons: { flexDirection: 'row', alignItems: 'center', marginLeft: 'auto' },
  /** Keeps "Remove" a thumb's width away from the plus. */
  thumb: { width: Space[4] },
  notes: { ...Type.label, paddingRight: Space[2], fontStyle: 'italic', color: Colors.textMutedStrong },
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.md,
  },
  undersides: { ...StyleSheet.absoluteFill, flexDirection: 'row', justifyContent: 'space-between' },
  underside: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: Space[0.5] },
  undersideLabel: { ...Type.caption, fontWeight: FontWeight.bold, color: Colors.textInverse },
});
