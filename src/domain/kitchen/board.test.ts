import { kitchenStationOf } from '@/server/session/cookStation';
import {
  type Board,
  boardCards,
  EMPTY_BOARD,
  isOnBoard,
  isOutdatedBy,
  newestFirst,
  withList,
  withoutTap,
  withSaved,
  withTap,
  withTold,
} from './board';
import { kitchenLines, kitchenOrderLabel, kitchenTableLabel } from './ticketText';
import type { KitchenOrderCard } from './types';

const line = (_id: string, status = 'pending') => ({ _id, status, name: _id, quantity: 1 });
const order = (_id: string, status: string, ...items: ReturnType<typeof line>[]): KitchenOrderCard => ({
  _id,
  status,
  items,
});
const cardOf = (board: Board, id: string) => boardCards(board).find(({ _id }) => _id === id)!;
/** What the cook sees, such as "a:confirmed naan dal✓". */
const shown = (board: Board) =>
  boardCards(board)
    .filter(isOnBoard)
    .map((card) => {
      const dishes = kitchenLines(card).map(({ name, isDone }) => ` ${name}${isDone ? '✓' : ''}`);
      return `${card._id}:${card.status}${dishes.join('')}`;
    });

const opened = withList(
  EMPTY_BOARD,
  [order('a', 'confirmed', line('naan')), order('b', 'confirmed', line('dal'))],
  1,
);

test('a refused tap takes back its own order only', () => {
  let board = withTap(opened, cardOf(opened, 'a'), 'preparing', 'tap 1');
  board = withTap(board, cardOf(board, 'b'), 'preparing', 'tap 2');
  board = withTold(board, order('c', 'pending', line('soup')), 2);
  board = withTap(board, cardOf(board, 'b'), 'ready', 'tap 3');
  expect(shown(board)).toEqual(['c:pending soup', 'a:preparing naan']);
  board = withoutTap(board, 'tap 1');
  // Its order has gone on since.
  board = withoutTap(board, 'tap 2');
  expect(shown(board)).toEqual(['c:pending soup', 'a:confirmed naan']);
  expect(shown(withoutTap(board, 'tap 3'))).toEqual([
    'c:pending soup',
    'a:confirmed naan',
    'b:confirmed dal',
  ]);
});

test('a list counts for the moment at which it was asked for', () => {
  let board = withTold(opened, order('c', 'pending', line('soup')), 3);
  board = withTap(board, cardOf(board, 'a'), 'ready', 'tap');
  board = withSaved(board, ['tap'], 4);
  const asOfBefore = withList(board, opened.listed, 2);
  expect(shown(asOfBefore)).toEqual(['c:pending soup', 'b:confirmed dal']);
  const newer = withList(asOfBefore, [order('b', 'preparing', line('dal'))], 5);
  expect(shown(newer)).toEqual(['b:preparing dal']);
  expect(withList(newer, opened.listed, 4)).toBe(newer);
});

test('what is added to an order brings it back, with what is cooked already marked', () => {
  let board = withTap(opened, cardOf(opened, 'a'), 'ready', 'tap');
  board = withTold(board, order('a', 'pending', line('tea')), 2);
  expect(shown(board)).toEqual(['a:pending naan✓ tea', 'b:confirmed dal']);
  // The same event again.
  board = withTold(board, order('a', 'pending', line('tea')), 3);
  const listed = [order('a', 'confirmed', line('naan', 'ready'), line('tea'))];
  board = withList(withSaved(board, ['tap'], 4), listed, 5);
  expect(shown(board)).toEqual(['a:confirmed naan✓ tea']);
  expect(shown(withTap(board, cardOf(board, 'a'), 'ready', 'tap 2'))).toEqual([]);
});

test('a dish that the server took for done before the cook saw it is cooked all the same', () => {
  // He taps without a network; until the tap arrives, tea has been added.
  let board = withTap(opened, cardOf(opened, 'a'), 'ready', 'tap 1');
  board = withSaved(board, ['tap 1'], 2);
  const listed = [order('a', 'ready', line('naan', 'ready'), line('tea', 'ready'))];
  board = withList(board, listed, 3);
  expect(shown(board)).toEqual(['a:pending naan✓ tea']);
  board = withSaved(withTap(board, cardOf(board, 'a'), 'preparing', 'tap 2'), ['tap 2'], 4);
  board = withList(board, listed, 5);
  expect(boardCards(board).map(({ status }) => status)).toEqual(['preparing']);
  board = withSaved(withTap(board, cardOf(board, 'a'), 'ready', 'tap 3'), ['tap 3'], 6);
  board = withList(board, listed, 7);
  expect([shown(board), board.changes]).toEqual([[], {}]);
});

