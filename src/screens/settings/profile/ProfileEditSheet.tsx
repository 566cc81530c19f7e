/*
 * Edits the user's profile and, for an owner, the restaurant's data in one sheet with one save
 * button. Two form hooks hold the input; `save` checks both, gathers what changed and hands it to
 * `saveProfile` in a single write. If nothing changed the sheet closes without a request.
 */
import { StyleSheet, Text } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import type { SheetState } from '@/components/SheetFor';
import { useWrite } from '@/components/useWrite';
import { dialogs } from '@/platform/dialogs';
import { useAuthStore } from '@/server/session/authStore';
import { isRestaurantOwner } from '@/server/session/roles';
import { Colors, Type } from '@/theme';
import { filled } from '@/utils/filled';
import { PersonFields, usePersonForm } from './PersonFields';
import { RestaurantFields, useRestaurantForm } from './RestaurantFields';
import { faultOfRestaurant, restaurantChange } from './restaurantForm';
import { saveProfile } from './saveProfile';

interface Props extends SheetState {
  onClose: () => void;
}

/** Everybody changes his own name, address and picture here; an owner also the restaurant's data. */
export function ProfileEditSheet({ onClose, ...sheet }: Props) {
  const isOwner = useAuthStore(({ user }) => isRestaurantOwner(user));
  const person = usePersonForm();
  // Called for everybody, since hooks must run in the same order on each render. `isOwner` decides
  // below whether the fields are drawn.
  const restaurant = useRestaurantForm(isOwner);
  const { busy, write } = useWrite();

  const save = () => {
    // The restaurant is checked once the person has no fault, so one alert shows at a time.
    const fault = faultOfPerson(person.form) ?? faultOfRestaurant(restaurant.form);
    if (fault) {
      void dialogs.alert(...fault);
      return;
    }
    const change = {
      person: filled(person.changed),
      photo: person.photo.uri,
      restaurant: restaurantChange(restaurant.form, restaurant.changed),
      logo: restaurant.logo.uri,
    };
    // Pictures are looked at apart from the fields: a new logo alone gives no keys but must still
    // be saved.
    const hasChange =
      change.photo || change.logo || Object.keys({ ...change.person, ...change.restaurant }).length > 0;
    if (!hasChange) {
      onClose();
      return;
    }
    void write({
      body: change,
      // Along with the changes go the records from which the fields were filled, not the store's
      // present user.
      send: (body, key) => saveProfile(body, key, { person: person.found, restaurant: restaurant.found }),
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
        <Button
          label="Save changes"
          loading={busy || person.photo.isPreparing || restaurant.logo.isPreparing}
          onPress={save}
        />
      }
    >
      <Text style={styles.text}>
        {`Update your account details.${isOwner ? ' Restaurant info matches Owner Portal settings.' : ''}`}
      </Text>
      <PersonFields {...person} />
      {isOwner && <RestaurantFields {...restaurant} />}
    </BottomSheet>
  );
}

/** Returns the title and text of an alert. */
function faultOfPerson({ name, email }: { name: string; email: string }): [string, string] | null {
  // Blanks count as missing: "  " is refused. The form of the email isn't checked here.
  if (!name.trim()) return ['Profile', 'Please enter your name.'];
  return email.trim() ? null : ['Profile', 'Please enter your email.'];
}

const styles = StyleSheet.create({ text: { ...Type.body, color: Colors.textSecondary } });
