/*
 * Plays taps against a fake clock and checks when they count. Each simulated touch goes through
 * isEarly, which judges it and also remembers it as the last touch; the note functions and
 * isSecondTap work from that memory. It belongs to the module and outlives a test, so long pauses
 * have to separate the cases.
 */
import type { GestureResponderEvent } from 'react-native';
import {
  isEarly,
  isSecondTap,
  noteArrival,
  noteChangeOfWindows,
  noteIgnored,
  noteUnasked,
  noteUncovered,
  useRest,
} from './secondTap';

type Place = readonly [x: number, y: number];
const HERE: Place = [100, 600];
const ELSEWHERE: Place = [300, 200];

const pass = (ms: number) => jest.advanceTimersByTime(ms);
/** Whether the tap counts. A busy app hears of it some time after the finger came down. */
function tap([pageX, pageY]: Place, heardAfterMs = 0, isLeaving = false): boolean {
  const nativeEvent = { pageX, pageY, timestamp: performance.now() - heardAfterMs };
  return !isEarly({ nativeEvent } as GestureResponderEvent, isLeaving);
}

beforeAll(() => jest.useFakeTimers());
// Longer than any rest, so nothing of the previous test is left.
beforeEach(() => pass(10_000));
afterAll(() => jest.useRealTimers());

/** Whether a tap counts that comes some time after another one and what that has caused. */
function countsAfter(ms: number, happens: () => void, place: Place): boolean {
  pass(10_000);
  tap(HERE);
  happens();
  pass(ms);
  return tap(place);
}

/**
 * Lets the app take a while to react to the tap. With 300 the place rests until the later of 550
 * and 300 + 350 = 650, so 350 remain after the change.
 */
const later = (ms: number, happens: () => void) => () => {
  pass(ms);
  happens();
};

/** For how many milliseconds after that taps on the place are ignored. */
function restAfter(happens: () => void, place: Place): number {
  let ms = 0;
  // Each length is tried with a new first tap, because an ignored tap starts a rest of its own and
  // would spoil the next try.
  while (ms < 2000 && !countsAfter(ms, happens, place)) ms += 1;
  return ms;
}

test.each<[string, here: number, elsewhere: number, happens: () => void]>([
  ['nothing new (plus, plus, plus)', 0, 0, () => {}],
  ['a line that comes or goes', 550, 0, noteUncovered],
  ['the same on a slow device', 350, 0, later(300, noteUncovered)],
  ['a sheet that slides in', 550, 120, noteArrival],
  ['the same on a slow device', 350, 120, later(999, noteArrival)],
  ['a sheet that the tap can’t have brought', 500, 500, later(1000, noteArrival)],
  ['a line that the tap can’t have removed', 0, 0, later(1000, noteUncovered)],
  ['a question that nobody asked for', 500, 500, noteUnasked],
  ['a window that closes before the next one opens', 550, 550, noteChangeOfWindows],
  ['a tap that was ignored', 1000, 1000, noteIgnored],
])('after %s taps rest for %p ms at the same place, %p ms elsewhere', (_name, here, elsewhere, happens) => {
  expect([restAfter(happens, HERE), restAfter(happens, ELSEWHERE)]).toEqual([here, elsewhere]);
});

test('a finger’s breadth beside the last tap is another place', () => {
  const near: Place[] = [
    [60, 600],
    [140, 600],
    [100, 560],
    [100, 640],
  ];
  const far: Place[] = [
    [59, 600],
    [141, 600],
    [100, 559],
    [100, 641],
  ];
  // 200 ms is well within the rest of 550, so distance alone decides: x = 60 is 40 points away and
  // rests, 59 is 41 away and counts.
  const counting = [...near, ...far].filter((place) => countsAfter(200, noteUncovered, place));
  expect(counting).toEqual(far);
});

test('whoever taps on after an ignored tap sees a veil, until a second has passed without one', () => {
  const isVeiled = () => useRest.getState().isVeiled;
  tap(HERE);
  noteArrival();
  // Evaluated in order: the arrival alone shows no veil, the ignored tap in the middle brings it.
  expect([isVeiled(), tap(HERE), isVeiled()]).toEqual([false, false, true]);
  pass(999);
  // This tap is ignored too and starts the second anew, so the veil outlasts the next 999 ms.
  expect([tap(ELSEWHERE), isVeiled()]).toEqual([false, true]);
  pass(999);
  expect(isVeiled()).toBe(true);
  pass(1);
  expect([isVeiled(), tap(ELSEWHERE)]).toEqual([false, true]);
  expect(tap(ELSEWHERE, 0, true)).toBe(false);
});

test('the place that rests is covered for as long: browsers press what lies there when the finger lifts', () => {
  tap(HERE);
  noteUncovered();
  pass(549);
  expect(useRest.getState().around).toMatchObject({ x: 100, y: 600 });
  pass(1);
  expect(useRest.getState().around).toBeUndefined();
});

test('a busy app judges a tap by when the finger came down', () => {
  tap(HERE);
  noteUncovered();
  pass(800);
  // Heard at 800, but the finger came down at 549, within the rest of 550.
  expect(tap(HERE, 251)).toBe(false);
  // The veil has gone, but was there when the finger came down.
  pass(1000);
  // Down at 1800 - 252 = 1548, which is 999 after the ignored finger at 549.
  expect(tap(ELSEWHERE, 252)).toBe(false);
  // The finger that was ignored came down more than a second ago, but the veil is there.
  pass(800);
  expect(tap(ELSEWHERE)).toBe(false);
  pass(1000);
  expect(tap(ELSEWHERE)).toBe(true);
});

/** Whether a button that disappears when it is pressed takes the second of two presses. */
function takesSecond(ms: number, press: () => void): boolean {
  pass(10_000);
  tap(HERE);
  isSecondTap();
  pass(ms);
  press();
  return !isSecondTap();
}

test.each<[string, ms: number, press: () => void, isTaken: boolean]>([
  ['a double tap', 349, () => tap(HERE), false],
  ['two taps', 350, () => tap(HERE), true],
  ['two quick taps on two buttons', 100, () => tap(ELSEWHERE), true],
  ['a double tap that a busy app hears late', 900, () => tap(HERE, 551), false],
  ['two taps that a busy app hears together', 10, () => tap(HERE), false],
  ['a key that is pressed twice', 349, () => {}, false],
  ['a key that is pressed again', 350, () => {}, true],
])('%s', (_name, ms, press, isTaken) => {
  expect(takesSecond(ms, press)).toBe(isTaken);
});

test('of many quick taps on one place some count', () => {
  const taken = [0, 200, 200, 200, 200].map((ms) => {
    pass(ms);
    tap(HERE);
    return !isSecondTap();
  });
  // A press that is refused isn't remembered: the one at 400 is measured from 0 and counts, the
  // one at 800 from 400. Measured from the press just before, all but the first would be refused.
  expect(taken).toEqual([true, false, true, false, true]);
});
