import { useEffect } from 'react';
import { View } from 'react-native';
import type { MapPaneProps } from '../types';

/** Its props are those of the map: `fireEvent(screen.getByTestId('map'), 'tap', {latitude, longitude})`. */
export function MapPane({ onReady, onTap, onDrag }: MapPaneProps) {
  useEffect(() => onReady?.(), [onReady]);
  return <View testID="map" {...{ onTap, onDrag }} />;
}
