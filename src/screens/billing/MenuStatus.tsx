import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { EmptyState } from '@/components/EmptyState';
import { TavolPremiumLoader } from '@/components/TavolPremiumLoader';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { useTranslation } from '@/i18n';
import { navigateAppStack } from '@/screens/navigationRef';
import { useAuthStore } from '@/server/session/authStore';
import { isAdminUser } from '@/server/session/roles';
import { Colors, Type } from '@/theme';

/** Says above the dishes that they come from the device, not from the server. */
export function MenuStatus({ isOfflineCached }: { isOfflineCached: boolean }) {
  const { t } = useTranslation();
  return isOfflineCached ? <Text style={styles.line}>{t.menuOfflineCached}</Text> : null;
}

interface FootProps {
  count: number;
  isLoading: boolean;
  error: unknown;
  refetch: () => unknown;
  isFetchingNextPage: boolean;
  /** The last pages of the menu could not be loaded. */
  isCutShort: boolean;
  fetchNextPage: () => unknown;
  /** The restaurant has no dishes at all, so a search isn't to blame. */
  isMenuEmpty: boolean;
  /** Leave it out when nothing is searched for. */
  onClearFilters?: () => void;
}

/** Stands below the last dish; if there are no dishes, in their place. */
export function MenuFoot({
  count,
  isLoading,
  isFetchingNextPage,
  isCutShort,
  fetchNextPage,
  isMenuEmpty,
  error,
  refetch,
  onClearFilters,
}: FootProps) {
  const { t } = useTranslation();
  const emptyStyle = [styles.empty, useIsLowWindow() && styles.lowEmpty];
  if (isLoading) {
    return (
      <TavolPremiumLoader title="Loading menu" subtitle="Syncing items for this shift — almost ready." />
    );
  }
  if (isFetchingNextPage) {
    return (
      <TavolPremiumLoader
        compact
        embedded
        title="Loading more"
        subtitle="Fetching the next page of your menu…"
      />
    );
  }
  if (isCutShort) {
    return (
      <View style={emptyStyle}>
        <Text style={styles.emptyText}>{t.menuCutShort}</Text>
        <Button variant="secondary" label={t.retry} onPress={fetchNextPage} />
      </View>
    );
  }
  if (isMenuEmpty) return <EmptyMenu onRetry={refetch} />;
  if (count > 0) {
    const items = count === 1 ? 'item' : 'items';
    return <Text style={styles.end}>{`You've reached the end · ${count} ${items}`}</Text>;
  }
  return (
    <View style={emptyStyle}>
      <Text style={styles.emptyText}>
        {error
          ? 'Could not load menu. Check your connection — cached items appear automatically after your first online session.'
          : 'No menu items. Adjust search, category, or business day.'}
      </Text>
      {error ? <Button variant="secondary" label={t.retry} onPress={refetch} /> : null}
      {!error && onClearFilters && (
        <Button variant="secondary" label={t.clearFilters} onPress={onClearFilters} />
      )}
    </View>
  );
}

/** For a new restaurant. Administrators get a button that leads to the menu's set-up; others can only load again. */
function EmptyMenu({ onRetry }: { onRetry: () => unknown }) {
  const { t } = useTranslation();
  const isAdmin = useAuthStore(({ user }) => isAdminUser(user));
  return (
    <EmptyState
      title={t.emptyNoItems}
      subtitle={t.emptyNoItemsSub}
      actionLabel={t.addFirstItem}
      onAction={isAdmin ? () => navigateAppStack('MenuManage') : undefined}
      secondaryActionLabel={t.retry}
      onSecondaryAction={() => void onRetry()}
    />
  );
}

const styles = StyleSheet.create({
  line: { ...Type.label, paddingHorizontal: 12, paddingTop: 8, color: Colors.textSecondary },
  end: { ...Type.label, paddingTop: 16, paddingBottom: 32, textAlign: 'center', color: Colors.textSecondary },
  empty: { alignItems: 'center', gap: 16, paddingVertical: 64, paddingHorizontal: 24 },
  lowEmpty: { gap: 8, paddingVertical: 12 },
  emptyText: { ...Type.bodyMd, maxWidth: 420, textAlign: 'center', color: Colors.textSecondary },
});
