/*
 * Takes the current password and the new one twice, and sends them once `faultOfPasswords` finds
 * nothing to object to. A fault ends in an alert and no request; a success empties the form and
 * closes the sheet.
 */
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isRefusal } from '@/server/http/errors';
import { changePassword, faultOfPasswords } from './changePassword';

const EMPTY = { current: '', next: '', confirmation: '' };

/** What was typed stays until the password is changed, even if the sheet is closed and opened again. */
export function ChangePasswordSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const { form, field, change } = useForm(EMPTY);
  const { busy, write } = useWrite();

  const save = () => {
    const fault = faultOfPasswords(form.current, form.next, form.confirmation);
    if (fault) {
      void dialogs.alert('Password', fault);
      return;
    }
    void write({
      body: form,
      // The confirmation has done its work in the check above, so just the other two go to the
      // server.
      send: ({ current, next }) => changePassword(current, next),
      title: 'Password',
      failed: (error) => {
        // An error that isn't a refusal doesn't prove that the old password still holds: the
        // answer may be lost, or a later step of `changePassword` may have failed. The alert says
        // so, and null is returned in place of a failure text.
        if (isRefusal(error)) return 'Could not update password.';
        void dialogs.alert('Password', t.passwordUnsure);
        return null;
      },
      done: { title: 'Password updated', subtitle: 'Use your new password next sign-in.' },
      onDone: () => {
        // Without this the passwords would still be in the fields at the next opening.
        change(EMPTY);
        onClose();
      },
    });
  };
  const secret = { secureTextEntry: true, autoCapitalize: 'none', autoCorrect: false } as const;

  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      title="Change password"
      footer={<Button label="Update password" loading={busy} onPress={save} />}
    >
      <TextField {...secret} label="Current password" placeholder="••••••••" {...field('current')} />
      <TextField {...secret} label="New password" placeholder="Min 8 characters" {...field('next')} />
      <TextField
        {...secret}
        label="Confirm new password"
        placeholder="Repeat new password"
        {...field('confirmation')}
      />
    </BottomSheet>
  );
}
