import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { BorderRadius, Colors, Space } from '@/theme';
import { Badge } from './Badge';
import { Row } from './Row';

type State = ComponentProps<typeof Badge>;

interface Props {
  label: string;
  hint?: string;
  /** At the row's end. */
  value?: string;
  /** The first one gives the dot its colour. */
  badges?: readonly State[];
}

const DOTS: Record<NonNullable<State['variant']>, string> = {
  success: Colors.success,
  warning: Colors.warning,
  danger: Colors.error,
  info: Colors.primary,
  primary: Colors.primary,
  neutral: Colors.textHint,
};

/** A row of a `RowGroup` that tells the state of something (a printer, a connection) by a coloured dot and badges. */
export const StatusRow = ({ badges = [], ...texts }: Props) => (
  <Row
    {...texts}
    leading={<View style={[styles.dot, { backgroundColor: DOTS[badges[0]?.variant ?? 'neutral'] }]} />}
  >
    {badges.length > 0 && (
      <View style={styles.badges}>
        {badges.map((badge) => (
          <Badge key={badge.label} {...badge} />
        ))}
      </View>
    )}
  </Row>
);

const styles = StyleSheet.create({
  dot: { width: 10, height: 10, borderRadius: BorderRadius.full },
  badges: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: Space[1],
  },
});
