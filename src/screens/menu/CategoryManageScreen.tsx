/*
 * Lists a restaurant's menu categories and lets the user add, rename and delete them. Saved
 * categories and new ones still waiting for the network are merged into one sorted list. The add
 * form sits at the head of that list and gets the waiting ones too, to catch a name entered twice.
 * A row hands its category up to be renamed, which opens the sheet, while deletion is left to the
 * row itself.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { EmptyList } from '@/components/EmptyList';
import { RecordList } from '@/components/RecordList';
import { SheetFor } from '@/components/SheetFor';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import { createCategory } from '@/domain/menu/categoryChanges';
import type { MenuCategory } from '@/domain/menu/types';
import { useCategories } from '@/domain/menu/useMenu';
import { showToastQueued } from '@/domain/notifications/toastStore';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { refetchLists } from '@/server/cache/refetchLists';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { Colors, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { CategoryRow } from './CategoryRow';
import { ForRestaurant } from './ForRestaurant';
import { RenameCategorySheet } from './RenameCategorySheet';

export const CategoryManageScreen = () => (
  <ForRestaurant>{(restaurantId) => <Categories restaurantId={restaurantId} />}</ForRestaurant>
);

/**
 * ForRestaurant renders this only when there is a restaurant, so `restaurantId` is never empty
 * here.
 */
function Categories({ restaurantId }: { restaurantId: string }) {
  const categories = useCategories(restaurantId);
  // The category whose rename sheet is open, or null when none is. Closing the sheet sets it back
  // to null.
  const [renamed, setRenamed] = useState<MenuCategory | null>(null);
  // New categories that wait for the network. They have no id yet, so they are listed but can't be changed.
  const waiting = useWaitingNew('/menu/categories').map(({ name }) => ({ name: textOf(name) }));
  // The server sends no event when another device changes a category, so load them at each visit.
  useEffect(() => refetchLists(['categories', restaurantId]), [restaurantId]);

  // The spread makes a new array, so the sort below, which works in place, doesn't reorder the
  // loaded data. Until that data is there, only the waiting categories are in it. Those have no
  // id, so their list key is "new " and the name.
  const rows: MenuCategory[] = [...(categories.data ?? []), ...waiting];
  rows.sort((one, other) => textOf(one.name).localeCompare(textOf(other.name)));
  return (
    <>
      <RecordList
        load={categories}
        rows={rows}
        loading="Categories"
        contentContainerStyle={styles.list}
        head={<AddCategory waiting={waiting} />}
        empty={<EmptyList title="No categories yet" subtitle="Create your first category above." />}
        keyExtractor={(category) => entityId(category) || `new ${category.name}`}
        renderItem={({ item }) => <CategoryRow category={item} onRename={setRenamed} />}
      />
      <SheetFor subject={renamed}>
        {(category, sheet) => (
          <RenameCategorySheet {...sheet} category={category} onClose={() => setRenamed(null)} />
        )}
      </SheetFor>
    </>
  );
}

function AddCategory({ waiting }: { waiting: readonly MenuCategory[] }) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  const [text, setText] = useState('');

  // Runs for both the button and the keyboard's done key.
  const add = () => {
    // The first tap has emptied the field. A second one would only complain that it is empty.
    if (isSecondTap()) return;
    // A name of spaces only becomes empty here, so it gets the alert and is not sent.
    const name = text.trim();
    if (!name) {
      void dialogs.alert(t.category, t.placeholderCategory);
      return;
    }
    // Empties the field only if it still holds the name that was added. If "Drinks" was sent and
    // the user has typed "Soups" meanwhile, "Soups" stays. Spaces around the name don't count, so
    // "Drinks " is cleared too.
    const clear = () => setText((now) => (now.trim() === name ? '' : now));
    // Only the waiting categories are compared, without regard to case: with "Drinks" waiting,
    // "drinks" shows the queued toast again and starts no second write. This also keeps two
    // waiting rows from getting the same list key.
    if (waiting.some((category) => category.name?.toLowerCase() === name.toLowerCase())) {
      showToastQueued();
      clear();
      return;
    }
    // `clear` is passed as `onDone` and not called here, so the typed name is still in the field
    // while the write runs.
    void write({
      body: name,
      send: (_, key) => createCategory(name, key),
      title: t.category,
      failed: t.saveFailed,
      done: { title: 'Category added', subtitle: name },
      onDone: clear,
    });
  };
  return (
    <>
      <Text style={styles.intro}>Add, rename, or remove categories used in Menu Management and Billing.</Text>
      <View style={styles.add}>
        <View style={styles.field}>
          <TextField
            label={t.category}
            value={text}
            onChangeText={setText}
            placeholder={t.placeholderCategory}
            autoCapitalize="words"
            returnKeyType="done"
            submitBehavior="submit"
            onSubmitEditing={add}
          />
        </View>
        <Button label="Add" loading={busy} onPress={add} style={styles.button} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  list: { width: '100%', maxWidth: 640, alignSelf: 'center' },
  intro: { ...Type.body, color: Colors.textSecondary },
  add: { flexDirection: 'row', alignItems: 'flex-end', gap: Space[2] },
  field: { flex: 1 },
  button: { minHeight: 52 },
});
