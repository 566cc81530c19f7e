/*
 * Draws one order as a ticket: a coloured head with its state and timer, the buttons, then the
 * dishes. Whether the card still waits decides the head's colour, the glow and what the main
 * button does, so these change together once the card comes in with a new status. Accept asks for
 * 'preparing' and Ready for 'ready'. The card isn't altered here; the change goes through
 * `changeKitchenStatus`.
 */
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useOneJob } from '@/components/useOneJob';
import { isWaiting } from '@/domain/kitchen/board';
import { changeKitchenStatus } from '@/domain/kitchen/boardStore';
import { printKitchenCard } from '@/domain/kitchen/tickets';
import { kitchenLines, kitchenOrderLabel, kitchenTableLabel } from '@/domain/kitchen/ticketText';
import type { KitchenOrderCard } from '@/domain/kitchen/types';
import { notesOf } from '@/domain/orders/rules/notes';
import { BorderRadius, Colors, FontWeight, Frame, Layout, Space } from '@/theme';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { KitchenColors } from './colors';
import { Elapsed } from './Elapsed';
import { useGlow } from './useGlow';

/** "Large" can be read from the other end of the kitchen. */
const SIZES = {
  normal: { title: 20, status: 11, place: 15, line: 18, button: 16, buttonHeight: Layout.minTapTarget },
  large: { title: 34, status: 16, place: 24, line: 30, button: 26, buttonHeight: 72 },
} as const;

/**
 * Keeps a label and what follows it on one line, where a normal space could break.
 */
const NO_BREAK = '\u00a0';

/**
 * The line height grows with the letters: 20 gives 27, and 34 gives 45.9, rounded to 46.
 */
const text = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * 1.35) });

interface Props {
  card: KitchenOrderCard;
  size: keyof typeof SIZES;
  /** The order has come while the board was open. */
  isNew: boolean;
}

export function TicketCard({ card, size, isNew }: Props) {
  // For printing alone: while `job` isn't null, the Print button is disabled, so another tap on it
  // does nothing.
  const { job, run } = useOneJob<'print'>();
  // What is left in `button` are the two values `button` and `buttonHeight`, which are spread as
  // props into both buttons.
  const { title, status, place, line, ...button } = SIZES[size];
  const waits = isWaiting(card);
  // The main button turns from Accept to Ready on the same spot. Its state and the card's id go in
  // here, and the function that comes back wraps its press handler, while Print, which keeps its
  // meaning, goes without.
  const steady = useSteadyTaps(String(waits), entityId(card));
  // Accepting a new order ends the glow, because `waits` turns false.
  const glow = useGlow(isNew && waits);
  const head = waits ? KitchenColors.waiting : KitchenColors.preparing;
  // May be empty; the ticket then says that the details are loading, but its buttons stay usable.
  const lines = kitchenLines(card);
  const orderNotes = notesOf(card);
  // An empty status reads 'PENDING'. In a dish line the later style wins: a line both done and
  // added is struck through, but has the colour of an added one. Notes of a done dish are no
  // longer emphasised.
  return (
    <View role="article" aria-label={kitchenOrderLabel(card)} style={styles.card}>
      <View style={[styles.head, { backgroundColor: head.bg }]}>
        <Animated.View style={[styles.light, { opacity: glow }]} />
        <View style={styles.titleRow}>
          <Text style={[text(title), styles.title, { color: head.fg }]}>{kitchenOrderLabel(card)}</Text>
          <Text style={[styles.status, text(status), { borderColor: head.fg, color: head.fg }]}>
            {(textOf(card.status) || 'pending').toUpperCase()}
          </Text>
        </View>
        <Text style={[text(place), styles.place, { color: head.fg }]}>
          {kitchenTableLabel(card)} • Timer{NO_BREAK}
          <Elapsed since={card.createdAt} />
        </Text>
      </View>
      {/* The buttons are above the dishes. Below them, a long order would push the buttons off the screen, and an
          order that grows would move them from under a finger. */}
      <View style={styles.buttons}>
        <Animated.View style={[styles.main, steady.look]}>
          <TicketButton
            label={waits ? 'Accept' : 'Ready'}
            {...button}
            isMain
            onPress={steady(() => void changeKitchenStatus(card, waits ? 'preparing' : 'ready'))}
          />
        </Animated.View>
        <TicketButton
          label="Print"
          {...button}
          disabled={job !== null}
          onPress={() => void run('print', () => printKitchenCard(card))}
        />
      </View>
      <View style={styles.lines}>
        {orderNotes ? <Text style={[text(line), styles.notes]}>{orderNotes}</Text> : null}
        {lines.length === 0 && <Text style={[text(line), styles.name]}>KOT details loading...</Text>}
        {lines.map(({ key, quantity, name, notes, isDone, isAdded }) => (
          <Text key={key} style={[text(line), styles.name, isDone && styles.done, isAdded && styles.added]}>
            {isAdded && <Text style={styles.bold}>NEW </Text>}
            <Text style={styles.bold}>{quantity}</Text> {name}
            {notes ? (
              <Text style={!isDone && styles.notes}>
                {' '}
                •{NO_BREAK}
                {notes}
              </Text>
            ) : null}
          </Text>
        ))}
      </View>
    </View>
  );
}

interface ButtonProps {
  label: string;
  /**
   * The font size of the label.
   */
  button: number;
  /**
   * A least height, so a label that needs more room can make the button taller.
   */
  buttonHeight: number;
  isMain?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

function TicketButton({
  label,
  button,
  buttonHeight,
  isMain = false,
  disabled = false,
  onPress,
}: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { minHeight: buttonHeight },
        isMain && styles.mainButton,
        (pressed || disabled) && styles.faded,
      ]}
    >
      <Text style={[text(button), styles.bold, { color: isMain ? Colors.textInverse : Colors.textPrimary }]}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * `light` covers the whole head but is drawn before the texts, so they stay above it. `overflow`
 * cuts the head to the card's round corners. `main` has flex 2 against 1 for Print, so it is twice
 * as wide.
 */
const styles = StyleSheet.create({
  card: { borderRadius: BorderRadius.lg, backgroundColor: Colors.surface, overflow: 'hidden' },
  head: { gap: Space[0.5], padding: Space[3] },
  light: { ...StyleSheet.absoluteFill, backgroundColor: Colors.surface },
  titleRow: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: Space[2] },
  title: { flexGrow: 1, fontWeight: FontWeight.bold },
  place: { fontWeight: FontWeight.medium, fontVariant: ['tabular-nums'] },
  bold: { fontWeight: FontWeight.bold },
  status: {
    paddingHorizontal: Space[2],
    borderWidth: 2,
    borderRadius: BorderRadius.lg,
    fontWeight: FontWeight.bold,
  },
  lines: { gap: Space[1], padding: Space[3] },
  name: { color: Colors.textPrimary },
  notes: { fontWeight: FontWeight.bold, color: Colors.badge.error.text },
  added: {
    paddingHorizontal: Space[1.5],
    borderRadius: BorderRadius.sm,
    color: Colors.badge.warning.text,
    backgroundColor: Colors.badge.warning.bg,
  },
  done: { color: Colors.textSecondary, textDecorationLine: 'line-through' },
  buttons: { flexDirection: 'row', gap: Space[2], padding: Space[3], paddingBottom: 0 },
  button: {
    ...Frame.md,
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: Colors.borderStrong,
  },
  main: { flex: 2 },
  mainButton: { borderColor: Colors.badge.success.text, backgroundColor: Colors.badge.success.text },
  faded: { opacity: 0.6 },
});
