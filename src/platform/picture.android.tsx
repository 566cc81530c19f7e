import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import type { PictureProps } from './types';

/** Kept on the device, so that a menu has its photos without a network too. */
export const Picture = ({ uri, opacity }: PictureProps) => (
  <Image source={uri} contentFit="cover" cachePolicy="disk" style={[StyleSheet.absoluteFill, { opacity }]} />
);
