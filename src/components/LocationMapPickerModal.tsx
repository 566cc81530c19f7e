/*
 * Shows a full-screen map with one marker and hands the chosen point to the caller. Taps, drags
 * and the device's own position all end in one piece of state, and the marker, the printed
 * coordinates and the value for Done are read from it. No point reaches the caller before Done, so
 * closing drops the pick. The map speaks of latitude and longitude, the caller of lat and lng:
 * points are converted on the way in and again on the way out.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { dialogs } from '@/platform/dialogs';
import { location } from '@/platform/location';
import { MapPane } from '@/platform/map';
import type { GeoPoint, MapPaneHandle } from '@/platform/types';
import { Colors, FontSize, FontWeight, Layout, Type } from '@/theme';
import { defaultMapCenter, formatCoord, type LatLng } from '@/utils/coordinates';
import { Icon } from './Icon';
import { ModalLayer } from './ModalLayer';

interface Props {
  open: boolean;
  /** Where the marker stands at first. */
  initial?: LatLng | null;
  onClose: () => void;
  /** The picker stays open until the caller sets `open` to false. */
  onConfirm: (point: LatLng) => void;
}

const toGeoPoint = ({ lat, lng }: LatLng): GeoPoint => ({ latitude: lat, longitude: lng });
/**
 * The inverse of `toGeoPoint`. What the map or the device reports passes through here before it is
 * kept, so `pick` has the caller's shape and Done can hand it on as it is.
 */
const toLatLng = ({ latitude, longitude }: GeoPoint): LatLng => ({ lat: latitude, lng: longitude });

/** A full-screen map on which the restaurant's position is picked. Starts from `initial` each time it opens. */
export function LocationMapPickerModal({ open, ...picker }: Props) {
  // Unmounting the closed picker throws away its state. If it stayed mounted and was only hidden,
  // the next opening would show the last pick instead of `initial`.
  return open ? <Picker {...picker} /> : null;
}

function Picker({ initial, onClose, onConfirm }: Omit<Props, 'open'>) {
  const insets = useSafeAreaInsets();
  // Worked out once, at mount: if `initial` changes while the picker is open, neither the map nor
  // the marker follows it.
  const [start] = useState(() => defaultMapCenter(initial));
  // Begins at the starting point, so Done works before the map is touched and then confirms that
  // point.
  const [pick, setPick] = useState(start);
  // Until the map reports that it is ready, a spinner covers the map area alone: Close, Done and
  // the footer stay in reach.
  const [mapReady, setMapReady] = useState(false);
  // Needed to move the view. The map's `initial` stays at `start`, and a new `pick` is passed on
  // only as the marker.
  const map = useRef<MapPaneHandle>(null);
  const pickOn = (point: GeoPoint) => setPick(toLatLng(point));

  return (
    <ModalLayer slides accessibilityLabel="Pick on map" onRequestClose={onClose}>
      <View style={[styles.screen, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
        <View style={styles.header}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Close"
            hitSlop={12}
            onPress={onClose}
            style={styles.close}
          >
            <Icon name="close" size={26} color={Colors.textPrimary} />
          </Pressable>
          <Text accessibilityRole="header" style={styles.title}>
            Pick on map
          </Text>
          <Pressable
            accessibilityRole="button"
            hitSlop={12}
            onPress={() => onConfirm(pick)}
            style={({ pressed }) => [styles.done, pressed && styles.donePressed]}
          >
            <Text style={styles.doneLabel}>Done</Text>
          </Pressable>
        </View>

        <View style={styles.map}>
          <MapPane
            ref={map}
            initial={toGeoPoint(start)}
            marker={toGeoPoint(pick)}
            onReady={() => setMapReady(true)}
            onTap={pickOn}
            onDrag={pickOn}
          />
          {!mapReady && (
            <View style={styles.cover}>
              <ActivityIndicator size="large" color={Colors.primary} />
            </View>
          )}
        </View>

        <View style={styles.footer}>
          <Text style={styles.coordinates}>{`${formatCoord(pick.lat)}, ${formatCoord(pick.lng)}`}</Text>
          <Text style={styles.hint}>Tap the map or drag the pin to set your restaurant location.</Text>
          <CurrentLocationButton
            onFound={(point) => {
              // Two steps, for state places the marker and the handle moves the view. Without the
              // second, a device far from the starting point would get its marker out of sight.
              pickOn(point);
              // The position may arrive after the picker has closed. The ref is null by then, and
              // the move is skipped.
              map.current?.moveTo(point);
            }}
          />
        </View>
      </View>
    </ModalLayer>
  );
}

function CurrentLocationButton({ onFound }: { onFound: (point: GeoPoint) => void }) {
  const [busy, setBusy] = useState(false);
  const locate = async () => {
    // Disables the button until an answer is there, so that presses can't start several requests
    // side by side.
    setBusy(true);
    // `findDevice` turns failures into text and doesn't reject. That is why the busy state is
    // cleared below without a `finally`.
    const alert = await findDevice(onFound);
    setBusy(false);
    // Null means that the point has already gone to `onFound`, and there is nothing to tell.
    if (alert) void dialogs.alert('Location', alert);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Use current location"
      aria-busy={busy}
      disabled={busy}
      onPress={locate}
      style={({ pressed }) => [styles.locate, pressed && styles.locatePressed, busy && styles.locateBusy]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={Colors.primary} />
      ) : (
        <>
          <Icon name="locate-outline" size={18} color={Colors.primary} />
          <Text style={styles.locateLabel}>Use current location</Text>
        </>
      )}
    </Pressable>
  );
}

/** Hands the device's position to `onFound`. If there is none, it returns the text for an alert. */
async function findDevice(onFound: (point: GeoPoint) => void): Promise<string | null> {
  try {
    // Permission comes before the reading. A refusal is an answer and not an exception, so it gets
    // a text of its own that says what to do.
    if (!(await location.requestForeground())) return 'Allow location access to use your current position.';
    // `onFound` runs inside the `try`: an error thrown by it ends in the same text as a failed
    // reading.
    onFound(await location.current('balanced'));
    return null;
  } catch {
    return 'Could not get your current location. Try again or enter coordinates manually.';
  }
}

/**
 * Close and Done have the same least width, which keeps the title near the middle although an icon
 * is narrower than a word.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.surface },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.border,
  },
  close: { minWidth: 56, alignItems: 'flex-start' },
  title: { flexShrink: 1, fontSize: 17, fontWeight: '800', textAlign: 'center', color: Colors.textPrimary },
  done: { minWidth: 56, alignItems: 'flex-end' },
  donePressed: { opacity: 0.85 },
  doneLabel: { fontSize: FontSize.lg, fontWeight: '800', color: Colors.primary },
  map: { flex: 1, backgroundColor: Colors.surfaceMuted },
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(248,250,252,0.85)',
  },
  footer: {
    gap: 8,
    paddingHorizontal: 16,
    paddingTop: 12,
    paddingBottom: 16,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.border,
  },
  coordinates: {
    fontSize: FontSize.md,
    fontWeight: FontWeight.bold,
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  locate: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: Layout.minTapTarget,
    marginTop: 4,
    paddingVertical: 12,
    borderWidth: 1,
    borderRadius: 12,
    borderColor: Colors.primary,
  },
  locatePressed: { opacity: 0.88 },
  locateBusy: { opacity: 0.65 },
  locateLabel: { flexShrink: 1, fontSize: FontSize.md, fontWeight: FontWeight.bold, color: Colors.primary },
});
