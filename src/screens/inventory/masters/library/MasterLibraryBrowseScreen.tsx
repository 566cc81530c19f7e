/*
 * Searches the platform's library and adds single ingredients to the restaurant. What the user
 * types goes through `useServerSearch`, which yields the text for the query and turns the query's
 * result into the one that the list shows. An item counts as added if the server says so or if its
 * import still waits for the network. Users who aren't the owner can search too, but their add
 * buttons are disabled.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Badge } from '@/components/Badge';
import { Button } from '@/components/Button';
import { ListCard } from '@/components/ListCard';
import { RecordList } from '@/components/RecordList';
import { useTabletLayout } from '@/components/useTabletLayout';
import { useWrite } from '@/components/useWrite';
import { importFromLibrary } from '@/domain/inventory/masters/changes';
import { useLibrarySearch } from '@/domain/inventory/masters/queries';
import type { MasterLibraryItem } from '@/domain/inventory/masters/readLibrary';
import { useTranslation } from '@/i18n';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { useAuthStore } from '@/server/session/authStore';
import { isRestaurantOwner } from '@/server/session/roles';
import { Colors, Layout, Space, Type } from '@/theme';
import { InventoryEmptyState } from '../../kit/InventoryEmptyState';
import { InventoryScreenShell } from '../../kit/InventoryScreenShell';
import { InventorySearchBar } from '../../kit/InventorySearchBar';
import { useServerSearch } from '../useServerSearch';
import { libraryLine } from './libraryLine';

/** Finds ingredients in the platform's library, and adds them one by one. */
export function MasterLibraryBrowseScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // The foot keeps at least `Space[3]` below its button, and more where the device's own inset is
  // larger.
  const { bottom } = useSafeAreaInsets();
  const { isTablet } = useTabletLayout();
  const isOwner = useAuthStore(({ user }) => isRestaurantOwner(user));
  // Follows each keystroke in the field. The query and the list's `contentKey` go by `text`
  // instead.
  const [typed, setTyped] = useState('');
  const { text, isTooShort, resultOf } = useServerSearch(typed);
  // The rows and the loading state both come from this result and not from the bare query, so that
  // they fit what `useServerSearch` knows about the typed text.
  const found = resultOf(useLibrarySearch(text));
  // The server's answer doesn't yet know of imports that wait for the network. Without them such
  // an item would offer its button again and could be queued twice.
  const waiting = useWaitingNew('/inventory-masters/library/import-selected');
  // One request can hold several keys: two of them with [a, b] and [c] give the set a, b, c.
  const waitingKeys = new Set(waiting.flatMap(({ libraryKeys }) => libraryKeys));
  return (
    <InventoryScreenShell>
      <RecordList<MasterLibraryItem>
        load={found}
        rows={found.data ?? []}
        loading={t.masterLibraryLoading}
        columns={isTablet ? 2 : 1}
        contentKey={text}
        head={
          <>
            <Text style={styles.intro}>{t.masterLibraryBrowseSub}</Text>
            {!isOwner && <Text style={styles.intro}>{t.masterLibraryOwnerAdds}</Text>}
            <InventorySearchBar
              value={typed}
              onChangeText={setTyped}
              placeholder={t.masterLibraryBrowseSearch}
            />
          </>
        }
        empty={
          <InventoryEmptyState
            illustrationScene="empty-inventory"
            title={isTooShort ? t.masterLibraryBrowseHint : t.masterLibraryBrowseEmpty}
          />
        }
        keyExtractor={({ libraryKey }) => libraryKey}
        renderItem={({ item }) => (
          <ItemCard
            item={item}
            isAdded={item.isAdded || waitingKeys.has(item.libraryKey)}
            isOwner={isOwner}
          />
        )}
      />
      <View style={[styles.foot, { paddingBottom: Math.max(bottom, Space[3]) }]}>
        <Button
          variant="secondary"
          label={t.masterLibraryLinkExisting}
          onPress={() => navigation.navigate('MasterLibraryLink')}
        />
      </View>
    </InventoryScreenShell>
  );
}

interface Props {
  item: MasterLibraryItem;
  /**
   * True also while the import waits. A badge then takes the place of the button, so the item
   * can't be added again.
   */
  isAdded: boolean;
  isOwner: boolean;
}

/**
 * One ingredient of the library. Each card has its own `useWrite`, so only the one that was tapped
 * shows its button loading, and others can be added meanwhile.
 */
function ItemCard({ item, isAdded, isOwner }: Props) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // The body is a list of keys, here with a single one.
  const add = () =>
    write({
      body: [item.libraryKey],
      send: importFromLibrary,
      title: t.menuAlertTitle,
      failed: t.masterLibraryLinkFailed,
      // No created ingredient isn't a failure: the message then says that it had been added
      // before.
      done: ({ createdIngredients }) =>
        createdIngredients > 0 ? t.masterLibraryBrowseImported : t.masterLibraryBrowseAlreadyAdded,
    });
  return (
    <ListCard
      title={item.name}
      meta={libraryLine(t, { category: item.categoryCode, unit: item.unitCode, gst: item.gstPct })}
      badge={
        isAdded ? (
          <Badge variant="success" label={t.masterLibraryBrowseAdded} />
        ) : (
          <Button
            size="sm"
            label={t.masterLibraryBrowseImport}
            aria-valuetext={item.name}
            loading={busy}
            disabled={!isOwner}
            onPress={() => void add()}
          />
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  intro: { ...Type.body, color: Colors.textSecondary },
  foot: { paddingHorizontal: Layout.screenPaddingH, paddingTop: Space[2] },
});
