import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { showToastDone, type ToastRequest } from '@/domain/notifications/toastStore';
import { dialogs } from '@/platform/dialogs';
import { location } from '@/platform/location';
import { formatCoord, parseLatLngFromRecord } from '@/utils/coordinates';
import { Button } from './Button';
import { FieldRow } from './FieldRow';
import { LocationMapPickerModal } from './LocationMapPickerModal';
import { TextField } from './TextField';

/** The texts of the two fields. */
interface Position {
  latitude: string;
  longitude: string;
}

type Alert = readonly [title: string, text: string];

interface Props extends Position {
  onChange: (part: Partial<Position>) => void;
  /** On the button that asks the device for its position. */
  locate: string;
  /** On the same button while it searches. Without this text it shows a spinner. */
  locating?: string;
  /** On the button that opens the map. */
  pick: string;
  /** The alert for a user who hasn't allowed the app to read the position. */
  denied: Alert;
  failed: (error: unknown) => Alert;
  found: ToastRequest;
  accuracy?: 'high' | 'balanced';
  placeholders?: Position;
}

/** Fields for the restaurant's position: it can be typed, read from the device, or picked on a map. */
export function LocationFields({ latitude, longitude, onChange, placeholders, ...words }: Props) {
  const { locate, locating, pick, denied, failed, found, accuracy = 'high' } = words;
  const [isLocating, setLocating] = useState(false);
  const [isPicking, setPicking] = useState(false);
  const place = (lat: number, lng: number) =>
    onChange({ latitude: formatCoord(lat), longitude: formatCoord(lng) });

  const findPlace = async () => {
    setLocating(true);
    try {
      if (await location.requestForeground()) {
        const here = await location.current(accuracy);
        place(here.latitude, here.longitude);
        showToastDone(found);
      } else {
        void dialogs.alert(...denied);
      }
    } catch (error) {
      void dialogs.alert(...failed(error));
    }
    setLocating(false);
  };

  return (
    <>
      <FieldRow>
        <TextField
          label="Latitude"
          keyboardType="decimal-pad"
          placeholder={placeholders?.latitude}
          value={latitude}
          onChangeText={(text) => onChange({ latitude: text })}
        />
        <TextField
          label="Longitude"
          keyboardType="decimal-pad"
          placeholder={placeholders?.longitude}
          value={longitude}
          onChangeText={(text) => onChange({ longitude: text })}
        />
      </FieldRow>
      <FieldRow>
        <Button
          variant="secondary"
          label={isLocating && locating ? locating : locate}
          loading={isLocating && !locating}
          disabled={isLocating}
          onPress={() => void findPlace()}
          style={styles.button}
        />
        <Button variant="secondary" label={pick} onPress={() => setPicking(true)} style={styles.button} />
      </FieldRow>
      <LocationMapPickerModal
        open={isPicking}
        initial={parseLatLngFromRecord({ latitude, longitude })}
        onClose={() => setPicking(false)}
        onConfirm={({ lat, lng }) => {
          place(lat, lng);
          setPicking(false);
        }}
      />
    </>
  );
}

// Fills the line's height: the button beside it may have a label of two lines.
const styles = StyleSheet.create({ button: { flexGrow: 1 } });
