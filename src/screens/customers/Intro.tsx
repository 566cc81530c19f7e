/*
 * Draws a bold title with one line of explanation below it. The title has the header role, so a
 * screen reader announces it as a heading and can jump to it.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Colors, FontWeight, Space, Type } from '@/theme';

/** Says what a page is for. */
export const Intro = ({ title, line }: { title: string; line: string }) => (
  <View style={styles.intro}>
    <Text accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
    <Text style={styles.line}>{line}</Text>
  </View>
);

const styles = StyleSheet.create({
  intro: { gap: Space[1] },
  title: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  line: { ...Type.body, color: Colors.textSecondary },
});
