/*
 * Holds the form for a person's name, email and picture, and draws its fields. The hook is
 * separate from the component so that the sheet around them can read the form, the changes and the
 * picked photo when it saves, while the fields get the same object as props.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { Initials } from '@/components/Initials';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useAuthStore } from '@/server/session/authStore';
import { Space } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { useNewPicture } from './useNewPicture';

export function usePersonForm() {
  // The fields and `found` start from this same user. Without a user the name and email start as
  // empty strings.
  const user = useAuthStore((store) => store.user);
  /** The user's record as it was when the form opened. */
  const [found] = useState(user);
  const photo = useNewPicture();
  return { ...useForm({ name: user?.name ?? '', email: user?.email ?? '' }), found, photo };
}

export function PersonFields({ form, field, photo }: ReturnType<typeof usePersonForm>) {
  // Read from the store and not from `found`, so a picture that is refreshed while the form is
  // open shows up. A newly picked photo goes before it.
  const known = useAuthStore(({ user }) => user?.profilePicture);
  // The letter follows the name as it is typed, with "?" when there is none.
  return (
    <FormSection title="Personal">
      <View style={styles.picture}>
        <Initials
          size={64}
          letters={firstLetters(form.name, 1).toUpperCase() || '?'}
          picture={photo.uri ?? known}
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
      <TextField label="Full name" placeholder="Your name" autoCapitalize="words" {...field('name')} />
      <TextField
        label="Email"
        placeholder="Email"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        {...field('email')}
      />
    </FormSection>
  );
}

const styles = StyleSheet.create({
  picture: { flexDirection: 'row', alignItems: 'center', gap: Space[4] },
  buttons: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
});
