/*
 * Lists a customer's staff notes above a field for writing a new one. The draft belongs to the
 * parent, which passes down both the text and its state setter, so unmounting this card does not
 * lose it. Pressing the button sends the trimmed draft through `useWrite` to `addCustomerNote`,
 * and a successful save then clears the field.
 */
import type { Dispatch, SetStateAction } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Card } from '@/components/Card';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import { addCustomerNote } from '@/domain/customers/changes';
import type { CrmNote } from '@/domain/customers/types';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { dateOf } from './dates';

/**
 * The cut is made from the front in the order the notes arrive, as nothing here sorts them: of 11
 * notes, the first 8 are shown.
 */
const MOST_SHOWN = 8;

interface Props {
  id: string;
  notes: CrmNote[];
  /** The text of the new note. */
  text: string;
  /**
   * This is a full state setter, not a plain callback, because `onDone` needs the updater form to
   * compare with the text as it is when the save ends.
   */
  onChangeText: Dispatch<SetStateAction<string>>;
}

export function StaffNotes({ id, notes, text, onChangeText }: Props) {
  const { busy, write } = useWrite();
  // The same trimmed text is sent, compared after the save and used to disable the button, so a
  // draft of spaces alone becomes '' and can't be added.
  const note = text.trim();
  const add = () =>
    write({
      body: note,
      send: (body, key) => addCustomerNote(id, body, key),
      title: 'Note',
      failed: 'Could not save note',
      done: 'Note saved',
      // If somebody has typed on since the save, that text is a new note and stays.
      onDone: () => onChangeText((now) => (now.trim() === note ? '' : now)),
    });
  return (
    <Card title="Staff notes">
      {notes.slice(0, MOST_SHOWN).map(({ _id, text: written, createdByName, createdAt }) => (
        <View key={_id} style={styles.note}>
          <Text style={styles.text}>{written}</Text>
          <Text style={styles.author}>
            {`${createdByName || 'Staff'}${createdAt ? ` · ${dateOf(createdAt)}` : ''}`}
          </Text>
        </View>
      ))}
      <TextField
        label="Staff note"
        placeholder="Add note (e.g. prefers corner table)"
        multiline
        value={text}
        onChangeText={onChangeText}
      />
      <Button label="Add note" disabled={!note} loading={busy} onPress={() => void add()} />
    </Card>
  );
}

const styles = StyleSheet.create({
  note: { gap: Space[0.5] },
  text: { ...Type.body, color: Colors.textPrimary },
  author: { ...Type.caption, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
