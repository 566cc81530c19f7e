import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useAsOf } from '@/components/OutOfDate';
import { RetryState } from '@/components/RetryState';
import { TABLES } from '@/domain/tables/cachedTables';
import { scheduleDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import type { useShownTables } from '@/domain/tables/useTables';
import { useTranslation } from '@/i18n';
import { useLastKnownMs } from '@/server/cache/lastKnown';
import { sanitizeUserFacingError } from '@/server/http';
import { Colors, Frame, IconSize, Space, Type } from '@/theme';
import { TablePickerLoadingGrid } from './TablePickerLoadingGrid';

interface Props {
  tables: ReturnType<typeof useShownTables>;
  columns: number;
  /** The tables themselves. */
  children: ReactNode;
}

/** The tables, or a message why they can't be shown. */
export function TablesStatus({ tables, columns, children }: Props) {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const { failure, dataUpdatedAt, data, refetch } = tables;
  const hasFailed = failure !== null;
  const asOf = useAsOf(useLastKnownMs(TABLES));
  const content = () => {
    // An empty list counts only if it comes from the server: the device may just not have stored any tables.
    if (dataUpdatedAt > 0 || data.length > 0) return children;
    if (!hasFailed) return <TablePickerLoadingGrid columns={columns} />;
    return (
      <RetryState
        title={t.onlineTablesUnknown}
        subtitle={sanitizeUserFacingError(failure, '')}
        onRetry={() => void refetch()}
      />
    );
  };
  return (
    <View style={[styles.page, { height }]}>
      {(asOf || hasFailed) && data.length > 0 && (
        <Pressable
          accessibilityRole="button"
          onPress={() => {
            void refetch();
            scheduleDineInBackgroundSync(100);
          }}
          style={({ pressed }) => [styles.warning, pressed && styles.pressed]}
        >
          <Icon name="cloud-offline-outline" size={IconSize.sm} color={Colors.badge.warning.text} />
          <Text style={styles.warningText}>{asOf || t.tableOfflineCached}</Text>
        </Pressable>
      )}
      {content()}
    </View>
  );
}

const styles = StyleSheet.create({
  // Takes the sheet's full height, so that the sheet doesn't jump when its content changes.
  page: { flexShrink: 1 },
  warning: {
    ...Frame.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    minHeight: 44,
    marginHorizontal: Space[4],
    marginBottom: Space[1],
    paddingHorizontal: Space[3],
    borderColor: Colors.warning,
    backgroundColor: Colors.warningBg,
  },
  warningText: { ...Type.label, flex: 1, color: Colors.badge.warning.text },
  pressed: { opacity: 0.7 },
});
