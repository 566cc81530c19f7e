/*
 * Checks the menu grid with a thousand dishes: that its reused rows show the right dishes after
 * any scrolling, and that a press counts only for the dish on which the touch began. Dishes are
 * found through their accessibility labels, whose numbers tell their places in the list.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';
import { renderInApp } from '@/testing/renderInApp';
import { billingGridLayout } from './gridLayout';
import { MenuGrid } from './MenuGrid';

/**
 * Name, id and price carry the index, so "Dish 500" is `items[500]`.
 */
const items = Array.from({ length: 1000 }, (_, n) => ({ _id: `d${n}`, name: `Dish ${n}`, price: n }));
const actions = { add: jest.fn(), quickAdd: jest.fn(), openDetails: jest.fn(), markAvailable: jest.fn() };
const layout = billingGridLayout(360, 800);

const grid = (shown: typeof items, contentKey = '') => (
  <MenuGrid
    items={shown}
    layout={layout}
    actions={actions}
    busyIds={new Set()}
    inventoryEnabled={false}
    contentKey={contentKey}
    head={null}
    foot={null}
  />
);

/**
 * Sorted, because reused rows are mounted in an order that differs from their order on the screen.
 */
const shownDishes = () =>
  screen
    .getAllByLabelText(/^Add Dish/)
    .map(({ props }) => Number(/\d+/.exec(props.accessibilityLabel)?.[0]))
    .sort((a, b) => a - b);

/**
 * The head is null, so a row's offset is simply its number times the row height. The empty `act`
 * lets the deferred rows render before anything is read.
 */
async function scrollTo(row: number) {
  const y = row * layout.rowHeight;
  fireEvent.scroll(screen.UNSAFE_getByType(ScrollView), { nativeEvent: { contentOffset: { x: 0, y } } });
  await act(async () => {});
}

test('a long menu shows the dishes at its place, whatever the way there', async () => {
  const { rerender } = await renderInApp(grid(items));
  expect(shownDishes()[0]).toBe(0);
  const cardCount = shownDishes().length;
  expect(cardCount).toBeLessThan(40);

  // Single steps, long jumps both ways, and a place near the end: two dishes a row make 500 rows,
  // the last being 499.
  for (const row of [1, 2, 3, 250, 249, 400, 7, 498]) {
    await scrollTo(row);
    const shown = shownDishes();
    expect(shown).toHaveLength(cardCount);
    // The numbers must run on without a gap or a repeat.
    expect(shown).toEqual(shown.map((_, place) => shown[0]! + place));
    expect(shown).toEqual(expect.arrayContaining([2 * row, 2 * row + 1]));
  }

  // Starts from far down the list, so this also covers the way back to the top with only two rows
  // left.
  rerender(grid(items.slice(500, 503), 'search'));
  await act(async () => {});
  expect(shownDishes()).toEqual([500, 501, 502]);
  rerender(grid(items));
  await act(async () => {});
  expect(shownDishes()[0]).toBe(0);
});

test('a tap never counts for a dish that came under the finger meanwhile', async () => {
  const { rerender } = await renderInApp(grid(items));
  // The touch begins on Dish 0, then the same card gets Dish 500 before the press arrives.
  fireEvent(screen.getByLabelText('Add Dish 0'), 'touchStart');
  rerender(grid(items.slice(500), 'search'));
  await act(async () => {});
  const plus = screen.getByLabelText('Add Dish 500');
  fireEvent.press(plus);
  expect(actions.add).not.toHaveBeenCalled();

  // A touch that begins on the new dish makes the next press count.
  fireEvent(plus, 'touchStart');
  fireEvent.press(plus);
  expect(actions.add).toHaveBeenCalledWith(items[500]);
});
