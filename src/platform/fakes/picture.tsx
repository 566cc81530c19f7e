/*
 * Draws a plain image from the URI and ignores the other props.
 */
import { Image } from 'react-native';
import type { PictureProps } from '../types';

export const Picture = ({ uri }: PictureProps) => <Image source={{ uri }} />;
