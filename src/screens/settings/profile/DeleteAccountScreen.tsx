/*
 * Lets a user delete the account after typing a confirmation word and, if the account has an
 * email, the password. The screen gathers the input and guards the button; `deleteAccount` sends
 * the request, ends the session and reports success. What it throws comes back to `write`, which
 * has the failure text.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { Page } from '@/components/Page';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { LEGAL_URLS } from '@/domain/support/contacts';
import { useTranslation } from '@/i18n';
import { links } from '@/platform/links';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { CONFIRMATION, deleteAccount } from './deleteAccount';

export function DeleteAccountScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Decides both whether the password field is shown and whether its text is sent. Without an
  // email the body is an empty string, and `deleteAccount` then leaves the password out of the
  // request.
  const hasEmail = useAuthStore((store) => Boolean(store.user?.email));
  const { form, field } = useForm({ password: '', confirmation: '' });
  const { busy, write } = useWrite();
  // There is no `done` here, because by the time this succeeds the user is logged out and has been
  // told.
  const remove = () =>
    write({
      // Not trimmed: blanks can be a part of the password.
      body: hasEmail ? form.password : '',
      send: deleteAccount,
      title: t.deleteAccountTitle,
      failed: t.deleteAccountFailed,
    });

  // The destructive button stays disabled until the trimmed confirmation equals `CONFIRMATION`: "
  // DELETE " passes, "delete" doesn't. `autoCapitalize` just steers the keyboard, so lower case
  // can still arrive. The password has no part in this check.
  return (
    <Page width={480}>
      <View style={styles.warning}>
        <Icon name="warning-outline" size={IconSize.xl} color={Colors.error} />
        <Text accessibilityRole="header" style={styles.title}>
          {t.deleteAccountTitle}
        </Text>
        <Text style={styles.text}>{t.deleteAccountWarning}</Text>
      </View>
      {hasEmail && (
        <TextField
          label={t.deleteAccountPasswordLabel}
          placeholder={t.deleteAccountPasswordPlaceholder}
          secureTextEntry
          autoCapitalize="none"
          {...field('password')}
        />
      )}
      <TextField
        label={t.deleteAccountConfirmLabel}
        placeholder={CONFIRMATION}
        autoCapitalize="characters"
        autoCorrect={false}
        {...field('confirmation')}
      />
      <Button
        variant="destructive"
        label={t.deleteAccountButton}
        disabled={form.confirmation.trim() !== CONFIRMATION}
        loading={busy}
        onPress={() => void remove()}
      />
      <Button variant="ghost" label={t.cancel} onPress={() => navigation.goBack()} />
      <Text
        accessibilityRole="link"
        style={styles.link}
        onPress={() => void links.open(LEGAL_URLS.accountDelete).catch(() => undefined)}
      >
        {t.deleteAccountWebLink}
      </Text>
    </Page>
  );
}

const styles = StyleSheet.create({
  warning: { alignItems: 'center', gap: Space[2] },
  title: { ...Type.h3, fontWeight: FontWeight.bold, textAlign: 'center', color: Colors.textPrimary },
  text: { ...Type.body, textAlign: 'center', color: Colors.textSecondary },
  link: { ...Type.bodyMd, padding: Space[3], textAlign: 'center', color: Colors.textLink },
});
