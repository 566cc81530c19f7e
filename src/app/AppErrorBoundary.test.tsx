/*
 * Checks what `AppErrorBoundary` does when a child throws while it is drawn. `Order` throws as
 * long as the shared flag `isBroken` is set, so a test can break the view and mend it again. One
 * test follows the error page, the crash report and the retry; the other checks that an extra part
 * vanishes without harm to its neighbour.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { sandbox } from '@/platform/sandbox';
import { renderInApp } from '@/testing/renderInApp';
import { AppErrorBoundary } from './AppErrorBoundary';

let isBroken = true;

function Order() {
  if (isBroken) throw new Error('no table');
  return <Text>Table 4</Text>;
}

test('a view that fails is reported and can be drawn again', async () => {
  // React prints every error that a boundary catches.
  jest.spyOn(console, 'error').mockImplementation(() => {});
  await renderInApp(
    <AppErrorBoundary surface="root">
      <Order />
    </AppErrorBoundary>,
  );
  expect(screen.getByText(/contact support@tavolex\.example\./)).toBeTruthy();
  expect(sandbox.calls.filter(({ name }) => name === 'crash.exception')).toEqual([
    {
      name: 'crash.exception',
      args: [new Error('no table'), { surface: 'root', componentStack: expect.stringContaining('Order') }],
    },
  ]);

  // Must come before the press: the retry draws `Order` again at once, and a second throw would
  // bring the error page back.
  isBroken = false;
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  expect(screen.getByText('Table 4')).toBeTruthy();
});

test('what the app can do without is simply missing', async () => {
  // The test above leaves the flag false.
  isBroken = true;
  jest.spyOn(console, 'error').mockImplementation(() => {});
  await renderInApp(
    <>
      <AppErrorBoundary surface="announcement" isExtra>
        <Order />
      </AppErrorBoundary>
      <Text>Till</Text>
    </>,
  );
  expect(screen.getByText('Till')).toBeTruthy();
  // The title of the error page has the role `header`, so its absence shows that no error page was
  // drawn.
  expect(screen.queryByRole('header')).toBeNull();
});
