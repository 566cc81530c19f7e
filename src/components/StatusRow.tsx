import type { ComponentProps } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BorderRadius, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { Badge } from './Badge';

type State = ComponentProps<typeof Badge>;
type Tone = NonNullable<State['variant']>;

interface Props {
  label: string;
  hint?: string;
  /** At the row's end. */
  value?: string;
  badges?: readonly State[];
  /** Colour of the dot; by default that of the first badge. */
  tone?: Tone;
}

const DOTS: Record<Tone, string> = {
  success: Colors.success,
  warning: Colors.warning,
  danger: Colors.error,
  info: Colors.primary,
  primary: Colors.primary,
  neutral: Colors.textHint,
};

/** A row of a `RowGroup` that tells the state of something (a printer, a connection) by a coloured dot and badges. */
export function StatusRow({ label, hint, value, badges = [], tone }: Props) {
  return (
    <View style={styles.row}>
      <View style={[styles.dot, { backgroundColor: DOTS[tone ?? badges[0]?.variant ?? 'neutral'] }]} />
      <View style={styles.texts}>
        <Text style={styles.label}>{label}</Text>
        {hint ? <Text style={styles.hint}>{hint}</Text> : null}
      </View>
      {value ? <Text style={styles.value}>{value}</Text> : null}
      {badges.length > 0 && (
        <View style={styles.badges}>
          {badges.map((badge) => (
            <Badge key={badge.label} {...badge} />
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[2.5],
  },
  dot: { width: 10, height: 10, borderRadius: BorderRadius.full },
  texts: { flex: 1, minWidth: '40%', gap: Space[0.5] },
  label: { ...Type.bodyMd, color: Colors.textPrimary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  value: { ...Type.body, flexShrink: 1, textAlign: 'right', color: Colors.textMutedStrong },
  badges: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: Space[1],
  },
});
