/*
 * Shows one category with its buttons to rename and delete it. Renaming is handed to the parent,
 * which owns the sheet, but deletion is done here, after the user has confirmed it. While the
 * row's write is busy, a spinner stands in place of both buttons, so neither action can be started
 * from it again.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useWrite } from '@/components/useWrite';
import { deleteCategory } from '@/domain/menu/categoryChanges';
import { translateCategoryForDisplay } from '@/domain/menu/displayNames';
import type { MenuCategory } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { Box, Colors, IconSize, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { CardButton } from './CardButton';

interface Props {
  category: MenuCategory;
  onRename: (category: MenuCategory) => void;
}

export function CategoryRow({ category, onRename }: Props) {
  const { t, language } = useTranslation();
  const { busy, write } = useWrite();
  // Empty for a category that still waits for the network. The row then shows the name without
  // buttons, as both changes need a saved category.
  const id = entityId(category);
  // The name as stored. The confirmation, the toast and the button labels use it as it is, while
  // the row shows its translation for display, so the two can differ.
  const name = textOf(category.name);

  const remove = async () => {
    const text = `Delete "${name}"? Menu items keep this category name until you edit them.`;
    const answers = { cancel: t.cancel, destructive: 'Delete' };
    // Nothing is sent unless the user agrees. The wait comes before `write`, so the row is not
    // busy while the question is open.
    if (!(await userConfirms('Delete category', text, answers))) return;
    void write({
      body: id,
      send: (_, key) => deleteCategory(id, key),
      title: t.category,
      failed: t.deleteFailed,
      done: { title: 'Category deleted', subtitle: name },
    });
  };
  return (
    <View style={styles.row}>
      <Icon name="folder-outline" size={IconSize.sm} color={Colors.primary} />
      <Text style={styles.name}>{translateCategoryForDisplay(name, language)}</Text>
      {busy ? (
        <ActivityIndicator color={Colors.primary} style={styles.busy} />
      ) : (
        id && (
          <>
            <CardButton
              icon="pencil-outline"
              label={`Rename category ${name}`}
              onPress={() => onRename(category)}
            />
            <CardButton
              icon="trash-outline"
              label={`Delete category ${name}`}
              isDestructive
              onPress={() => void remove()}
            />
          </>
        )
      )}
    </View>
  );
}

/**
 * `busy` is as wide as the minimum of one CardButton, and `name` takes the rest of the row through
 * `flex: 1`.
 */
const styles = StyleSheet.create({
  row: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1],
    minHeight: 56,
    paddingLeft: Space[4],
    paddingRight: Space[2],
    paddingVertical: Space[1],
  },
  name: { ...Type.bodyMd, flex: 1, paddingLeft: Space[2], color: Colors.textPrimary },
  busy: { minWidth: 44 },
});
