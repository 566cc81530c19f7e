/*
 * Exercises the sheet against a fake clock: how it leaves the screen, which taps right after a
 * change of screen are ignored, and in which order an option sheet reports a choice. The tests
 * move time by hand, touch a label at a chosen place, and compare the labels pressed or the
 * `isVeiled` flag. Times matter as much as places, so changing one `pass` shifts each later step
 * of that test.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Modal, Text } from 'react-native';
import { once, useRest } from '@/platform/secondTap';
import { TouchArea } from '@/platform/TouchArea';
import { renderInApp } from '@/testing/renderInApp';
import { touch } from '@/testing/touch';
import { BottomSheet } from './BottomSheet';
import { Button } from './Button';
import { OptionSheet } from './OptionSheet';

/**
 * Runs inside `act`, so that what the timers set off is drawn before the next line looks at the
 * screen.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

beforeAll(() => void jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

test('it asks to be closed, and keeps what it showed until it has left the screen', async () => {
  const onClose = jest.fn();
  const onClosed = jest.fn();
  // A null dish closes the sheet and empties its title and content in the same draw, as an owner
  // does that clears its record.
  const sheet = (dish: string | null) => (
    <BottomSheet open={dish !== null} title={dish ?? ''} onClose={onClose} onClosed={onClosed}>
      <Text>{dish && `${dish} in full`}</Text>
    </BottomSheet>
  );
  await renderInApp(sheet('Dosa'));
  pass(600);
  // Three ways out, one call each. `open` stays true meanwhile, so the sheet stays too.
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  fireEvent(screen.getByLabelText('Dismiss'), 'responderRelease');
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(onClose).toHaveBeenCalledTimes(3);

  screen.rerender(sheet(null));
  expect(screen.getByText('Dosa in full')).toBeTruthy();
  expect(onClosed).not.toHaveBeenCalled();
  // Longer than the 180 ms slide out, at whose end the sheet is unmounted and `onClosed` runs.
  pass(250);
  expect(screen.queryByText('Dosa in full')).toBeNull();
  expect(onClosed).toHaveBeenCalledTimes(1);
});

describe('taps without a look at the screen', () => {
  const REVIEW = [180, 700] as const;
  // All buttons push here. `tap` empties it first, so an empty string means that the tap was
  // ignored.
  const pressed: string[] = [];
  const onClose = jest.fn();
  const button = (label: string) => <Button label={label} onPress={() => pressed.push(label)} />;
  const till = (isOpen: boolean, isFinishing = false) => (
    <TouchArea>
      {button('Review')}
      <BottomSheet
        open={isOpen}
        isFinishing={isFinishing}
        title="Order"
        action={button('Help')}
        onClose={onClose}
        footer={button('Collect')}
      >
        {button('UPI')}
      </BottomSheet>
    </TouchArea>
  );
  /** Taps on the label and returns what was pressed. */
  const tap = (label: string, place: readonly [number, number]) => {
    pressed.length = 0;
    touch(screen.getByText(label), place);
    return pressed.join();
  };
  // Each test starts just after a tap at `REVIEW` has opened the sheet. The second before it is
  // the pause that ends any ignoring left by the test before.
  beforeEach(async () => {
    await renderInApp(till(false));
    pass(1000);
    tap('Review', REVIEW);
    screen.rerender(till(true));
  });

  test('only the place of the last one rests', () => {
    // Only 150 ms after the opening tap, but 120 points left and 100 up from it, so the tap
    // counts.
    pass(150);
    expect(tap('UPI', [60, 600])).toBe('UPI');
    pass(200);
    expect(tap('Collect', [300, 740])).toBe('Collect');
    expect(useRest.getState().isVeiled).toBe(false);
  });

  test('after one that was ignored all are, until there is a pause', () => {
    pass(60);
    expect(tap('UPI', [60, 600])).toBe('');
    // Every ignored tap starts the wait afresh: the last of these comes 60 + 3 × 800 = 2460 ms
    // after the opening and is still ignored. 800 ms is too short a pause, 1000 ms is enough.
    for (let times = 0; times < 3; times += 1) {
      pass(800);
      expect(useRest.getState().isVeiled).toBe(true);
      expect(tap('Collect', [300, 740])).toBe('');
    }
    pass(1000);
    expect(useRest.getState().isVeiled).toBe(false);
    expect(tap('UPI', [60, 600])).toBe('UPI');
  });

  test('those into a bill that is being placed were meant for the next guest', () => {
    screen.rerender(till(true, true));
    pass(1000);
    // Help stands in the header, outside the part that notes touches as ignored while finishing.
    expect(tap('Help', [300, 80])).toBe('Help');
    pass(300);
    // UPI is still pressed, but its touch is noted as ignored. That is why Review does nothing 800
    // ms later.
    expect(tap('UPI', [60, 600])).toBe('UPI');
    screen.rerender(till(false));
    pass(800);
    expect(tap('Review', REVIEW)).toBe('');
    pass(1000);
    expect(tap('Review', REVIEW)).toBe('Review');

    // Beside the sheet lies the menu: the tap frees it, and was meant for a dish.
    screen.rerender(till(true, true));
    pass(1000);
    fireEvent(screen.getByLabelText('Dismiss'), 'responderRelease');
    expect(onClose).toHaveBeenCalled();
    expect(useRest.getState().isVeiled).toBe(true);
  });

  test('a second one presses nothing that has come or gone under the finger', () => {
    pass(450);
    // 10 points right and 30 down from `REVIEW`: near enough to be the second tap of a pair.
    expect(tap('Collect', [190, 730])).toBe('');
    pass(1000);
    expect(tap('Collect', [190, 730])).toBe('Collect');
    screen.rerender(till(false));
    // Collect is still drawn while the sheet slides away, yet takes no second press. After 300 ms
    // Review lies bare in the same place and takes none either.
    expect(tap('Collect', [190, 730])).toBe('');
    pass(300);
    expect(tap('Review', [190, 730])).toBe('');
    pass(1000);
    expect(tap('Review', REVIEW)).toBe('Review');
  });

  test('a busy app that hears late of a second one ignores it all the same', () => {
    pass(800);
    // The touch is 500 ms old when it is heard, so it happened 800 - 500 = 300 ms after the
    // opening tap.
    touch(screen.getByText('Collect'), [190, 730], 500);
    expect(pressed).toEqual(['Review']);

    pass(1000);
    const remove = jest.fn();
    const tapRemove = (agoMs: number) => {
      touch(screen.getByText('UPI'), [60, 600], agoMs);
      // `once` wraps anew at each call, so the memory of the last run can't lie in the wrapper.
      once(remove)();
    };
    tapRemove(0);
    pass(450);
    // Heard after 450 ms but made 200 ms after the first, so it is dropped. The next, 650 ms after
    // the first, runs.
    tapRemove(250);
    expect(remove).toHaveBeenCalledTimes(1);
    pass(200);
    tapRemove(0);
    expect(remove).toHaveBeenCalledTimes(2);
  });

  test('a sheet that comes later than that rests everywhere', async () => {
    screen.rerender(till(false));
    pass(1500);
    screen.rerender(till(true));
    // Nothing is veiled and the last tap is long past and elsewhere, yet the tap is ignored: here
    // the wait counts from the sheet's coming.
    pass(450);
    expect(useRest.getState().isVeiled).toBe(false);
    expect(tap('UPI', [60, 600])).toBe('');
    pass(1000);
    expect(tap('UPI', [60, 600])).toBe('UPI');
  });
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
  // Both presses fall into one `act`, with no time between them. The choice must be reported once,
  // after the close.
  act(() => {
    fireEvent.press(takeaway);
    fireEvent.press(takeaway);
  });
  expect(order).toEqual(['close', 'takeaway']);
});
