/*
 * Lays out Cancel and Save side by side at equal width. While `busy` is set only Save shows the
 * loading state; Cancel stays as it is, so the dialog can still be left.
 */
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { Space } from '@/theme';

interface Props {
  busy: boolean;
  onCancel: () => void;
  onSave: () => void;
}

export const DialogButtons = ({ busy, onCancel, onSave }: Props) => (
  <View style={styles.buttons}>
    <Button variant="secondary" label="Cancel" onPress={onCancel} style={styles.button} />
    <Button label="Save" loading={busy} onPress={onSave} style={styles.button} />
  </View>
);

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[3] },
  button: { flex: 1 },
});
