/*
 * Checks when a sheet's content is kept and when it is mounted anew, by passing one subject after
 * another to the same `SheetFor`. `NameSheet` stands for a form: it copies the name into state on
 * mounting, so typed text survives as long as the component does. The text 'open' or 'going' shows
 * the `open` flag, and pressing 'gone' reports the end of the slide.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text, TextInput } from 'react-native';
import { SheetFor } from './SheetFor';

interface Dish {
  _id: string;
  name: string;
}

function NameSheet({ dish, open, onClosed }: { dish: Dish; open: boolean; onClosed: () => void }) {
  const [name, setName] = useState(dish.name);
  return (
    <>
      <Text>{`${open ? 'open' : 'going'}: ${dish.name}`}</Text>
      <TextInput accessibilityLabel="Name" value={name} onChangeText={setName} />
      <Text onPress={onClosed}>gone</Text>
    </>
  );
}
const sheetFor = (dish: Dish | null) => (
  <SheetFor subject={dish}>{(subject, sheet) => <NameSheet {...sheet} dish={subject} />}</SheetFor>
);
const typed = () => screen.getByLabelText('Name').props.value;

test('a sheet keeps its record while it goes, and begins afresh with the next one', () => {
  const dosa = { _id: '1', name: 'Dosa' };
  render(sheetFor(null));
  expect(screen.toJSON()).toBeNull();
  screen.rerender(sheetFor(dosa));
  fireEvent.changeText(screen.getByLabelText('Name'), 'Rava Dosa');
  // A newer copy from the server: what was typed stays.
  screen.rerender(sheetFor({ ...dosa, name: 'Dosa (2)' }));
  expect([typed(), screen.getByText('open: Dosa (2)')]).toEqual(['Rava Dosa', expect.anything()]);

  screen.rerender(sheetFor(null));
  // The subject is null by now, yet the last copy is still drawn, with `open` false.
  expect([typed(), screen.getByText('going: Dosa (2)')]).toEqual(['Rava Dosa', expect.anything()]);
  // Opened again while it still slides away.
  screen.rerender(sheetFor(dosa));
  // Same id, but the null in between makes it a new opening, so the form starts from the record
  // again.
  expect(typed()).toBe('Dosa');
  fireEvent.changeText(screen.getByLabelText('Name'), 'Rava Dosa');
  screen.rerender(sheetFor({ _id: '2', name: 'Idli' }));
  // Another id starts afresh even without closing first.
  expect(typed()).toBe('Idli');

  screen.rerender(sheetFor(null));
  fireEvent.press(screen.getByText('gone'));
  expect(screen.toJSON()).toBeNull();
});
