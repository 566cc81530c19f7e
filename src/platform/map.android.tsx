/*
 * Shows a Google map that starts around a given point, or a notice where the build has no map key;
 * the choice is made once, when the module loads. Taps and finished marker drags go up as
 * coordinates, and the marker comes back down as a prop, so the parent owns its position. The
 * parent moves the map through the ref, since a later change of `initial` does not.
 */
import { useEffect, useImperativeHandle, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import MapView, {
  type MapPressEvent,
  Marker,
  type MarkerDragStartEndEvent,
  PROVIDER_GOOGLE,
} from 'react-native-maps';
import { Colors, Space, Type } from '@/theme';
import { appInfo } from './appInfo';
import type { MapPaneProps } from './types';

/** Height and width of the visible part at first, in degrees. */
const SPAN = 0.01;
const MOVE_MS = 350;

function GoogleMapPane({ initial, marker, onReady, onTap, onDrag, ref }: MapPaneProps) {
  const map = useRef<MapView>(null);
  const region = (center: MapPaneProps['initial']) => ({
    ...center,
    latitudeDelta: SPAN,
    longitudeDelta: SPAN,
  });

  // Before the map is mounted a move does nothing. Each move also restores the first zoom, because
  // the region carries its span.
  useImperativeHandle(ref, () => ({
    moveTo: (point) => map.current?.animateToRegion(region(point), MOVE_MS),
  }));

  return (
    <MapView
      ref={map}
      style={styles.pane}
      provider={PROVIDER_GOOGLE}
      initialRegion={region(initial)}
      showsUserLocation
      showsMyLocationButton={false}
      rotateEnabled={false}
      onMapReady={onReady}
      onPress={({ nativeEvent }: MapPressEvent) => onTap?.(nativeEvent.coordinate)}
    >
      {marker ? (
        <Marker
          draggable
          coordinate={marker}
          onDragEnd={({ nativeEvent }: MarkerDragStartEndEvent) => onDrag?.(nativeEvent.coordinate)}
        />
      ) : null}
    </MapView>
  );
}

function NoMapPane({ onReady }: MapPaneProps) {
  // With nothing to load, the pane is ready once mounted; a parent that waits for `onReady` would
  // otherwise wait forever.
  useEffect(() => onReady?.(), [onReady]);
  return (
    <View style={[styles.pane, styles.empty]}>
      <Text style={styles.emptyText}>The map is not available in this build.</Text>
    </View>
  );
}

/** The map service ends the whole app when a map is shown in a build without its key. */
export const MapPane = appInfo.mapsKey ? GoogleMapPane : NoMapPane;

const styles = StyleSheet.create({
  pane: { flex: 1 },
  empty: { alignItems: 'center', justifyContent: 'center', padding: Space[6] },
  emptyText: { ...Type.body, color: Colors.textSecondary, textAlign: 'center' },
});
