import { Pressable, StyleSheet, Text } from 'react-native';
import { Layout } from '@/theme';
import { hubCard } from './hubCardStyles';

interface Props {
  label: string;
  /** Tells screen readers which order or bill it opens: each card has the same label. */
  of: string;
  onPress: () => void;
}

/** Fills the line of a card's lone `PaperButton`. */
export const OpenLink = ({ label, of, onPress }: Props) => (
  <Pressable
    accessibilityRole="button"
    aria-valuetext={of}
    onPress={onPress}
    style={({ pressed }) => [styles.link, pressed && hubCard.pressed]}
  >
    <Text style={hubCard.link}>{`${label} →`}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  link: { flexGrow: 1, minHeight: Layout.minTapTarget, justifyContent: 'center' },
});
