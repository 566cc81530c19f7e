import { Animated, Pressable, StyleSheet, Text, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';
import { isLowWindow } from './useTabletLayout';

interface Props {
  label: string;
  /** Shows the icon only, as it always does in a low window or with large text. */
  round?: boolean;
  icon?: IconName;
  /** Set it where a tab bar lies below the view: the room for the device's own bar is left out then. */
  aboveTabBar?: boolean;
  /** The scroll position of the `RecordList` below. When the list is scrolled down, the button shrinks to its icon. */
  scrollY?: Animated.Value;
  onPress: () => void;
}

/** Floats over the end of a list. Give that list `roomBelow={88}`, so that the button never covers its last record. */
export function FloatingButton({
  label,
  round = false,
  icon = 'add',
  aboveTabBar = false,
  scrollY,
  onPress,
}: Props) {
  const { bottom, right } = useSafeAreaInsets();
  const { height, fontScale } = useWindowDimensions();
  const isRound = round || isLowWindow(height / fontScale);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { bottom: Space[4] + (aboveTabBar ? 0 : bottom), right: Layout.screenPaddingH + right },
        { backgroundColor: pressed ? Colors.primaryPressed : Colors.primary },
      ]}
    >
      <Animated.View style={[styles.content, !isRound && { paddingHorizontal: fade(scrollY, 18, 14) }]}>
        <Icon name={icon} size={IconSize.md} color={Colors.textInverse} />
        {!isRound && (
          // The label's width shrinks while it fades, so that the button becomes round.
          <Animated.View
            style={[styles.room, { maxWidth: fade(scrollY, WIDEST, 0), opacity: fade(scrollY, 1, 0) }]}
          >
            <Text numberOfLines={scrollY && 1} style={styles.label}>
              {label}
            </Text>
          </Animated.View>
        )}
      </Animated.View>
    </Pressable>
  );
}

/** The room that a label has on the smallest phone. */
const WIDEST = 240;

/** The change is half done at 80 points of scrolling and complete at 140. */
const fade = (scrollY: Animated.Value | undefined, from: number, to: number) =>
  scrollY?.interpolate({
    inputRange: [0, 80, 140],
    outputRange: [from, (from + to) / 2, to],
    extrapolate: 'clamp',
  }) ?? from;

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    maxWidth: '80%',
    borderRadius: BorderRadius.full,
    boxShadow: '0 6px 16px rgba(12, 74, 110, 0.32)',
  },
  content: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 56,
    minHeight: 56,
    paddingVertical: Space[2],
  },
  room: { flexShrink: 1, overflow: 'hidden' },
  label: { ...Type.bodyMd, paddingLeft: Space[2], fontWeight: FontWeight.bold, color: Colors.textInverse },
});
