/*
 * Holds the place of the receiving screen with grey blocks, at the same page width of 1080 as the
 * workspace.
 */
import { StyleSheet, View } from 'react-native';
import { Page } from '@/components/Page';
import { BorderRadius, Colors } from '@/theme';
import { ProcurementCardSkeleton } from '../kit/ProcurementCardSkeleton';

/**
 * Only the first block has a role and a label, so a screen reader gets one progress message, not
 * one for each block.
 */
export const ReceivingWorkspaceSkeleton = ({ label }: { label: string }) => (
  <Page width={1080}>
    <View role="progressbar" accessibilityLabel={label} style={[styles.block, styles.head]} />
    <View style={[styles.block, styles.modes]} />
    <ProcurementCardSkeleton />
    <ProcurementCardSkeleton />
    <ProcurementCardSkeleton />
  </Page>
);

const styles = StyleSheet.create({
  block: { borderRadius: BorderRadius.lg, backgroundColor: Colors.border },
  head: { height: 150 },
  modes: { height: 48 },
});
