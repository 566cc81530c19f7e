import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyList } from '@/components/EmptyList';
import { EmptyState } from '@/components/EmptyState';
import { Icon, type IconName } from '@/components/Icon';
import { BorderRadius, Colors, IconSize } from '@/theme';

interface Props
  extends Pick<ComponentProps<typeof EmptyState>, 'title' | 'subtitle' | 'actionLabel' | 'onAction'> {
  /** Where there is no picture. */
  icon?: IconName;
  illustrationScene?: ComponentProps<typeof EmptyState>['scene'];
}

/** The button shows only together with a picture. */
export function InventoryEmptyState({ icon = 'file-tray-outline', illustrationScene, ...texts }: Props) {
  if (illustrationScene) return <EmptyList scene={illustrationScene} {...texts} />;
  return (
    <View style={styles.state}>
      <View style={styles.tile}>
        <Icon name={icon} size={IconSize.lg} color={Colors.primary} />
      </View>
      <EmptyState compact title={texts.title} subtitle={texts.subtitle} />
    </View>
  );
}

const styles = StyleSheet.create({
  state: { flexGrow: 1, minHeight: 200, alignItems: 'center', justifyContent: 'center' },
  tile: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.primarySubtle,
  },
});
