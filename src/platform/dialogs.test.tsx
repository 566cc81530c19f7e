/*
 * Plays a user in front of `DialogHost`: each test asks through `dialogs`, then presses buttons or
 * Back and looks at the answer. The queue of open dialogs belongs to the module and outlives the
 * host, so a test has to answer whatever it opened, or the next one would find it on screen.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { touch } from '@/testing/touch';
import { cancelQuestions, DialogHost, dialogs, setDialogWords } from './dialogs';
import { noteOpenedWindow } from './openedWindows';

/** Waits first, as somebody does who reads the question: earlier taps don't count. */
const press = (text: string) => {
  act(() => jest.advanceTimersByTime(500));
  fireEvent.press(screen.getByRole('button', { name: text }));
};
/**
 * Back reaches a modal as a request to close, not as a press on a button.
 */
const pressBack = () => fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
/**
 * Returns the promise without awaiting it, since it settles only when the dialog is answered.
 * `act` lets the host draw the dialog first.
 */
const open = <T,>(ask: () => Promise<T>) => {
  let answer!: Promise<T>;
  act(() => {
    answer = ask();
  });
  return answer;
};

beforeEach(() => {
  jest.useFakeTimers();
  render(<DialogHost />);
});
afterAll(() => jest.useRealTimers());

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

  // The host draws the oldest dialog alone; the other two wait in the queue.
  expect(screen.queryByText('Delete order?')).toBeNull();
  press('OK');
  await first;
  press('Delete');
  // "Delete" was given second, and positions count from 0.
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

test('a dialog comes to lie above a sheet that opens after it', async () => {
  const notice = open(() => dialogs.alert('Ticket not printed'));
  // Kept for comparison: a new key makes React mount another `Modal` instead of updating this one.
  const below = screen.UNSAFE_getByType(Modal).instance;
  act(noteOpenedWindow);
  expect(screen.UNSAFE_getByType(Modal).instance).not.toBe(below);
  // The queue holds the answer function, so the promise survives the change of window.
  press('OK');
  await notice;
});

test('Back closes a notice but no question', async () => {
  const question = open(() => dialogs.prompt({ title: 'Reason' }));
  pressBack();
  expect(screen.getByText('Reason')).toBeTruthy();
  press('Cancel');
  expect(await question).toBeNull();

  // A single button with a text of its own makes this no notice, so Back must leave it open.
  const retry = open(() => dialogs.alert('Printer', 'No answer', [{ text: 'Try again' }]));
  pressBack();
  press('Try again');
  await retry;

  const notice = open(() => dialogs.alert('Saved'));
  pressBack();
  await notice;
  expect(screen.queryByText('Saved')).toBeNull();
});

test('taps in quick succession answer one dialog once, and none that nobody has read', () => {
  const pressed: string[] = [];
  const ask = (title: string) =>
    open(() => dialogs.alert(title, '', [{ text: 'Pay now', onPress: () => pressed.push(title) }]));
  void ask('Pay');
  void ask('Pay again');
  // Still too soon after the dialog appeared, so the touch below must not count.
  act(() => jest.advanceTimersByTime(400));
  touch(screen.getByText('Pay now'));
  expect(pressed).toEqual([]);

  act(() => jest.advanceTimersByTime(500));
  const button = screen.getByRole('button', { name: 'Pay now' });
  // Both presses come before the window is drawn anew. The second finds its dialog gone from the
  // queue and must neither run `onPress` again nor answer the next one.
  act(() => {
    fireEvent.press(button);
    fireEvent.press(button);
  });
  expect(screen.getByText('Pay again')).toBeTruthy();
  // "Pay again" has only just appeared, so a touch at once must not reach its button.
  touch(screen.getByText('Pay now'));
  expect(pressed).toEqual(['Pay']);
  // Empties the queue for the next test.
  press('Pay now');
});

test('questions of an ended session are cancelled, notices stay', async () => {
  const pressed: string[] = [];
  const button = (text: string, style?: 'cancel') => ({ text, style, onPress: () => pressed.push(text) });
  const removal = open(() => dialogs.choose('Remove PIN?', '', [button('Remove'), button('Keep', 'cancel')]));
  const notice = open(() => dialogs.alert('Payment not recorded'));
  const choice = open(() => dialogs.choose('Print', '', [button('Bill'), button('Ticket')]));
  const prompt = open(() => dialogs.prompt({ title: 'Table name', value: 'T1' }));
  act(cancelQuestions);
  // `Keep` is the cancel button at position 1. The choice has none, so `findIndex` gives -1 and no
  // `onPress` runs. The prompt turns its cancel button into null.
  expect(await Promise.all([removal, choice, prompt])).toEqual([1, -1, null]);
  expect(pressed).toEqual(['Keep']);
  press('OK');
  await notice;
});

test('buttons that the caller left unnamed speak the language of the user', async () => {
  // Has to come before the prompt, which takes its default words at the moment of the call.
  setDialogWords({ ok: 'ठीक है', cancel: 'रद्द करें' });
  const prompt = open(() => dialogs.prompt({ title: 'कारण' }));
  expect(screen.getByText('ठीक है')).toBeTruthy();
  press('रद्द करें');
  expect(await prompt).toBeNull();
  const notice = open(() => dialogs.alert('सहेजा गया'));
  // The translated word marks a notice just as "OK" does, so Back closes it.
  pressBack();
  await notice;
  // The words belong to the module, and the next test looks for "OK" again.
  setDialogWords({ ok: 'OK', cancel: 'Cancel' });
});

test('while the host waits, the dialog on screen stays and no other appears', async () => {
  const early = open(() => dialogs.alert('Saved'));
  screen.rerender(<DialogHost waits />);
  const late = open(() => dialogs.alert('Printer', 'No answer'));
  press('OK');
  await early;
  // The waiting host still remembers the answered dialog, which is no longer the oldest, so it
  // draws nothing.
  expect(screen.queryByText('No answer')).toBeNull();
  // Nor does it when the whole page is drawn anew.
  screen.unmount();
  // A fresh host remembers no dialog at all and may not take one up while it waits, though the
  // queue still holds one.
  render(<DialogHost waits />);
  expect(screen.queryByText('No answer')).toBeNull();

  screen.rerender(<DialogHost />);
  press('OK');
  await late;
});
