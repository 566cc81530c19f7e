import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { IconSize, useThemeColors } from '@/theme';

export type IconName = ComponentProps<typeof Ionicons>['name'];

interface Props {
  name: IconName;
  size?: number;
  color?: string;
}

/**
 * A glyph of the icon font. It keeps its place while the font loads, grows with nothing, and says nothing to a screen
 * reader: the control around it has a name.
 */
export function Icon({ name, size = IconSize.md, color }: Props) {
  const { textPrimary } = useThemeColors();
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center' }}
    >
      <Ionicons
        name={name}
        size={size}
        color={color ?? textPrimary}
        allowFontScaling={false}
        style={{ lineHeight: size }}
      />
    </View>
  );
}
