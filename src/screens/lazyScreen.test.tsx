/*
 * Checks that a lazily loaded screen survives a failed load: it shows a message, and Retry loads
 * it.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { renderInApp } from '@/testing/renderInApp';
import { lazyScreen } from './lazyScreen';

test('a screen whose file can’t be loaded says so, and is loaded at the next try', async () => {
  const load = jest.fn(async () => () => <Text>Reports</Text>);
  load.mockRejectedValueOnce(new Error('no network'));
  const Screen = lazyScreen(load);
  await renderInApp(<Screen />);
  expect(screen.getByText('Could not load this')).toBeTruthy();
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Retry' })));
  expect(screen.getByText('Reports')).toBeTruthy();

  // The loaded screen is kept, so drawing it again adds no call: one failed, one succeeded, which
  // makes two.
  await renderInApp(<Screen />);
  expect(load).toHaveBeenCalledTimes(2);
});
