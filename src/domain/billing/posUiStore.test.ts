import { usePosUiStore as store } from './posUiStore';

const ui = () => store.getState();

test('badges show 0 to 999', () => {
  const counts = [1500, -3, Number.NaN, 7].map((count) => {
    ui().setGuestQrPendingCount(count);
    return ui().guestQrPendingCount;
  });
  expect(counts).toEqual([999, 0, 0, 7]);

  ui().setOnlineOrdersNewCount(5);
  ui().acknowledgeOnlineOrders(5);
  expect(ui()).toMatchObject({ onlineOrdersAcknowledgedNewCount: 5, onlineOrdersNewCount: 0 });
});

test('the last four categories, each once', () => {
  for (const category of ['A', 'B', 'A', 'C', 'D', 'E', null]) ui().setCategory(category);
  expect(ui()).toMatchObject({ selectedCategory: null, recentCategories: ['E', 'D', 'C', 'A'] });
});

test('a toast is a text or a record of its fields', () => {
  ui().showToast('Saved');
  expect(ui().toast).toMatchObject({ message: 'Saved', type: 'success', duration: 1500, title: null });
  const onAction = () => undefined;
  ui().showToast({ message: 'Gone', type: 'error', title: 'Menu', duration: 900, onAction }, 'info');
  expect(ui().toast).toMatchObject({
    message: 'Gone',
    type: 'error',
    title: 'Menu',
    duration: 900,
    onAction,
  });
  const record = { message: 1, type: 'error' };
  ui().showToast(record, 'info');
  expect(ui().toast).toMatchObject({ message: record, type: 'info' });
});
