import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Space } from '@/theme';
import { SectionTitle } from './SectionTitle';

export const FormSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={styles.section}>
    <SectionTitle>{title}</SectionTitle>
    {children}
  </View>
);

const styles = StyleSheet.create({ section: { gap: Space[4] } });
