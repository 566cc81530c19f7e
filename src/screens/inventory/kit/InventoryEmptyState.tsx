import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyList } from '@/components/EmptyList';
import { EmptyState } from '@/components/EmptyState';
import { Icon, type IconName } from '@/components/Icon';
import { useWordsOnly } from '@/components/listRoom';
import { BorderRadius, Colors, IconSize } from '@/theme';

interface Props
  extends Pick<ComponentProps<typeof EmptyState>, 'title' | 'subtitle' | 'actionLabel' | 'onAction'> {
  /** Where there is no picture. */
  icon?: IconName;
  illustrationScene?: ComponentProps<typeof EmptyState>['scene'];
}

/** The button shows only together with a picture. */
export function InventoryEmptyState({ icon = 'file-tray-outline', illustrationScene, ...texts }: Props) {
  const isWordsOnly = useWordsOnly();
  if (illustrationScene) return <EmptyList scene={illustrationScene} {...texts} />;
  return (
    <View style={[styles.state, isWordsOnly && styles.low]}>
      {!isWordsOnly && (
        <View style={styles.tile}>
          <Icon name={icon} size={IconSize.lg} color={Colors.primary} />
        </View>
      )}
      <EmptyState compact title={texts.title} subtitle={texts.subtitle} />
    </View>
  );
}

const styles = StyleSheet.create({
  state: { flexGrow: 1, minHeight: 200, alignItems: 'center', justifyContent: 'center' },
  low: { minHeight: 0 },
  tile: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.primarySubtle,
  },
});
