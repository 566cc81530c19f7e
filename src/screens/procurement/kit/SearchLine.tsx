/*
 * Lays out a search field with buttons beside it, and provides the button made for that place. The
 * text typed is held by the parent and passes through unchanged. The buttons come in as children,
 * so a screen decides how many there are and what they do.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { InventorySearchBar } from '@/screens/inventory/kit/InventorySearchBar';
import { Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

/**
 * The field is controlled: `search` has to follow `onSearchChange`, or typing has no effect.
 */
interface Props {
  search: string;
  onSearchChange: (text: string) => void;
  placeholder: string;
  /** `SearchLineButton`s. */
  children: ReactNode;
}

export const SearchLine = ({ search, onSearchChange, placeholder, children }: Props) => (
  <View style={styles.line}>
    <View style={styles.search}>
      <InventorySearchBar value={search} onChangeText={onSearchChange} placeholder={placeholder} />
    </View>
    <View style={styles.buttons}>{children}</View>
  </View>
);

/**
 * A button with an icon alone has no text to be read out, so it needs an `accessibilityLabel`.
 */
interface ButtonProps {
  icon: IconName;
  caption?: string;
  accessibilityLabel?: string;
  /** Where the caption changes: without it the search field would change its width too. */
  minWidth?: number;
  isChosen?: boolean;
  onPress: () => void;
}

/**
 * A chosen button looks the same as one that is being pressed. An empty caption is treated like a
 * missing one, so that no empty text takes up a gap beside the icon.
 */
export const SearchLineButton = (props: ButtonProps) => {
  const { icon, caption, accessibilityLabel, minWidth, isChosen = false, onPress } = props;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        minWidth !== undefined && { minWidth },
        (pressed || isChosen) && styles.chosen,
      ]}
    >
      <Icon name={icon} size={IconSize.sm} color={Colors.primary} />
      {caption ? <Text style={styles.caption}>{caption}</Text> : null}
    </Pressable>
  );
};

/**
 * The field starts from a width of 160 and grows into the free space; where the buttons don't fit
 * beside that, they wrap below it. A `minWidth` from the props comes later in the style list and
 * replaces the one here.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  search: { flexGrow: 1, flexShrink: 1, flexBasis: 160 },
  buttons: { flexDirection: 'row', gap: Space[2] },
  button: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[1],
    minWidth: Layout.minTapTarget,
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[3],
  },
  chosen: { borderColor: Colors.primaryTintBorder, backgroundColor: Colors.primarySubtle },
  caption: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
});
