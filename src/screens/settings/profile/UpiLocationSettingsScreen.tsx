/*
 * Edits the restaurant's payment settings, address and coordinates. The screen waits for the
 * record and then mounts `Form`, which fills its fields from it. Saving goes through two checks,
 * then sends the changes together with the record they were based on. After a success that record
 * and the form's starting values are both brought up to date, so that a second save on the same
 * visit starts from the first.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { Labelled } from '@/components/Labelled';
import { Loaded } from '@/components/Loaded';
import { LocationFields } from '@/components/LocationFields';
import { Page } from '@/components/Page';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import { saveRestaurant } from '@/domain/restaurant/profile';
import { useRestaurantRecord } from '@/domain/restaurant/useRestaurantRecord';
import { dialogs } from '@/platform/dialogs';
import { asWrite } from '@/server/http/idempotency';
import type { AuthRestaurant } from '@/server/session/user';
import { Colors, Space, Type } from '@/theme';
import { coordsToPayload } from '@/utils/coordinates';
import { textOf } from '@/utils/serverValues';
import { openInMaps } from './openInMaps';
import { assumedOf, paymentChange, paymentFormOf, upiLooksValid } from './paymentForm';

/**
 * Heads both the loading state and the messages of the write.
 */
const TITLE = 'UPI & Location';

/** The restaurant's UPI id, to which guests pay for online orders, and its position. */
export const UpiLocationSettingsScreen = () => (
  <Loaded load={useRestaurantRecord()} loading={TITLE} failed="Could not load restaurant settings.">
    {(record) => <Form record={record} />}
  </Loaded>
);

/**
 * `found` takes its value from the first `record` alone, as `useState` ignores its argument on
 * later renders. The restaurant's name is read from the `record` prop itself, so it does follow a
 * newer copy.
 */
function Form({ record }: { record: AuthRestaurant }) {
  const { form, changed, field, toggle, change, restart } = useForm(
    () => paymentFormOf(record),
    assumedOf(record),
  );
  /** The record from which the form's fields were filled. */
  const [found, setFound] = useState(record);
  const { busy, write } = useWrite();
  // Gets the same `changed` that enables the save button, so both go by one idea of unsaved input.
  useLeaveQuestion(changed, busy);
  // The texts as typed, not the saved position. "Open in Google Maps" can therefore be used to
  // check a place before it is saved.
  const position = { latitude: form.latitude, longitude: form.longitude };

  const save = () => {
    // The UPI id is checked first and the coordinates next, so with both wrong the user sees one
    // alert, then the other at the next try. Nothing is sent until both pass.
    if (!upiLooksValid(form.upiId)) {
      void dialogs.alert('UPI ID', 'Enter a valid UPI ID like restaurant@okaxis or leave it blank.');
    } else if (!coordsToPayload(form.latitude, form.longitude)) {
      void dialogs.alert('Location', 'Enter valid latitude and longitude, or leave both blank.');
    } else {
      // Built once and kept, because `onDone` must merge exactly what was sent into `found`.
      const body = paymentChange(form, changed);
      void write({
        body,
        // `found` travels with the changes as `__seen`, and the key from `write` goes through
        // `asWrite`, so the request keeps the key that `write` gave it.
        send: (sent, key) => saveRestaurant(sent, asWrite(key, { __seen: found })),
        title: TITLE,
        failed: 'Could not save settings.',
        done: {
          title: 'Payment & location saved',
          subtitle: 'Customers can now see UPI payment and accurate store location.',
        },
        onDone() {
          // Without this the next save would name values from before this one as seen. If `found`
          // has the UPI id "a@x" and the body is `{ upiId: 'b@x' }`, `found` now has "b@x" and
          // keeps its other fields.
          setFound({ ...found, ...body });
          // Makes the saved values the new starting point. Nothing counts as changed against them,
          // so the save button is disabled again until the next edit.
          restart(form);
        },
      });
    }
  };

  // The save button needs at least one key in `changed`. The Maps button is drawn even without
  // coordinates and has its own `missing` text for that case.
  return (
    <Page
      footer={
        <Button
          fullWidth
          label="Save UPI & Location"
          disabled={Object.keys(changed).length === 0}
          loading={busy}
          onPress={save}
        />
      }
    >
      <View style={styles.intro}>
        <Text accessibilityRole="header" style={styles.title}>
          UPI & Store Location
        </Text>
        <Text style={styles.text}>
          Configure restaurant UPI and exact Google Maps location for QR orders and store-link customers.
        </Text>
      </View>
      <FormSection title="Payment UPI">
        <Labelled label="Restaurant">
          <Text style={styles.name}>{textOf(record.name) || 'Restaurant'}</Text>
        </Labelled>
        <TextField
          label="UPI ID"
          placeholder="restaurant@okaxis"
          hint="Customers will see this UPI ID and can pay with Google Pay, PhonePe, Paytm, BHIM or any UPI app."
          autoCapitalize="none"
          autoCorrect={false}
          {...field('upiId')}
        />
        <RowGroup>
          <SwitchRow label="Allow online/UPI payment" {...toggle('allowOnlinePayment')} />
          <SwitchRow label="Allow pay at counter" {...toggle('allowOfflinePayment')} />
        </RowGroup>
      </FormSection>
      <FormSection title="Exact Google Location">
        <TextField
          label="Customer-facing address"
          placeholder="Shop address shown to customers"
          multiline
          {...field('businessAddress')}
        />
        <LocationFields
          {...position}
          onChange={change}
          placeholders={{ latitude: '28.613900', longitude: '77.209000' }}
          locate="Use Current Location"
          locating="Getting GPS..."
          pick="Pick on Map"
          denied={['Location', 'Allow location access to set your restaurant exact location.']}
          failed={() => ['Location', 'Could not get current GPS location. Try map picker.']}
          found={{ title: 'Location captured', subtitle: 'Exact GPS coordinates are ready to save.' }}
        />
        <Button
          variant="ghost"
          label="Open in Google Maps"
          onPress={() =>
            void openInMaps(position, {
              missing: ['Google Maps', 'Set latitude and longitude first.'],
              failed: ['Google Maps', 'Could not open Google Maps.'],
            })
          }
        />
      </FormSection>
    </Page>
  );
}

const styles = StyleSheet.create({
  intro: { gap: Space[1] },
  title: { ...Type.h3, color: Colors.textPrimary },
  text: { ...Type.body, color: Colors.textSecondary },
  name: { ...Type.bodyMd, color: Colors.textPrimary },
});
