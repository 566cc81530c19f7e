import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Colors, FontWeight } from '@/theme';
import type { PillLook } from './Pill';

interface Props {
  /** `firstLetters(name, 2)`, in capitals where the area wants them. */
  letters: string;
  /** The picture's address. The letters show instead when it can't be loaded. */
  picture?: string | null;
  size?: number;
  /** By default half of the size, which makes a circle. */
  radius?: number;
  look?: PillLook;
}

/** A small picture for a person or a firm. Screen readers skip it, for the name stands beside it. */
export function Initials({ letters, picture, size = 40, radius, look }: Props) {
  const [failedPicture, setFailedPicture] = useState<string>();
  const { bg, fg, border } = look ?? { bg: Colors.primarySubtle, fg: Colors.primaryPressed };
  const frame = { width: size, height: size, borderRadius: radius ?? size / 2 };
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[
        styles.frame,
        frame,
        { backgroundColor: bg },
        border && { borderWidth: 1, borderColor: border },
      ]}
    >
      {picture && picture !== failedPicture ? (
        <Image source={{ uri: picture }} onError={() => setFailedPicture(picture)} style={frame} />
      ) : (
        <Text
          allowFontScaling={false}
          numberOfLines={1}
          style={[styles.letters, { color: fg, fontSize: size * 0.36, lineHeight: size * 0.6 }]}
        >
          {letters}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexShrink: 0, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  letters: { fontWeight: FontWeight.bold, textAlign: 'center' },
});
