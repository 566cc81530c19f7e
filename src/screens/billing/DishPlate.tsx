import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { DishPicture } from '@/components/DishPicture';
import type { DishFace } from './dishFace';

interface Props {
  face: DishFace;
  height: number;
  isMuted?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Drawn over the picture. */
  children?: ReactNode;
}

/** A dish's picture, or its first letter on a colour that tells what kind of dish it is. */
export function DishPlate({ face, height, isMuted = false, style, children }: Props) {
  return (
    <View
      style={[
        styles.plate,
        { height, backgroundColor: face.plate.background },
        children !== undefined && styles.belowBadges,
        style,
      ]}
    >
      {/* Left out below a muted picture, which is half transparent. */}
      {!(isMuted && face.picture) && (
        <Text allowFontScaling={false} style={[styles.initial, { color: face.plate.letter }]}>
          {face.initial}
        </Text>
      )}
      {face.picture !== '' && (
        <DishPicture key={face.picture} picture={face.picture} opacity={isMuted ? 0.45 : undefined} />
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  plate: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  belowBadges: { paddingTop: 26 },
  initial: { fontSize: 40, lineHeight: 60, fontWeight: '700', opacity: 0.5 },
});
