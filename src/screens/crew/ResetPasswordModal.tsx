/*
 * Asks for a new password for one crew member and sends it. An empty field stops at an alert;
 * otherwise the typed text goes through `useWrite`, which calls the crew API and reports the
 * outcome under the sheet's own title. The sheet closes on Cancel or once the write is done.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import type { SheetState } from '@/components/SheetFor';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import { crewApi } from '@/domain/crew/api';
import type { CrewMember } from '@/domain/crew/types';
import { dialogs } from '@/platform/dialogs';
import { Colors, Type } from '@/theme';

/**
 * What SheetFor hands over besides these two props is passed on to BottomSheet untouched.
 */
interface Props extends SheetState {
  member: CrewMember;
  onClose: () => void;
}

const TITLE = 'Reset Password';

export function ResetPasswordModal({ member, onClose, ...sheet }: Props) {
  const [password, setPassword] = useState('');
  const { busy, write } = useWrite();
  const reset = () => {
    // Only emptiness is checked here. The text is sent exactly as typed, without trimming.
    if (!password) {
      void dialogs.alert(TITLE, 'Enter a new password.');
      return;
    }
    void write({
      body: password,
      // The password travels as the body and the member's id comes from the props; `key` is what
      // `useWrite` supplies for this write.
      send: (typed, key) => crewApi.resetPassword(member._id, typed, key),
      title: TITLE,
      failed: 'Could not reset password',
      done: 'Password reset',
      onDone: onClose,
    });
  };
  return (
    <BottomSheet
      {...sheet}
      title={TITLE}
      onClose={onClose}
      footer={<DialogButtons label="Reset" busy={busy} onCancel={onClose} onSubmit={reset} />}
    >
      <Text style={styles.text}>{`Set a new password for ${member.name || 'this crew member'}.`}</Text>
      <TextField
        label="New Password"
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
        value={password}
        onChangeText={setPassword}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ text: { ...Type.body, color: Colors.textSecondary } });
