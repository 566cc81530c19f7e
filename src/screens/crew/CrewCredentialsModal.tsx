/*
 * Shows the login details of a crew account in a bottom sheet and offers them as one message to
 * copy or share. Both buttons use the same message, built from the credentials that the rows show.
 * The remaining props, `onClose` among them, go straight to the sheet, so opening and closing are
 * the parent's business.
 */
import { StyleSheet, Text } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import type { SheetState } from '@/components/SheetFor';
import { credentialsMessage } from '@/domain/crew/credentials';
import type { CrewCredentials } from '@/domain/crew/types';
import { showToastDone } from '@/domain/notifications/toastStore';
import { clipboard } from '@/platform/clipboard';
import { share } from '@/platform/share';
import { Colors, Type } from '@/theme';

interface Props extends SheetState {
  /**
   * Carries the password as plain text, which a row below displays.
   */
  credentials: CrewCredentials;
  onClose: () => void;
}

/** Shows a new account's password. The owner can't read it anywhere else. */
export function CrewCredentialsModal({ credentials, ...sheet }: Props) {
  const message = credentialsMessage(credentials);
  // The toast waits until the clipboard has taken the text, so it doesn't claim a copy that
  // failed. The second handler also settles the rejection, because the button drops the promise
  // with `void`.
  const copy = () =>
    clipboard.setText(message).then(
      () => showToastDone({ title: 'Credentials copied' }),
      // No message: the text that could not be copied is still on the screen.
      () => undefined,
    );
  // The rows use `||`, not `??`, so an empty string shows a dash as well and no row looks as if
  // its value were still to come.
  const { name, loginId, password, kitchenName } = credentials;
  return (
    <BottomSheet
      {...sheet}
      title="Crew Credentials Ready"
      footer={
        <FieldRow>
          <Button variant="secondary" label="Copy" onPress={() => void copy()} />
          <Button label="Share" onPress={() => void share.text({ message }).catch(() => undefined)} />
        </FieldRow>
      }
    >
      <Text style={styles.text}>Share these credentials with the crew member for the separate Crew App.</Text>
      <RowGroup>
        <Row label="Name" value={name || '-'} />
        <Row label="Login" value={loginId || '-'} />
        <Row label="Password" value={password || '-'} />
        <Row label="Kitchen" value={kitchenName || '-'} />
      </RowGroup>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ text: { ...Type.body, color: Colors.textSecondary } });
