/*
 * Takes a PIN twice, checks it, stores it and then switches the lock on. The two fields hand up
 * only digits, at most four, so the check has just length and equality left to test. Success ends
 * in `onClose`, as does Cancel, which stores nothing. After a failure the form stays open with a
 * message and the typed digits.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { Button } from '@/components/Button';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { Colors, FontSize, Frame, Layout, NoOutline, Space, Type } from '@/theme';
import { digitsOf } from '@/utils/phoneNumbers';

/** Stores a new PIN and switches the lock on. */
export function PinForm({ onClose }: { onClose: () => void }) {
  const setPin = useAppLockStore((lock) => lock.setPin);
  const setEnabled = useAppLockStore((lock) => lock.setEnabled);
  const [pin, setPinText] = useState('');
  const [repeated, setRepeated] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [isSaving, setSaving] = useState(false);

  const savePin = async () => {
    // Two saves at once could store the hash of one PIN with the salt of the other. Then no PIN would open the app.
    if (isSaving) return;
    // Removes the message of an earlier try, which would otherwise stand there during the save.
    setError(null);
    // Testing the length of the first PIN is enough, because the next line requires the second to
    // be equal. With "25" and "2580" the user reads about the length, not about the mismatch.
    if (pin.length !== 4) return setError('PIN must be 4 digits.');
    if (repeated !== pin) return setError('PINs do not match.');
    setSaving(true);
    try {
      // The order matters: if storing the PIN fails, the lock isn't switched on, and nobody faces
      // a lock without a known PIN.
      await setPin(pin);
      await setEnabled(true);
      onClose();
    } catch {
      setError("This device can't store the PIN. Free some space or restart it, then try again.");
      // Needed only here, to allow another try. After a success the button stays busy until
      // `onClose` takes the form away.
      setSaving(false);
    }
  };

  return (
    <View style={styles.form}>
      <Text accessibilityRole="header" style={[Type.bodyLg, styles.title]}>
        Set a 4-digit PIN
      </Text>
      <View style={styles.fields}>
        <PinField name="Enter PIN" value={pin} onChange={setPinText} />
        <PinField name="Confirm PIN" value={repeated} onChange={setRepeated} onDone={savePin} />
      </View>
      {error && (
        <Text accessibilityRole="alert" style={[Type.label, { color: Colors.badge.error.text }]}>
          {error}
        </Text>
      )}
      <Button label="Save PIN" fullWidth loading={isSaving} onPress={savePin} />
      <Button label="Cancel" variant="ghost" fullWidth style={styles.plain} onPress={onClose} />
    </View>
  );
}

interface FieldProps {
  name: string;
  value: string;
  onChange: (digits: string) => void;
  /**
   * Called when the user submits from the keyboard. Only the second field has it, so that
   * submitting there saves like the button.
   */
  onDone?: () => void;
}

/**
 * The parent holds the text, and what is filtered out never gets there: "25a" becomes "25" and
 * "25801" becomes "2580". Only the focus, which colours the border, is kept here.
 */
function PinField({ name, value, onChange, onDone }: FieldProps) {
  const [isFocused, setFocused] = useState(false);
  return (
    <TextInput
      accessibilityLabel={name}
      placeholder={name}
      placeholderTextColor={Colors.textHint}
      value={value}
      onChangeText={(text) => onChange(digitsOf(text).slice(0, 4))}
      onSubmitEditing={onDone}
      secureTextEntry
      keyboardType="number-pad"
      autoComplete="off"
      importantForAutofill="no"
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      style={[styles.field, { borderColor: isFocused ? Colors.primary : Colors.borderStrong }]}
    />
  );
}

/**
 * The fields stand side by side where two of 200 points and the gap fit, and otherwise below each
 * other. Both grow to fill their row.
 */
const styles = StyleSheet.create({
  form: { gap: Space[3], paddingVertical: Space[4] },
  title: { fontWeight: '700', color: Colors.textPrimary },
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[3] },
  field: {
    ...Frame.md,
    ...NoOutline,
    flexGrow: 1,
    flexBasis: 200,
    minWidth: 0,
    height: Layout.inputHeight,
    paddingHorizontal: Space[4],
    fontSize: FontSize.lg,
    color: Colors.textPrimary,
  },
  plain: { borderWidth: 0 },
});
