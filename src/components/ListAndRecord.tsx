import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors, Layout } from '@/theme';

interface Props {
  list: ReactNode;
  /** The chosen record, or what says that one can be chosen. Missing on phones, where it is a screen of its own. */
  record?: ReactNode;
  listWidth?: number;
}

/** A list, and on tablets the record beside it. The list stays the same one when the tablet is turned. */
export function ListAndRecord({ list, record, listWidth = 380 }: Props) {
  return (
    <View style={styles.screen}>
      <View style={record ? [styles.list, { width: listWidth }] : styles.pane}>{list}</View>
      {record ? <View style={styles.pane}>{record}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, flexDirection: 'row' },
  list: { maxWidth: '50%', borderRightWidth: Layout.divider, borderColor: Colors.border },
  pane: { flex: 1 },
});