test('more of a dish than the cook has seen is to be cooked, and marked while the rest is in the pan', () => {
  let board = withTap(opened, cardOf(opened, 'a'), 'preparing', 'tap');
  const grown = { ...line('naan'), quantity: 3 };
  board = withList(
    withSaved(board, ['tap'], 2),
    [order('a', 'preparing', grown, line('dal', 'preparing'))],
    3,
  );
  expect(boardCards(board)[0]).toMatchObject({ status: 'pending' });
  const [card] = [order('a', 'confirmed', grown, line('dal', 'preparing'), line('tea', 'ready'))];
  expect(kitchenLines(card!).map(({ isAdded }) => isAdded)).toEqual([true, false, false]);
  expect(kitchenLines(order('b', 'confirmed', grown))[0]?.isAdded).toBe(false);
});

test('the list is read anew when somebody else has changed what a card shows, and only then', () => {
  const card = order('a', 'confirmed', line('naan'), line('dal'));
  const others = [line('naan'), line('dal'), line('beer', 'ready')];
  const changes: [KitchenOrderCard, boolean][] = [
    [order('a', 'confirmed', ...others), false],
    [{ _id: 'a', status: 'confirmed' }, true],
    [order('a', 'cancelled', ...others), true],
    [order('a', 'confirmed', line('naan')), true],
    [order('a', 'confirmed', line('naan'), { ...line('dal'), quantity: 2 }), true],
    [order('a', 'preparing', line('naan', 'preparing'), line('dal', 'preparing')), true],
  ];
  for (const [next, isNews] of changes) expect([next, isOutdatedBy(card, next)]).toEqual([next, isNews]);
  expect(isOutdatedBy(order('a', 'completed', line('naan')), order('a', 'completed'))).toBe(false);
});

test('an order comes to the top when the cook is called for it', () => {
  const cards = ['new', 'newer', 'old', 'extended'].map((id) => order(id, 'confirmed'));
  const names = newestFirst(cards, new Set(['gone', 'new', 'extended'])).map(({ _id }) => _id);
  expect(names).toEqual(['extended', 'new', 'newer', 'old']);
});

test('cards are named as the cook calls the orders', () => {
  const names: [KitchenOrderCard, string, string][] = [
    [{ orderNumber: 1043, table: { tableNumber: 4 } }, 'Order #1043', 'Table 4'],
    [{ orderNumber: '7', tableNumber: 'T2' }, 'Order #7', 'Table T2'],
    [{ tokenNumber: 'A007', orderType: 'Takeaway' }, 'Pickup #A007', 'Parcel'],
    [{ orderType: 'delivery' }, 'New order', 'Kitchen'],
    [{ tokenNumber: 12, orderType: 'counter', customerName: ' Ravi ' }, 'Pickup #12', 'Pickup #12 · Ravi'],
    [{ tokenNumber: 12, orderType: 'counter' }, 'Pickup #12', 'Pickup #12'],
    [{ orderType: 'counter' }, 'New order', 'Counter QR'],
  ];
  for (const [card, label, place] of names) {
    expect([kitchenOrderLabel(card), kitchenTableLabel(card)]).toEqual([label, place]);
  }
  expect([' BAR', 'dessert', 'tandoor', undefined].map(kitchenStationOf)).toEqual([
    'bar',
    'dessert',
    'kitchen',
    'kitchen',
  ]);
  const items = [
    { menuItem: { name: 'Butter Chicken' }, snapshotName: 'Butter Chicken (Half)', quantity: 0 },
    { customName: 'Birthday cake', qty: 2, notes: ' No egg ' },
    {},
  ];
  expect(kitchenLines({ items }).map(({ quantity, name, notes }) => [quantity, name, notes])).toEqual([
    [1, 'Butter Chicken (Half)', ''],
    [2, 'Birthday cake', 'No egg'],
    [1, 'Item', ''],
  ]);
});
