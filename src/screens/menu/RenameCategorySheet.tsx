/*
 * Asks for a new name for one category and saves it. The sheet's own state comes from SheetFor and
 * is passed through to BottomSheet, while the text and the write live here. Cancelling, saving an
 * unchanged name and finishing a write all end in `onClose`, with which the parent forgets the
 * category.
 */
import { useState } from 'react';
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import type { SheetState } from '@/components/SheetFor';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import { renameCategory } from '@/domain/menu/categoryChanges';
import type { MenuCategory } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { textOf } from '@/utils/serverValues';

interface Props extends SheetState {
  category: MenuCategory;
  onClose: () => void;
}

export function RenameCategorySheet({ category, onClose, ...sheet }: Props) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // The old name is only the starting value: a later change of `category` doesn't replace what the
  // user has typed.
  const [text, setText] = useState(textOf(category.name));

  const save = () => {
    const name = text.trim();
    // An empty name is ignored and the sheet stays open.
    if (!name) return;
    // Nothing was changed. Sending the old name could undo what another tablet has done since.
    if (name === textOf(category.name)) {
      onClose();
      return;
    }
    // The sheet is closed by `onDone`, not at once, so the typed name stays on show while the
    // write runs.
    void write({
      body: name,
      send: (_, key) => renameCategory(category, name, key),
      title: t.category,
      failed: t.saveFailed,
      done: { title: 'Category renamed', subtitle: name },
      onDone: onClose,
    });
  };
  return (
    <BottomSheet
      {...sheet}
      centred
      title="Rename category"
      onClose={onClose}
      footer={<DialogButtons label="Save" busy={busy} onCancel={onClose} onSubmit={save} />}
    >
      <TextField
        autoFocus
        label={t.category}
        value={text}
        onChangeText={setText}
        autoCapitalize="words"
        returnKeyType="done"
        submitBehavior="submit"
        onSubmitEditing={save}
      />
    </BottomSheet>
  );
}
