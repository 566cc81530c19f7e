import { act, fireEvent, screen } from '@testing-library/react-native';
import { Modal, Text } from 'react-native';
import { noteChangedScreen } from '@/platform/changedScreen';
import { renderInApp } from '@/testing/renderInApp';
import { BottomSheet } from './BottomSheet';
import { Button } from './Button';
import { OptionRow } from './OptionRow';
import { OptionSheet } from './OptionSheet';

jest.mock('@/platform/useTakesPresses', () => jest.requireActual('../platform/useTakesPresses'));

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

beforeEach(() => jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

test('it asks to be closed, and keeps what it showed until it has left the screen', async () => {
  const onClose = jest.fn();
  const onClosed = jest.fn();
  const sheet = (dish: string | null) => (
    <BottomSheet open={dish !== null} title={dish ?? ''} onClose={onClose} onClosed={onClosed}>
      <Text>{dish && `${dish} in full`}</Text>
    </BottomSheet>
  );
  await renderInApp(sheet('Dosa'));
  pass(600);
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  fireEvent.press(screen.getByLabelText('Dismiss'));
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(onClose).toHaveBeenCalledTimes(3);

  screen.rerender(sheet(null));
  expect(screen.getByText('Dosa in full')).toBeTruthy();
  expect(onClosed).not.toHaveBeenCalled();
  pass(250);
  expect(screen.queryByText('Dosa in full')).toBeNull();
  expect(onClosed).toHaveBeenCalledTimes(1);
});

test('a double tap neither presses what has only just come nor runs a button twice', async () => {
  const collect = jest.fn();
  const sheet = (open: boolean) => (
    <BottomSheet
      open={open}
      title="Table 4"
      onClose={() => {}}
      footer={<Button label="Pay" onPress={collect} />}
    >
      <OptionRow label="Free table" onPress={collect} />
    </BottomSheet>
  );
  await renderInApp(sheet(true));
  const tapAll = () => {
    for (const name of ['Free table', 'Pay']) fireEvent.press(screen.getByText(name));
  };
  tapAll();
  pass(500);
  tapAll();
  expect(collect).not.toHaveBeenCalled();
  pass(100);
  tapAll();
  expect(collect).toHaveBeenCalledTimes(2);
  // A question above the sheet is answered.
  act(noteChangedScreen);
  tapAll();
  pass(350);
  expect(collect).toHaveBeenCalledTimes(2);
  screen.rerender(sheet(false));
  tapAll();
  // Opened again before it has gone, it comes in anew.
  screen.rerender(sheet(true));
  tapAll();
  expect(collect).toHaveBeenCalledTimes(2);
});

test('an option is carried out after the sheet was told to go', async () => {
  const order: string[] = [];
  await renderInApp(
    <OptionSheet
      open
      title="Order type"
      selected="counter"
      onClose={() => order.push('close')}
      onSelect={(key) => order.push(key)}
      options={[
        { key: 'counter', label: 'Counter' },
        { key: 'takeaway', label: 'Takeaway' },
      ]}
    />,
  );
  pass(600);
  expect(screen.getByRole('radio', { name: 'Counter', checked: true })).toBeTruthy();
  const takeaway = screen.getByRole('radio', { name: 'Takeaway', checked: false });
  act(() => {
    fireEvent.press(takeaway);
    fireEvent.press(takeaway);
  });
  expect(order).toEqual(['close', 'takeaway']);
});
