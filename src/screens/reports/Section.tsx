/*
 * Frames one block of a report: a heading line, an optional sentence under it, then whatever the
 * caller nests inside. It holds no state and only arranges what it is given.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { SectionTitle } from '@/components/SectionTitle';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  icon?: IconName;
  title: string;
  /** One sentence below the heading. */
  lede?: string;
  /** At the end of the heading's line. */
  action?: ReactNode;
  children: ReactNode;
}

/**
 * Heading and lede share an inner View without a gap, so the gap of `section` falls only below
 * them and between the children. The title takes the free width, which pushes `action` to the far
 * end.
 */
export const Section = ({ icon, title, lede, action, children }: Props) => (
  <View style={styles.section}>
    <View>
      <View style={styles.heading}>
        {icon && <Icon name={icon} size={IconSize.sm} color={Colors.primary} />}
        <View style={styles.title}>
          <SectionTitle>{title}</SectionTitle>
        </View>
        {action}
      </View>
      {lede ? <Text style={styles.lede}>{lede}</Text> : null}
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  section: { gap: Space[3] },
  heading: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { flex: 1 },
  lede: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
