import Ionicons from '@expo/vector-icons/Ionicons';
import { isLoaded } from 'expo-font';
import { type ComponentProps, useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Colors, IconSize } from '@/theme';

export type IconName = ComponentProps<typeof Ionicons>['name'];

interface Props {
  name: IconName;
  size?: number;
  color?: string;
}

const FONT = Ionicons.getFontFamily();

/**
 * A glyph of the icon font. It is a single text because a screen holds hundreds of them. It keeps its place while the
 * font loads, ignores the device's text size, and is hidden from screen readers: the button around it has the name.
 */
export function Icon({ name, size = IconSize.md, color }: Props) {
  const hasFont = useIconFont();
  const square = { width: size, height: size, fontSize: size, lineHeight: size };
  return (
    <Text
      aria-hidden
      allowFontScaling={false}
      style={[styles.glyph, square, { color: color ?? Colors.textPrimary }]}
    >
      {hasFont && String.fromCodePoint(Number(Ionicons.glyphMap[name]))}
    </Text>
  );
}

/** False until the icon font is loaded: before that a glyph would show as an empty box. */
function useIconFont(): boolean {
  const [isThere, setThere] = useState(() => isLoaded(FONT));
  useEffect(() => {
    if (!isThere) void Ionicons.loadFont().then(() => setThere(true));
  }, [isThere]);
  return isThere;
}

const styles = StyleSheet.create({
  glyph: {
    flexShrink: 0,
    fontFamily: FONT,
    fontWeight: 'normal',
    fontStyle: 'normal',
    textAlign: 'center',
    userSelect: 'none',
  },
});
