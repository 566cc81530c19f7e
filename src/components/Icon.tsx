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
 * A glyph of the icon font: a single text, for there are hundreds on a screen. It keeps its place while the font loads,
 * grows with nothing, and says nothing to a screen reader: the control around it has a name.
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

/** Without its font a glyph is an empty box. */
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
