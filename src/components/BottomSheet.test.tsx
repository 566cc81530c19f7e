import { act, fireEvent, screen } from '@testing-library/react-native';
import { Modal, Text } from 'react-native';
import { renderInApp } from '@/testing/renderInApp';
import { BottomSheet } from './BottomSheet';
import { OptionSheet } from './OptionSheet';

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
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  fireEvent.press(screen.getByRole('button', { name: 'Dismiss' }));
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(onClose).toHaveBeenCalledTimes(3);

  screen.rerender(sheet(null));
  expect(screen.getByText('Dosa in full')).toBeTruthy();
  expect(onClosed).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(250));
  expect(screen.queryByText('Dosa in full')).toBeNull();
  expect(onClosed).toHaveBeenCalledTimes(1);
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
  expect(screen.getByRole('radio', { name: 'Counter', checked: true })).toBeTruthy();
  fireEvent.press(screen.getByRole('radio', { name: 'Takeaway', checked: false }));
  expect(order).toEqual(['close', 'takeaway']);
});
