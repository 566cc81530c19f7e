import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { DialogHost, dialogs } from './dialogs';

const press = (text: string) => fireEvent.press(screen.getByRole('button', { name: text }));
const pressBack = () => fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
const open = <T,>(ask: () => Promise<T>) => {
  let answer!: Promise<T>;
  act(() => {
    answer = ask();
  });
  return answer;
};

beforeEach(() => render(<DialogHost />));

test('dialogs wait for each other and answer whoever asked', async () => {
  const pressed: string[] = [];
  const first = open(() => dialogs.alert('Saved', 'All is well'));
  const second = open(() =>
    dialogs.choose('Delete order?', '', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete', style: 'destructive', onPress: () => pressed.push('Delete') },
    ]),
  );
  const third = open(() => dialogs.prompt({ title: 'Table name', value: 'T1', confirm: 'Save' }));

  expect(screen.queryByText('Delete order?')).toBeNull();
  press('OK');
  await first;
  press('Delete');
  expect(await second).toBe(1);
  expect(pressed).toEqual(['Delete']);
  fireEvent.changeText(screen.getByDisplayValue('T1'), 'Terrace');
  press('Save');
  expect(await third).toBe('Terrace');
  expect(screen.queryByRole('button')).toBeNull();
});

test('a stack of buttons is answered with the position in which they were given', async () => {
  const answer = open(() =>
    dialogs.choose('Print', '', [{ text: 'Close', style: 'cancel' }, { text: 'Bill' }, { text: 'Ticket' }]),
  );
  press('Ticket');
  expect(await answer).toBe(2);
});

test('Back closes a notice but no question', async () => {
  const question = open(() => dialogs.prompt({ title: 'Reason' }));
  pressBack();
  expect(screen.getByText('Reason')).toBeTruthy();
  press('Cancel');
  expect(await question).toBeNull();

  const retry = open(() => dialogs.alert('Printer', 'No answer', [{ text: 'Try again' }]));
  pressBack();
  press('Try again');
  await retry;

  const notice = open(() => dialogs.alert('Saved'));
  pressBack();
  await notice;
  expect(screen.queryByText('Saved')).toBeNull();
});

test('a second tap on the way out answers nothing', () => {
  const pressed: string[] = [];
  void open(() => dialogs.alert('Pay', '', [{ text: 'Pay now', onPress: () => pressed.push('paid') }]));
  const button = screen.getByRole('button', { name: 'Pay now' });
  act(() => {
    fireEvent.press(button);
    fireEvent.press(button);
  });
  expect(pressed).toEqual(['paid']);
});

test('while the host waits, the dialog on screen stays and no other appears', async () => {
  const early = open(() => dialogs.alert('Saved'));
  screen.rerender(<DialogHost waits />);
  const late = open(() => dialogs.alert('Printer', 'No answer'));
  press('OK');
  await early;
  expect(screen.queryByText('No answer')).toBeNull();
  // Nor does it when the whole page is drawn anew.
  screen.unmount();
  render(<DialogHost waits />);
  expect(screen.queryByText('No answer')).toBeNull();

  screen.rerender(<DialogHost />);
  press('OK');
  await late;
});
