import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { LocationMapPickerModal } from '@/components/LocationMapPickerModal';
import { TextField } from '@/components/TextField';
import { showToastDone } from '@/domain/notifications/toastStore';
import type { DeliveryForm } from '@/domain/onlineOrders/deliverySettings';
import { dialogs } from '@/platform/dialogs';
import { location } from '@/platform/location';
import { Space } from '@/theme';
import { formatCoord, parseLatLngFromRecord } from '@/utils/coordinates';
import { FormSection } from './FormSection';

interface Props {
  form: DeliveryForm;
  onChange: (part: Partial<DeliveryForm>) => void;
}

/** Where the restaurant is: typed, found by the device, or shown on a map. */
export function LocationFields({ form, onChange }: Props) {
  const [isLocating, setLocating] = useState(false);
  const [isPicking, setPicking] = useState(false);
  const place = (latitude: number, longitude: number) =>
    onChange({ latitude: formatCoord(latitude), longitude: formatCoord(longitude) });

  const locate = async () => {
    setLocating(true);
    try {
      if (await location.requestForeground()) {
        const { latitude, longitude } = await location.current('high');
        place(latitude, longitude);
        showToastDone({ title: 'Location updated from GPS' });
      } else {
        void dialogs.alert('Permission needed', 'Allow location access to auto-detect GPS.');
      }
    } catch (error) {
      void dialogs.alert('GPS failed', (error instanceof Error && error.message) || 'Try map picker');
    }
    setLocating(false);
  };

  return (
    <FormSection title="LOCATION">
      <TextField
        label="Restaurant address"
        placeholder="Street address"
        value={form.address}
        onChangeText={(address) => onChange({ address })}
      />
      <View style={styles.pair}>
        <View style={styles.half}>
          <TextField label="Area" value={form.area} onChangeText={(area) => onChange({ area })} />
        </View>
        <View style={styles.half}>
          <TextField label="City" value={form.city} onChangeText={(city) => onChange({ city })} />
        </View>
      </View>
      <TextField
        label="Pincode"
        keyboardType="number-pad"
        value={form.pincode}
        onChangeText={(pincode) => onChange({ pincode })}
      />
      <View style={styles.pair}>
        <View style={styles.half}>
          <TextField
            label="Latitude"
            keyboardType="decimal-pad"
            value={form.latitude}
            onChangeText={(latitude) => onChange({ latitude })}
          />
        </View>
        <View style={styles.half}>
          <TextField
            label="Longitude"
            keyboardType="decimal-pad"
            value={form.longitude}
            onChangeText={(longitude) => onChange({ longitude })}
          />
        </View>
      </View>
      <View style={styles.pair}>
        <Button
          variant="secondary"
          label={isLocating ? 'Detecting…' : 'Auto GPS'}
          disabled={isLocating}
          onPress={() => void locate()}
          style={styles.half}
        />
        <Button variant="secondary" label="Pin on map" onPress={() => setPicking(true)} style={styles.half} />
      </View>
      <LocationMapPickerModal
        open={isPicking}
        initial={parseLatLngFromRecord(form)}
        onClose={() => setPicking(false)}
        onConfirm={({ lat, lng }) => {
          place(lat, lng);
          setPicking(false);
        }}
      />
    </FormSection>
  );
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', gap: Space[3] },
  half: { flex: 1 },
});
