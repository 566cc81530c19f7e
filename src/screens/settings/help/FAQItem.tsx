/*
 * Draws one question as a card that unfolds its answer. It keeps no state: the parent passes
 * `isOpen` and decides in `onPress` what a press changes, which lets a list keep a single card
 * open.
 */
import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon } from '@/components/Icon';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

interface Props {
  question: string;
  answer: string;
  isOpen: boolean;
  onPress: () => void;
}

/**
 * While closed, the question is cut after two lines and the answer isn't rendered at all. Opening
 * lifts the limit, so a long question can be read in full.
 */
export function FAQItem({ question, answer, isOpen, onPress }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      aria-expanded={isOpen}
      onPress={() => {
        // Not waited for, so the card reacts at once.
        void triggerHaptic('light');
        onPress();
      }}
      style={[styles.card, isOpen && styles.open]}
    >
      <Text numberOfLines={isOpen ? undefined : 2} style={styles.question}>
        {question}
      </Text>
      <Icon
        name={isOpen ? 'chevron-up' : 'chevron-down'}
        size={IconSize.sm}
        color={isOpen ? Colors.primary : Colors.textHint}
      />
      {isOpen && <Text style={styles.answer}>{answer}</Text>}
    </Pressable>
  );
}

/**
 * The card is a row that wraps. The question takes the free width beside the icon, and the answer,
 * at full width, drops to a line of its own below them.
 */
const styles = StyleSheet.create({
  card: {
    ...Box.lg,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: Space[3],
    padding: Layout.cardPadding,
  },
  open: { borderColor: Colors.primary },
  question: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  answer: {
    ...Type.body,
    width: '100%',
    paddingTop: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
    color: Colors.textSecondary,
  },
});
