import { StyleSheet, Text, View } from 'react-native';
import { BorderRadius, FontWeight, Layout, Space, Type } from '@/theme';

export interface PillLook {
  bg: string;
  fg: string;
  border?: string;
}

interface Props {
  label: string;
  /** Take it from the area's own table of states and colours. */
  look: PillLook;
  dot?: boolean;
}

/** A record's state in a small coloured pill. Unlike a `Badge`, it doesn't turn the label into capitals. */
export function Pill({ label, look, dot = false }: Props) {
  return (
    <View style={[styles.pill, { backgroundColor: look.bg, borderColor: look.border ?? look.bg }]}>
      {dot && <View style={[styles.dot, { backgroundColor: look.fg }]} />}
      <Text style={[styles.label, { color: look.fg }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    maxWidth: '100%',
    gap: Space[1.5],
    paddingVertical: Space[0.5],
    paddingHorizontal: Space[2],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.full,
  },
  dot: { width: 6, height: 6, borderRadius: BorderRadius.full },
  label: { ...Type.caption, flexShrink: 1, fontWeight: FontWeight.bold },
});
