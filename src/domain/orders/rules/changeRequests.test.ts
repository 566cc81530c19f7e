import {
  formatCustomerOrderRequestDiffSummary,
  hasPendingCustomerOrderRequest,
  pendingCustomerOrderRequest,
} from './changeRequests';

test('a request is read in either form and told in one line', () => {
  const pendingCustomerRequest = {
    requestId: 'r1',
    type: 'MODIFY',
    addedItems: [{ name: 'Tea', requestedQuantity: 2 }, {}],
    removedItems: [{ name: 'Bun', delta: -1 }],
    quantityChanges: [
      { name: 'Rice', previousQuantity: 2, requestedQuantity: '3' },
      { name: 'Dal', requestedQuantity: 1.5 },
    ],
  };
  const request = pendingCustomerOrderRequest({ pendingCustomerRequest });
  expect(request?.type).toBe('modify');
  expect(formatCustomerOrderRequestDiffSummary(request)).toBe(
    '+2 Tea · +1 Item · −1 Bun · Rice: 2→3 · Dal: ?→1.5',
  );

  const answered = { ...pendingCustomerRequest, status: 'accepted' };
  const pendingOrderRequest = { _id: 'r2', type: 'cancel', createdAt: '2025-03-05', addedItems: [] };
  const second = pendingCustomerOrderRequest({ pendingCustomerRequest: answered, pendingOrderRequest });
  expect(second).toEqual({ requestId: 'r2', type: 'cancel', requestedAt: '2025-03-05' });
  expect(formatCustomerOrderRequestDiffSummary(second)).toBe('');
  expect(hasPendingCustomerOrderRequest({ pendingCustomerRequest: answered })).toBe(false);
});
