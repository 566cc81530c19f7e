import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { Initials } from '@/components/Initials';
import type { SheetState } from '@/components/SheetFor';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { useRestaurantRecord } from '@/domain/restaurant/useRestaurantRecord';
import { dialogs } from '@/platform/dialogs';
import { useAuthStore } from '@/server/session/authStore';
import { isRestaurantOwner } from '@/server/session/roles';
import type { AuthRestaurant } from '@/server/session/user';
import { Colors, Space, Type } from '@/theme';
import { coordsToPayload } from '@/utils/coordinates';
import { filled } from '@/utils/filled';
import { firstLetters } from '@/utils/firstLetters';
import { RestaurantFields } from './RestaurantFields';
import { assumedOf, isValidGstNumber, restaurantChange, restaurantFormOf } from './restaurantForm';
import { saveProfile } from './saveProfile';
import { useNewPicture } from './useNewPicture';

interface Props extends SheetState {
  onClose: () => void;
}

/** Everybody's own name, address and picture; for an owner the restaurant's record too. */
export function ProfileEditSheet({ onClose, ...sheet }: Props) {
  const user = useAuthStore((store) => store.user);
  const isOwner = isRestaurantOwner(user);
  const [found] = useState(user);
  const person = useForm({ name: user?.name ?? '', email: user?.email ?? '' });
  const photo = useNewPicture();
  const record = useRestaurantRecord(isOwner);
  const business = useForm(restaurantFormOf({}));
  const logo = useNewPicture();
  const { busy, write } = useWrite();

  // Once: a newer copy would take away what was typed.
  const [start, setStart] = useState<AuthRestaurant>();
  if (record.data && !start) {
    setStart(record.data);
    business.restart(restaurantFormOf(record.data), assumedOf(record.data));
  }

  const save = () => {
    const fault = faultOf(person.form, business.form);
    if (fault) {
      void dialogs.alert(...fault);
      return;
    }
    const change = {
      person: filled(person.changed),
      photo: photo.uri,
      restaurant: restaurantChange(business.form, business.changed),
      logo: logo.uri,
    };
    const hasChange =
      photo.uri || logo.uri || Object.keys({ ...change.person, ...change.restaurant }).length > 0;
    if (!hasChange) {
      onClose();
      return;
    }
    void write({
      body: change,
      send: (body, key) => saveProfile(body, key, { person: found, restaurant: start }),
      title: 'Profile',
      failed: 'Could not save.',
      done: { title: 'Saved', subtitle: 'Profile updated.' },
      onDone: onClose,
    });
  };

  return (
    <BottomSheet
      {...sheet}
      onClose={onClose}
      tabletWidth={600}
      title="Edit profile"
      footer={
        <Button label="Save changes" loading={busy || photo.isPreparing || logo.isPreparing} onPress={save} />
      }
    >
      <Text style={styles.text}>
        {`Update your account details.${isOwner ? ' Restaurant info matches Owner Portal settings.' : ''}`}
      </Text>
      <FormSection title="Personal">
        <View style={styles.picture}>
          <Initials
            size={64}
            letters={firstLetters(person.form.name, 1).toUpperCase() || '?'}
            picture={photo.uri ?? user?.profilePicture}
          />
          <View style={styles.buttons}>
            <Button
              size="sm"
              variant="secondary"
              label="Change photo"
              loading={photo.isPreparing}
              onPress={() => void photo.pick()}
            />
            {photo.uri && <Button size="sm" variant="ghost" label="Reset photo" onPress={photo.reset} />}
          </View>
        </View>
        <TextField
          label="Full name"
          placeholder="Your name"
          autoCapitalize="words"
          {...person.field('name')}
        />
        <TextField
          label="Email"
          placeholder="Email"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          {...person.field('email')}
        />
      </FormSection>
      {isOwner && <RestaurantFields load={record} form={business} record={start} logo={logo} />}
    </BottomSheet>
  );
}

function faultOf(
  person: { name: string; email: string },
  business: { gstNumber: string; latitude: string; longitude: string },
): [title: string, text: string] | null {
  if (!person.name.trim()) return ['Profile', 'Please enter your name.'];
  if (!person.email.trim()) return ['Profile', 'Please enter your email.'];
  if (!isValidGstNumber(business.gstNumber)) {
    return ['GST number', 'Enter a valid 15-character GSTIN (e.g. 27ABCDE1234F1Z5).'];
  }
  if (coordsToPayload(business.latitude, business.longitude)) return null;
  const rule = 'Enter valid latitude (-90 to 90) and longitude (-180 to 180), or leave both empty.';
  return ['Location', rule];
}

const styles = StyleSheet.create({
  text: { ...Type.body, color: Colors.textSecondary },
  picture: { flexDirection: 'row', alignItems: 'center', gap: Space[4] },
  buttons: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
});
