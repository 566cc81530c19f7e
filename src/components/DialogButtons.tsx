import { StyleSheet } from 'react-native';
import { Space } from '@/theme';
import { Button } from './Button';
import { FieldRow } from './FieldRow';

interface Props {
  /** On the button that submits. */
  label: string;
  cancel?: string;
  busy?: boolean;
  disabled?: boolean;
  onCancel: () => void;
  onSubmit: () => void;
}

/** "Cancel" and a button that submits, for the footer of a sheet in which something is typed or chosen. */
export const DialogButtons = ({ label, cancel = 'Cancel', busy, disabled, onCancel, onSubmit }: Props) => (
  <FieldRow>
    <Button variant="ghost" label={cancel} onPress={onCancel} />
    <Button label={label} loading={busy} disabled={disabled} style={styles.submit} onPress={onSubmit} />
  </FieldRow>
);

const styles = StyleSheet.create({
  // Keeps "Create Credentials" on one line on a phone.
  submit: { paddingHorizontal: Space[2] },
});
