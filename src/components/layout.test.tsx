/*
 * Checks how layout code reacts to window size, insets and text scale. The tests set the window
 * through `Dimensions` before rendering, because components read it while they render. No real
 * layout happens here, so tests that need a measured width send a `layout` event by hand and then
 * read the resulting styles or props.
 */
import { fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { Dimensions, ScrollView, StyleSheet } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { renderInApp } from '@/testing/renderInApp';
import { FloatingButton } from './FloatingButton';
import { markBox } from './NativeSplashMark';
import { StatTiles } from './StatTiles';
import { useTabletLayout } from './useTabletLayout';

// The first three rows fix the limits: 600 × 420 is a tablet, one point less in either direction
// is not. The usable width is the window less the inset, 1000 - 48 = 952, but never under 280,
// though 300 - 48 is 252. A negative inset counts as 0.
test.each([
  [600, 420, 0, true, 600],
  [599, 1000, 0, false, 599],
  [1000, 419, 48, false, 952],
  [300, 640, 48, false, 280],
  [800, 600, -10, true, 800],
])('a window of %d × %d with %d taken at the right', (width, height, right, isTablet, room) => {
  const size = { width, height, scale: 1, fontScale: 1 };
  Dimensions.set({ window: size, screen: size });
  // Given as initial metrics, since the provider would otherwise wait for a native measurement
  // before it draws its children.
  const metrics = { frame: { x: 0, y: 0, width, height }, insets: { top: 0, bottom: 0, left: 0, right } };
  const { result } = renderHook(useTabletLayout, {
    wrapper: ({ children }) => <SafeAreaProvider initialMetrics={metrics}>{children}</SafeAreaProvider>,
  });
  expect(result.current).toMatchObject({ isTablet, contentWidth: width, effectiveContentWidth: room });
});

// The longer side takes the size and the other keeps the picture's proportions, so 800 × 400
// becomes 108 × 54. The radius follows the smaller side. A size of 0 still gives a box of one
// point.
test.each([
  [108, 512, 512, { width: 108, height: 108, borderRadius: 13 }],
  [108, 800, 400, { width: 108, height: 54, borderRadius: 6 }],
  [0, 512, 512, { width: 1, height: 1, borderRadius: 0 }],
])('the brand mark at %d points from a picture of %d × %d', (size, width, height, box) => {
  expect(markBox(size, width, height)).toEqual(box);
});

test.each([1, 1.3])(
  'an amount and the words of its label stay whole where the device shows text %d times as large',
  (fontScale) => {
    const size = { width: 360, height: 800, scale: 1, fontScale };
    Dimensions.set({ window: size, screen: size });
    render(<StatTiles stats={[{ label: 'Sales of takeaways', value: '₹1,23,45,678.25' }]} />);
    // A function, because each layout event may redraw the text and the style has to be read
    // afresh.
    const figure = () => screen.getByText('₹1,23,45,678.25');
    fireEvent(figure().parent!, 'layout', { nativeEvent: { layout: { width: 130 } } });
    const { fontSize } = StyleSheet.flatten(figure().props.style);
    // The amount has eleven wide characters and four narrow ones.
    expect(fontSize * fontScale * (11 + 4 / 2) * 0.62).toBeLessThanOrEqual(130);
    // Keeps the test from passing with tiny text. The check above allows at most 130 / (13 ×
    // 0.62), about 16.1 as shown on the device.
    expect(fontSize * fontScale).toBeGreaterThan(13);

    fireEvent(figure().parent!, 'layout', { nativeEvent: { layout: { width: 75 } } });
    const label = StyleSheet.flatten(screen.getByText('Sales of takeaways').props.style);
    // A label may wrap between words, so only its longest word has to fit: nine letters at 0.57
    // each allow about 14.6 on 75 points.
    expect(label.fontSize * fontScale * 'takeaways'.length * 0.57).toBeLessThanOrEqual(75);
  },
);

test('labels beside each other have one size, though only one of them needs a small one', () => {
  const labels = ['Ingredients', 'Low stock'];
  render(<StatTiles stats={labels.map((label) => ({ label, value: 37 }))} />);
  // Only the first figure's surroundings get a width. At 0.57 per letter "Ingredients" allows
  // about 11.2 on 70 points, while "stock" would allow far more, yet the second label has to
  // shrink as well.
  fireEvent(screen.getAllByText('37')[0]!.parent!, 'layout', { nativeEvent: { layout: { width: 70 } } });
  const sizes = labels.map((label) => StyleSheet.flatten(screen.getByText(label).props.style).fontSize);
  expect(sizes[0]).toBeLessThan(12);
  expect(sizes[1]).toBe(sizes[0]);
});

test.each([
  [640, 1, true],
  [640, 1.3, false],
  [360, 1, false],
])(
  'in a window %d high, with text %d times as large, the floating button shows its label: %s',
  async (height, fontScale, hasLabel) => {
    const size = { width: 360, height, scale: 1, fontScale };
    Dimensions.set({ window: size, screen: size });
    await renderInApp(<FloatingButton label="Add" onPress={() => {}} />);
    // The accessible name has to remain even where the visible label is dropped.
    expect(screen.getByRole('button', { name: 'Add' })).toBeTruthy();
    expect(screen.queryByText('Add') !== null).toBe(hasLabel);
  },
);

test.each([
  [328, 132, 4],
  [328, 116, 4],
  [608, 132, 6],
])('a row of %d points cuts no figure of tiles of %d', (room, tileWidth, count) => {
  const stats = Array.from({ length: count }, (_, place) => ({ label: `Day ${place}`, value: '₹48.4K' }));
  render(<StatTiles tileWidth={tileWidth} stats={stats} />);
  const row = screen.UNSAFE_getByType(ScrollView);
  fireEvent(row, 'layout', { nativeEvent: { layout: { width: room } } });
  // Read after the event, as the spacing depends on the measured width. An interval of 140 in a
  // row of 328, for instance, would leave 48 points of a cut tile and fail below.
  const tileAndGap = row.props.snapToInterval;
  expect(tileAndGap).toBeGreaterThan(tileWidth);
  // Only the border of the last visible tile shows, not its figure.
  expect(room % tileAndGap).toBeLessThan(10);
});
