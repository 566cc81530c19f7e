/*
 * Mounts the record list and the page parts around it, then plays server, finger and keyboard
 * against them and checks what the user sees or which requests go out. Server answers are plain
 * `PagedLoad` objects: the tests with `Vendors` push them in through `answer`, some others pass
 * new props with `rerender`. No list is laid out here, so its lines keep their assumed height and
 * scroll positions can be reckoned in steps of 100 points. Time stands still until a test moves it
 * on, which allows a look between two drawing steps of a list.
 */
import { HeaderHeightContext } from '@react-navigation/elements';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import {
  DeviceEventEmitter,
  KeyboardAvoidingView,
  RefreshControl,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { useToastStore } from '@/domain/notifications/toastStore';
import { renderInApp } from '@/testing/renderInApp';
import type { PagedLoad } from './Load';
import { Loaded } from './Loaded';
import { Page } from './Page';
import { RecordList } from './RecordList';
import { SearchField } from './SearchField';

/**
 * It has no `hasNextPage`, so a list with this load asks for no further page. Each call makes a
 * new `refetch` mock: a test that counts its calls must hold on to the load it passed in.
 */
const answered = (data: string[]): PagedLoad<string[]> => ({
  data,
  isError: false,
  refetch: jest.fn(async () => ({})),
});
/**
 * `data` is undefined, not empty. `Vendors` hands over no rows in either case, so only the load
 * tells the list whether to show the loading text or the empty one.
 */
const waiting = (): PagedLoad<string[]> => ({ ...answered([]), data: undefined });
const failed = (): PagedLoad<string[]> => ({ ...waiting(), isError: true });

beforeEach(() => jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

/** Gives the list below the server's next answer. */
let answer: (load: PagedLoad<string[]>) => void;

/**
 * Each draw sets `answer` anew, so it belongs to the `Vendors` mounted last; it works only after
 * `renderInApp`. The typed text is also the `contentKey`, so typing counts as another search.
 */
function Vendors({ readsOn }: { readsOn?: boolean }) {
  const [load, setLoad] = useState(waiting);
  const [text, setText] = useState('');
  answer = (next) => act(() => setLoad(next));
  return (
    <RecordList
      load={load}
      rows={load.data ?? []}
      readsOn={readsOn}
      contentKey={text}
      loading="Loading vendors…"
      failed="No vendors today"
      head={<SearchField value={text} onChangeText={setText} placeholder="Search vendors" />}
      empty={<Text>Nobody found</Text>}
      keyExtractor={(name) => name}
      renderItem={({ item }) => <Text>{item}</Text>}
    />
  );
}

test('a search field keeps its text and its focus while the server answers, fails and answers again', async () => {
  await renderInApp(<Vendors />);
  const field = screen.getByPlaceholderText('Search vendors');
  fireEvent.changeText(field, 'ट्रेड');
  // The failure has no data, although an answer came before it, so the list must go back from rows
  // to a message. The last step repeats the second to show that a list recovers from both
  // messages.
  const steps: [PagedLoad<string[]>, string][] = [
    [waiting(), 'Loading vendors…'],
    [answered(['Fresh Farms']), 'Fresh Farms'],
    [failed(), 'No vendors today'],
    [answered([]), 'Nobody found'],
    [answered(['Fresh Farms']), 'Fresh Farms'],
  ];
  for (const [load, shown] of steps) {
    answer(load);
    expect(screen.getByText(shown)).toBeTruthy();
    // It must be the same field: a new one would have no focus, and the keyboard would close.
    expect(screen.getByDisplayValue('ट्रेड')).toBe(field);
  }
  expect(screen.queryByText('Nobody found')).toBeNull();
});

test('a pull shows its spinner until it ends, and says so when nothing new came', async () => {
  await renderInApp(<Vendors />);
  let finish = (_result: object) => {};
  // `refetch` stays pending until the test calls `finish`. Each pull makes a new promise and puts
  // its resolver into `finish`, so the second pull can end differently from the first.
  const load = { ...answered(['Fresh Farms']), refetch: () => new Promise((resolve) => (finish = resolve)) };
  const control = () => screen.UNSAFE_getByType(RefreshControl).props;
  const told = () => useToastStore.getState().queue.map(({ title }) => title);
  answer(load);
  act(() => control().onRefresh());
  expect(control().refreshing).toBe(true);
  await act(async () => finish({ isError: false }));
  expect([control().refreshing, told()]).toEqual([false, []]);
  act(() => control().onRefresh());
  // The failed refetch resolves with `isError` and doesn't reject, so a `catch` alone would miss
  // it.
  await act(async () => finish({ isError: true }));
  expect([control().refreshing, told()]).toEqual([false, [expect.stringMatching('Could not refresh')]]);
});

test('the next records are asked for at the end, once, and by hand after a failure', async () => {
  await renderInApp(<Vendors />);
  const fetchNextPage = jest.fn(async () => ({}));
  const page = (names: string[]) => ({ ...answered(names), hasNextPage: true, fetchNextPage });
  answer(page(['Fresh Farms']));
  // One record doesn't fill the window, so the end is in view from the start and the first page is
  // asked for without scrolling. While that request runs, another draw must not send a second one.
  answer({ ...page(['Fresh Farms']), isFetchingNextPage: true });
  expect(fetchNextPage).toHaveBeenCalledTimes(1);
  answer(page(['Fresh Farms', 'Green Valley']));
  expect(fetchNextPage).toHaveBeenCalledTimes(2);
  // After a failure the end is still in view. Asking again at each draw would repeat the failing
  // request without a pause, so only the button does it.
  answer({ ...page(['Fresh Farms']), isFetchNextPageError: true });
  expect(fetchNextPage).toHaveBeenCalledTimes(2);
  fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  expect(fetchNextPage).toHaveBeenCalledTimes(3);
  // 100 records at 100 points are 10,000 points high. The drawn lines end far above that, `below`
  // isn't 0, and no page is asked for.
  answer(page(Array.from({ length: 100 }, (_, n) => `Farm ${n}`)));
  expect(fetchNextPage).toHaveBeenCalledTimes(3);
});

test('a list whose head counts all records tries a failed page again by itself', async () => {
  await renderInApp(<Vendors readsOn />);
  const fetchNextPage = jest.fn(async () => ({}));
  const stuck = {
    ...answered(['Fresh Farms']),
    hasNextPage: true,
    isFetchNextPageError: true,
    fetchNextPage,
  };
  for (const count of [1, 2]) {
    answer(stuck);
    act(() => jest.advanceTimersByTime(60_000));
    expect(fetchNextPage).toHaveBeenCalledTimes(count);
    // The running request has to be drawn in between: setting the same `stuck` object twice in a
    // row would change no state, and the second failure would go unnoticed.
    answer({ ...stuck, isFetching: true, isFetchingNextPage: true });
  }
});

test('a search that finds nothing scrolls to the words that say so, once nobody types above them', async () => {
  await renderInApp(<Vendors />);
  // All lists share this stand-in.
  const scrollToEnd = jest.mocked(screen.UNSAFE_getByType(ScrollView).instance.scrollToEnd).mockClear();
  answer(answered([]));
  act(() => void DeviceEventEmitter.emit('keyboardDidShow', {}));
  fireEvent.changeText(screen.getByPlaceholderText('Search vendors'), 'trade');
  expect(scrollToEnd).not.toHaveBeenCalled();
  // The search changed while the keyboard was up, so the scrolling was only put off. It must
  // happen now, and once.
  act(() => void DeviceEventEmitter.emit('keyboardDidHide', {}));
  expect(scrollToEnd).toHaveBeenCalledTimes(1);
});

test('a search that finds nothing goes on while there are pages, and only then says so', async () => {
  await renderInApp(<Vendors />);
  const fetchNextPage = jest.fn(async () => ({}));
  for (const count of [1, 2, 3]) {
    // An empty page with more to come isn't yet a result. The list asks on and keeps the loading
    // text, or "Nobody found" would flash up between pages.
    answer({ ...answered([]), hasNextPage: true, fetchNextPage });
    expect(fetchNextPage).toHaveBeenCalledTimes(count);
    expect(screen.getByText('Loading vendors…')).toBeTruthy();
    expect(screen.queryByText('Nobody found')).toBeNull();
    answer({ ...answered([]), hasNextPage: true, isFetchingNextPage: true, fetchNextPage });
  }
  answer(answered([]));
  expect(screen.getByText('Nobody found')).toBeTruthy();
});

test('a long list shows the records at its place, and another search from its beginning', async () => {
  const farms = Array.from({ length: 1000 }, (_, n) => n);
  const view = (rows: number[], contentKey: string) => (
    <RecordList
      load={answered([])}
      rows={rows}
      columns={2}
      isWide={(n) => n % 50 === 0}
      contentKey={contentKey}
      loading="Loading…"
      empty={<Text>Nobody found</Text>}
      keyExtractor={String}
      renderItem={({ item }) => <Text>{`Farm ${item}`}</Text>}
    />
  );
  const shown = () => screen.queryAllByText(/^Farm/).map(({ props }) => Number(props.children.slice(5)));
  const scrollTo = (y: number) => {
    fireEvent.scroll(screen.UNSAFE_getByType(ScrollView), { nativeEvent: { contentOffset: { x: 0, y } } });
    // After a leap `reach` starts at 0 and grows to 250, 500 and 700, one step per pause, so five
    // pauses are enough. Each needs its own `act`, because the timer of the next step is set only
    // after the draw.
    for (let pause = 0; pause < 5; pause++) act(() => jest.advanceTimersByTime(16));
  };
  await renderInApp(view(farms, ''));
  expect(shown()[0]).toBe(0);
  // Until a line has been drawn it counts as 100 points high. The 50 records of a group take 26 lines, because the
  // first one has a line to itself.
  for (const [y, record] of [
    [100, 1],
    [2600 * 9, 450],
    [2600 * 9 - 100, 449],
    [2600 * 4 + 200, 203],
    [0, 0],
    [99_999, 999],
  ] as const) {
    // Record 450 begins group 9, at 9 × 2600 = 23,400. One line higher stands 449, alone because
    // 49 records don't pair up. At 10,600 two lines of group 4 are passed, 200 and 201 with 202,
    // so 203 comes next. All 520 lines end at 52,000, so 99,999 is drawn as the end of the list.
    scrollTo(y);
    const [first, ...others] = shown();
    expect(others).toEqual(others.map((_, place) => first! + place + 1));
    expect(others.length).toBeLessThan(70);
    expect([first, ...others]).toContain(record);
  }
  screen.rerender(view(farms.slice(300), 'search'));
  expect(shown()[0]).toBe(300);
  // No timer has run since the new search, so `reach` is 0 again and only the visible lines are
  // drawn.
  expect(shown().length).toBeLessThan(40);
});

const built = jest.fn();

/**
 * The initializer of `useState` runs when a card is mounted, not when it is drawn again, so
 * `built` lists the mounts.
 */
function Card({ name }: { name: string }) {
  useState(() => built(name));
  return <Text>{name}</Text>;
}

function BusyCard({ name }: { name: string }) {
  const [isBusy, setBusy] = useState(false);
  return <Text onPress={() => setBusy(true)}>{isBusy ? `${name} is busy` : name}</Text>;
}

test('cards side by side stay the same ones when a record comes on top', async () => {
  const view = (names: string[]) => (
    <RecordList
      load={answered(names)}
      rows={names}
      columns={3}
      loading="Loading…"
      empty={<Text>Nobody found</Text>}
      keyExtractor={(name) => name}
      renderItem={({ item }) => <Card name={item} />}
    />
  );
  const names = Array.from({ length: 24 }, (_, n) => `Farm ${n}`);
  await renderInApp(view(names));
  for (let pause = 0; pause < 3; pause++) act(() => jest.advanceTimersByTime(50));
  expect(built.mock.calls.flat()).toEqual(names);
  built.mockClear();
  // The new record moves the others on by one place: Farm 2 goes to the second line, and Farm 23
  // gets a ninth line to itself. Cards that belonged to their line would be mounted anew and lose
  // their state.
  screen.rerender(view(['Fresh Farms', ...names]));
  expect(built.mock.calls.flat()).toEqual(['Fresh Farms']);
  expect(screen.getByText('Farm 23')).toBeTruthy();
});

test('a card that somebody pressed keeps what it is busy with, also out of sight', async () => {
  await renderInApp(
    <RecordList
      load={answered([])}
      rows={Array.from({ length: 500 }, (_, n) => n)}
      loading="Loading…"
      empty={<Text>Nobody found</Text>}
      keyExtractor={String}
      renderItem={({ item }) => <BusyCard name={`Farm ${item}`} />}
    />,
  );
  const scrollTo = (y: number) =>
    fireEvent.scroll(screen.UNSAFE_getByType(ScrollView), { nativeEvent: { contentOffset: { x: 0, y } } });
  // A finger would cause this event before the press, but `fireEvent.press` calls only `onPress`.
  // Without it the list wouldn't know that the card was touched and would unmount it on scrolling.
  fireEvent(screen.getByText('Farm 1'), 'startShouldSetResponderCapture');
  fireEvent.press(screen.getByText('Farm 1'));
  scrollTo(30_000);
  // The pattern finds the card busy or not, but not Farm 10 or Farm 100.
  expect(screen.queryByText(/Farm 1( |$)/)).toBeNull();
  expect(screen.getByText('Farm 300')).toBeTruthy();
  scrollTo(0);
  expect(screen.getByText('Farm 1 is busy')).toBeTruthy();
});

test('what was loaded stays though a later load fails; without anything there is a way to try again', async () => {
  const view = (load: PagedLoad<string[]>) => (
    <Loaded load={load} loading="Loading…">
      {(names) => <Text>{names.join()}</Text>}
    </Loaded>
  );
  const load = failed();
  await renderInApp(view(load));
  fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  expect(load.refetch).toHaveBeenCalledTimes(1);
  screen.rerender(view({ ...failed(), data: ['Fresh Farms'] }));
  expect(screen.getByText('Fresh Farms')).toBeTruthy();
});

test.each([0, 100])(
  'a footer ends where the keyboard begins, below a header of %d points too',
  async (header) => {
    const screenHeight = 800;
    const keyboardTop = 500;
    await renderInApp(
      <HeaderHeightContext.Provider value={header}>
        <Page footer={<Text>Save</Text>}>
          <Text>Form</Text>
        </Page>
      </HeaderHeightContext.Provider>,
    );
    // Looked up again at each call, because the padding is in the props of the latest draw.
    const page = () => screen.UNSAFE_getByType(KeyboardAvoidingView).findByType(View);
    const height = screenHeight - header;
    await act(async () => {
      // `y` is 0 below a header too, as a layout is relative to its parent. With a header of 100
      // the page is 700 high and needs a padding of 300 to end at 500; reckoned without the header
      // it would get 200 and end at 600, behind the keyboard.
      page().props.onLayout({ persist() {}, nativeEvent: { layout: { x: 0, y: 0, width: 360, height } } });
      DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { screenY: keyboardTop, height: 300 } });
    });
    const { paddingBottom } = StyleSheet.flatten(page().props.style);
    expect(header + height - paddingBottom).toBe(keyboardTop);
  },
);
