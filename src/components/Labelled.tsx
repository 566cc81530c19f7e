import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors, Space, Type } from '@/theme';

interface Props {
  label: string;
  hint?: string;
  /** Replaces the hint. */
  error?: string | null;
  /** By which the content says that this is its name. */
  labelId?: string;
  children: ReactNode;
}

/** A part of a form that isn't a `TextField` (chips, a stepper, a picture), named as the fields around it. */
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
