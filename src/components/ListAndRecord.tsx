import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors, Layout } from '@/theme';

interface Props {
  list: ReactNode;
  /** The chosen record, or a hint to choose one. Leave it out on phones, where the record is a screen of its own. */
  record?: ReactNode;
}

/** A list, and on tablets the chosen record beside it. The list keeps its place when the tablet is turned. */
export function ListAndRecord({ list, record }: Props) {
  return (
    <View style={styles.screen}>
      <View style={record ? styles.list : styles.pane}>{list}</View>
      {record ? <View style={styles.pane}>{record}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, flexDirection: 'row' },
  list: { width: 380, maxWidth: '50%', borderRightWidth: Layout.divider, borderColor: Colors.border },
  pane: { flex: 1 },
});
