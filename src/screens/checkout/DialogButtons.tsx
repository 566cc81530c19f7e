/*
 * Puts "Cancel" and a confirming button side by side; closing the dialog is left to the callbacks.
 */
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/Button';
import { Space } from '@/theme';

interface Props {
  label: string;
  onCancel: () => void;
  onSubmit: () => void;
}

export function DialogButtons({ label, onCancel, onSubmit }: Props) {
  return (
    <View style={styles.buttons}>
      <Button variant="ghost" label="Cancel" onPress={onCancel} />
      <Button label={label} onPress={onSubmit} style={styles.submit} />
    </View>
  );
}

/**
 * The confirming button takes all the width that "Cancel" leaves.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  submit: { flex: 1 },
});
