/*
 * Checks `useCustomerLookup` on fake timers: when it asks, which answers it drops and how it
 * recovers from a failure. The mocked server takes 200 ms and knows one number, so each `pass`
 * places a test at an exact moment of the 400 ms wait or of the request.
 */
import { act, renderHook } from '@testing-library/react-native';
import { crmAPI } from './api';
import { useCustomerLookup } from './useCustomerLookup';

const ASHA = '9876543210';
const getCustomerByPhone = jest.spyOn(crmAPI, 'getCustomerByPhone');
const onFound = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  getCustomerByPhone.mockReset();
  onFound.mockReset();
  getCustomerByPhone.mockImplementation(async (phone) => {
    await new Promise((resolve) => setTimeout(resolve, 200));
    return { data: { data: phone === ASHA ? { found: true, name: 'Asha' } : { found: false } } } as never;
  });
});
afterEach(() => jest.useRealTimers());

/**
 * The async variant lets promises settle between timers, and `act` applies the state changes they
 * cause.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

function typePhone(phone: string) {
  const { result, rerender } = renderHook((typed: string) => useCustomerLookup(typed, onFound), {
    initialProps: phone,
  });
  return { lookup: () => result.current, type: (text: string) => rerender(text) };
}

test('a number is looked up once it is complete and still', async () => {
  const { lookup, type } = typePhone('987654321');
  type(ASHA);
  await pass(300);
  type('987654321');
  // The same ten digits with a space. The short number before it cancelled the first wait after
  // 300 ms, so a full 400 ms starts here.
  type(`98765 ${ASHA.slice(5)}`);
  await pass(399);
  expect(getCustomerByPhone).not.toHaveBeenCalled();
  await pass(1);
  expect(lookup().isSearching).toBe(true);
  await pass(200);
  expect(getCustomerByPhone.mock.calls).toEqual([[ASHA]]);
  expect(lookup()).toMatchObject({ status: 'found', isSearching: false });
  expect(onFound.mock.calls).toEqual([[{ name: 'Asha', phone: ASHA }]]);
});

test('an answer for a number that was changed meanwhile is dropped', async () => {
  const { lookup, type } = typePhone(ASHA);
  // 400 ms of waiting and 100 ms of the request: the answer is still under way when the number
  // changes.
  await pass(500);
  type('9999999999');
  await pass(100);
  expect(onFound).not.toHaveBeenCalled();
  expect(lookup().status).toBe('none');
  // The second number settles 400 ms after it was typed and is answered 200 ms later, which is
  // now.
  await pass(500);
  expect(lookup().status).toBe('new');
});

test('without an answer nothing is said, and staff can ask again', async () => {
  // Fails the first call only; the repeat gets the usual answer.
  getCustomerByPhone.mockRejectedValueOnce(new Error('timeout of 500ms exceeded'));
  const { lookup } = typePhone(ASHA);
  await pass(400);
  expect(lookup()).toMatchObject({ status: 'none', isSearching: false });
  act(() => lookup().search?.());
  await pass(200);
  expect(lookup().status).toBe('found');
});
