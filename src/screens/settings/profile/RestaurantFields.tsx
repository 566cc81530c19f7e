/*
 * Loads the restaurant's record, fills a form from it and draws the fields, including the logo and
 * the map position. The hook keeps the form, the loading state, the record used for filling and
 * the picked logo together, so that the surrounding sheet can save them. `RestaurantFields` uses
 * the loading state itself and passes the rest on to `Fields`.
 */
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { FormSection } from '@/components/FormSection';
import { Loaded } from '@/components/Loaded';
import { LocationFields } from '@/components/LocationFields';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useRestaurantRecord } from '@/domain/restaurant/useRestaurantRecord';
import { resolveRemoteMediaUri } from '@/server/http/mediaUrl';
import type { AuthRestaurant } from '@/server/session/user';
import { Colors, Frame, Space, Type } from '@/theme';
import { pickFirstMediaUrl } from '@/utils/mediaUrl';
import { openInMaps } from './openInMaps';
import { assumedOf, normalizeGstInput, restaurantFormOf } from './restaurantForm';
import { useNewPicture } from './useNewPicture';

/**
 * Taken from the hook's return value, so whatever the hook adds reaches the props of both
 * components without a second declaration.
 */
type Form = ReturnType<typeof useRestaurantForm>;

/** The form for the restaurant's data, which only its owner changes. */
export function useRestaurantForm(isOwner: boolean) {
  const load = useRestaurantRecord(isOwner);
  // An empty form until the record arrives. If loading fails it stays like this and `found` stays
  // undefined.
  const form = useForm(restaurantFormOf({}));
  const logo = useNewPicture();
  // Only the first time: a newer copy of the record would overwrite what was typed.
  const [found, setFound] = useState<AuthRestaurant>();
  // Setting state while rendering is allowed in React if a condition ends it: `!found` is that
  // condition, and without it the render would repeat endlessly. React renders the component again
  // before its children, so the fields don't appear empty first, as they would for a moment with
  // an effect.
  if (load.data && !found) {
    setFound(load.data);
    form.restart(restaurantFormOf(load.data), assumedOf(load.data));
  }
  return { ...form, load, found, logo };
}

/** If the record can't be loaded there are no fields: empty ones would look like the restaurant's data. */
export function RestaurantFields({ load, ...fields }: Form) {
  // No data is not enough to call it loading: after an error there is no data either. In that case
  // the title loses its "loading…" and the failure text of `Loaded` is what remains.
  const isLoading = load.data === undefined && !load.isError;
  return (
    <FormSection title={`Business information${isLoading ? ' · loading…' : ''}`}>
      <Loaded
        load={load}
        loading="Business information"
        failed="Business information could not be loaded. Try again."
      >
        {() => <Fields {...fields} />}
      </Loaded>
    </FormSection>
  );
}

function Fields({ form, field, change, found, logo }: Omit<Form, 'load'>) {
  // The record may hold the logo under three names, offered here in order of preference. `found`
  // can still be undefined, hence the optional access.
  const known = resolveRemoteMediaUri(pickFirstMediaUrl(found?.logo, found?.logoUrl, found?.imageUrl));
  // A logo just picked goes before the stored one, so the user sees what will be saved.
  const uri = logo.uri ?? known;
  // Both values are the texts as typed. The location fields and the Maps button share them, so the
  // map opens at the position on screen, even if it isn't saved yet.
  const position = { latitude: form.latitude, longitude: form.longitude };
  // The Maps button appears when both coordinates hold more than blanks: "28.6" with " " hides it.
  // The GST field doesn't spread `field` like its neighbours, because its text goes through
  // `normalizeGstInput` at each change; the form thus holds the normalized text, and that is what
  // the input shows.
  return (
    <>
      <View style={styles.logoRow}>
        <View style={styles.logo}>
          {uri ? <Image source={{ uri }} style={styles.picture} /> : <Text style={styles.text}>Logo</Text>}
        </View>
        <View style={styles.besideLogo}>
          <Button
            size="sm"
            variant="secondary"
            label="Upload logo"
            style={styles.upload}
            loading={logo.isPreparing}
            onPress={() => void logo.pick()}
          />
          <Text style={styles.text}>Shown on bills and customer-facing views when configured.</Text>
        </View>
      </View>
      <TextField label="Business name" placeholder="Restaurant / business name" {...field('name')} />
      <TextField label="Owner name" placeholder="Proprietor / owner name" {...field('ownerName')} />
      <TextField
        label="Business address"
        placeholder="Address printed on bills"
        multiline
        {...field('businessAddress')}
      />
      <FormSection title="Map location">
        <Text style={styles.text}>
          Used for nearby restaurant discovery. Enter coordinates manually, use GPS, or pick on Google Maps.
        </Text>
        <LocationFields
          {...position}
          onChange={change}
          placeholders={{ latitude: '28.613900', longitude: '77.209000' }}
          locate="Current location"
          pick="Pick on map"
          accuracy="balanced"
          denied={['Location', 'Allow location access to set your restaurant coordinates.']}
          failed={() => ['Location', 'Could not get your current location. Try again or pick on the map.']}
          found={{ title: 'Location updated', subtitle: 'Current GPS coordinates applied.' }}
        />
        {form.latitude.trim() && form.longitude.trim() ? (
          <Button
            variant="ghost"
            label="Open in Google Maps"
            onPress={() =>
              void openInMaps(position, {
                missing: ['Location', 'Enter valid latitude and longitude first.'],
                failed: ['Maps', 'Could not open Google Maps on this device.'],
              })
            }
          />
        ) : null}
      </FormSection>
      <TextField label="Address (legacy)" placeholder="Additional address" multiline {...field('address')} />
      <FieldRow>
        <TextField label="Phone" keyboardType="phone-pad" {...field('phone')} />
        <TextField
          label="Restaurant email"
          keyboardType="email-address"
          autoCapitalize="none"
          {...field('email')}
        />
      </FieldRow>
      <TextField label="UPI ID" autoCapitalize="none" autoCorrect={false} {...field('upiId')} />
      <TextField label="Google review link" autoCapitalize="none" {...field('googleReviewLink')} />
      <TextField
        label="Default prep time (minutes)"
        keyboardType="number-pad"
        {...field('defaultPrepTime')}
      />
      <TextField
        label="GST number (GSTIN)"
        placeholder="15-character GSTIN"
        autoCapitalize="characters"
        autoCorrect={false}
        value={form.gstNumber}
        onChangeText={(text) => change({ gstNumber: normalizeGstInput(text) })}
      />
      <TextField label="FSSAI number" placeholder="FSSAI licence number" {...field('fssaiNumber')} />
    </>
  );
}

/**
 * The frame and the image share this size. React Native can't take the size of a remote image from
 * its address, so without a width and height nothing would be seen.
 */
const LOGO = 64;

const styles = StyleSheet.create({
  logoRow: { flexDirection: 'row', alignItems: 'center', gap: Space[4] },
  logo: {
    ...Frame.md,
    width: LOGO,
    height: LOGO,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  picture: { width: LOGO, height: LOGO },
  besideLogo: { flex: 1, gap: Space[2] },
  upload: { alignSelf: 'flex-start' },
  text: { ...Type.caption, color: Colors.textSecondary },
});
