import { Children, Fragment, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Box, Colors, Layout, Space } from '@/theme';
import { SectionTitle } from './SectionTitle';

interface Props {
  title?: string;
  /** `Row`s and `SwitchRow`s. Children that are null are skipped, with their dividing line. */
  children: ReactNode;
}

/** Rows on one card, with dividing lines. */
export function RowGroup({ title, children }: Props) {
  const rows = rowsOf(children);
  if (rows.length === 0) return null;
  return (
    <View style={styles.group}>
      {title ? <SectionTitle>{title}</SectionTitle> : null}
      <View style={styles.card}>
        {rows.map(([key, row], place) => (
          <View
            key={key}
            style={[styles.row, place > 0 && { borderTopWidth: Layout.divider, borderColor: Colors.divider }]}
          >
            {row}
          </View>
        ))}
      </View>
    </View>
  );
}

/** Takes fragments apart, so that each row gets a key and a line of its own. */
function rowsOf(children: ReactNode, prefix = ''): [string, ReactNode][] {
  return Children.toArray(children).flatMap((child, place) => {
    const key = `${prefix}${isValidElement(child) ? child.key : place}`;
    const isFragment = isValidElement<{ children?: ReactNode }>(child) && child.type === Fragment;
    return isFragment ? rowsOf(child.props.children, key) : [[key, child]];
  });
}

const styles = StyleSheet.create({
  group: { gap: Space[2] },
  card: { ...Box.lg, overflow: 'hidden' },
  row: { paddingHorizontal: Layout.cardPadding },
});
