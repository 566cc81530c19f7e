/*
 * Runs buttons in a `SteadyList` against a fake clock and checks which taps act and which are
 * swallowed. `list` builds one column from a map of record ids to meanings, `show` rerenders it so
 * that meanings or places change, and `tap` reports what the press ran. Each test starts from
 * records a and b, both meaning Accept.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderInApp } from '@/testing/renderInApp';
import { Button } from './Button';
import { SteadyList, useSteadyTaps } from './SteadyTaps';

const done = jest.fn();

function Step({ id, label }: { id: string; label: string }) {
  const steady = useSteadyTaps(label, id);
  return <Button label={`${label} ${id}`} onPress={steady(() => done(`${label} ${id}`))} />;
}

/**
 * Read at the moment of a tap, so a test can set it without rerendering the list.
 */
let jumpedMs = Number.NEGATIVE_INFINITY;
const list = (steps: Record<string, string>, isHeld = false) => (
  <SteadyList columns={[Object.keys(steps)]} isHeld={() => isHeld} jumpedMs={() => jumpedMs}>
    {Object.entries(steps).map(([id, label]) => (
      <Step key={id} id={id} label={label} />
    ))}
  </SteadyList>
);
const show = (...args: Parameters<typeof list>) => act(async () => screen.rerender(list(...args)));
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
/** Taps on the button and returns what it did. */
const tap = (name: string) => {
  done.mockClear();
  fireEvent.press(screen.getByRole('button', { name }));
  return done.mock.calls.flat();
};

beforeEach(async () => {
  jest.useFakeTimers();
  await renderInApp(list({ a: 'Accept', b: 'Accept' }));
});
afterEach(() => jest.useRealTimers());

test('a button that means something else rests, and each tap that comes too early prolongs that', async () => {
  expect(tap('Accept a')).toEqual(['Accept a']);
  await show({ a: 'Ready', b: 'Accept' });
  // Without the prolonging, the second tap, 800 ms after the change, would already get through.
  for (let times = 0; times < 3; times += 1) {
    pass(400);
    expect(tap('Ready a')).toEqual([]);
  }
  expect(tap('Accept b')).toEqual(['Accept b']);
  pass(500);
  expect(tap('Ready a')).toEqual(['Ready a']);
});

test('a button that was not there before takes its first tap', async () => {
  await show({ a: '', b: 'Accept' });
  // Going from Accept to '' starts a rest too. It has to run out first, so that the tap below
  // tests the step from '' to Collect alone.
  pass(500);
  await show({ a: 'Collect', b: 'Accept' });
  expect(tap('Collect a')).toEqual(['Collect a']);
});

test('so do those that were moved, unless the list is held where it is', async () => {
  await show({ a: 'Accept', new: 'Accept', b: 'Accept' });
  // The new record stands at place 1 and pushes b to place 2; a keeps place 0 and needs no rest.
  expect([tap('Accept a'), tap('Accept new'), tap('Accept b')]).toEqual([['Accept a'], [], []]);
  pass(500);
  await show({ newer: 'Accept', a: 'Accept', new: 'Accept', b: 'Accept' }, true);
  expect(tap('Accept b')).toEqual(['Accept b']);
  // When a record goes, those below it move up, even in a list that is scrolled down.
  await show({ newer: 'Accept', a: 'Accept', b: 'Accept' }, true);
  // Place 2 now holds b instead of new, so b rests; a is still at place 1.
  expect([tap('Accept a'), tap('Accept b')]).toEqual([['Accept a'], []]);
});

test('so do all of them when the list has scrolled by itself', () => {
  jumpedMs = performance.now();
  expect([tap('Accept a'), tap('Accept b')]).toEqual([[], []]);
  pass(500);
  expect(tap('Accept b')).toEqual(['Accept b']);
});
