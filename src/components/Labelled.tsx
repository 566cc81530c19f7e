import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors, Space, Type } from '@/theme';

interface Props {
  label: string;
  hint?: string;
  /** Replaces the hint. */
  error?: string | null;
  /** The label's id: the content names it as what labels it, for screen readers. */
  labelId?: string;
  children: ReactNode;
}

/** A label, hint and error as a `TextField` has them, for other parts of a form: chips, a stepper, a picture. */
export function Labelled({ label, hint, error, labelId, children }: Props) {
  const note = error || hint;
  return (
    <View style={styles.field}>
      <Text nativeID={labelId} style={styles.label}>
        {label}
      </Text>
      {children}
      {note ? (
        <Text accessibilityLiveRegion={error ? 'polite' : 'none'} style={error ? styles.error : styles.hint}>
          {note}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: Space[1.5] },
  label: { ...Type.label, color: Colors.textMutedStrong },
  hint: { ...Type.caption, color: Colors.textSecondary },
  error: { ...Type.caption, color: Colors.badge.error.text },
});
