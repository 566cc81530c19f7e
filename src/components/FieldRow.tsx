import { Children, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Space } from '@/theme';

/** The least width of a field, for text of the usual size. */
const NARROWEST = 132;

/** Fields or buttons side by side; those that find no room move to the next line. */
export function FieldRow({ children }: { children: ReactNode }) {
  const { fontScale } = useWindowDimensions();
  return (
    <View style={styles.row}>
      {Children.map(children, (field) =>
        field ? <View style={[styles.field, { flexBasis: NARROWEST * fontScale }]}>{field}</View> : null,
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[3] },
  field: { flexGrow: 1, flexShrink: 1 },
});
