/*
 * Runs the customer list inside a real navigator, with the API methods replaced by spies and the
 * dialogs read from the sandbox's recorded calls. The first test follows a segment from the route
 * to the chip and the request; the second goes through the quick-add dialog of an empty list.
 * `beforeEach` puts back an answer of three guests, which a test may override.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { crmAPI } from '@/domain/customers/api';
import { sandbox } from '@/platform/sandbox';
import type { AppStackParamList } from '@/screens/routes';
import { renderInApp } from '@/testing/renderInApp';
import { CustomerListScreen } from './CustomerListScreen';

const Stack = createNativeStackNavigator<AppStackParamList>();
/**
 * Lets a test change the route's params from outside while the screen stays mounted.
 */
const navigation = createNavigationContainerRef<AppStackParamList>();

const listCustomers = jest.spyOn(crmAPI, 'listCustomers');
const createCustomer = jest.spyOn(crmAPI, 'createCustomer');

/**
 * `members` is spread last and so wins over the defaults: `{ name: '' }` makes a guest without a
 * name.
 */
const person = (id: string, members: object) => ({
  id,
  name: `Guest ${id}`,
  phone: '9000000301',
  ...members,
});

/**
 * The cast lets a test pass segments that the route's type rules out, such as 'today'.
 */
const open = (segment?: string) =>
  renderInApp(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator>
        <Stack.Screen
          name="CrmCustomers"
          component={CustomerListScreen}
          initialParams={{ segment } as AppStackParamList['CrmCustomers']}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  );
/**
 * The segment of each request in order, so it also shows when no request was made.
 */
const segments = () => listCustomers.mock.calls.map(([params]) => params?.segment);
/**
 * `getByRole` throws when no such button is selected, so a wrong chip fails here and not in the
 * matcher.
 */
const isChosen = (name: string) => screen.getByRole('button', { name, selected: true });

beforeEach(() => {
  sandbox.reset();
  listCustomers.mockReset().mockImplementation(async () => {
    const data = [
      person('a', { customerType: 'vip', totalOrders: 1, totalSpent: 1234.6, primarySource: 'dine_in' }),
      person('b', { customerType: 'regular', totalOrders: 3 }),
      person('c', { name: '' }),
    ];
    // A total well above the three rows keeps "shown" and "total" apart.
    return { data: { data, pagination: { total: 130 } } } as never;
  });
});

test('opens with the segment of its route, and follows it', async () => {
  await open('vip');
  expect(await screen.findByText('3 shown · 130 total')).toBeTruthy();
  expect(isChosen('VIP')).toBeTruthy();
  // 1234.6 is rounded to whole rupees and 'dine_in' loses its underscore.
  expect(screen.getByText('9000000301 · 1 orders · ₹1,235 · dine in')).toBeTruthy();
  // Guest b has the type 'regular' but three orders.
  expect(screen.getByText('REPEAT')).toBeTruthy();
  expect(screen.getByText('Unnamed customer')).toBeTruthy();

  // 'today' is not a segment of this list, so VIP stays chosen and no request goes out. 'new30' is
  // one, so the chip moves and a second request follows.
  await act(async () => navigation.setParams({ segment: 'today' } as object));
  expect(isChosen('VIP')).toBeTruthy();
  await act(async () => navigation.setParams({ segment: 'new30' }));
  expect(isChosen('New 30d')).toBeTruthy();
  expect(segments()).toEqual(['vip', 'new30']);
  screen.unmount();

  await open('today');
  expect(await screen.findByText('3 shown')).toBeTruthy();
  expect(isChosen('All')).toBeTruthy();
  // "All" is sent to the server as no segment.
  expect(segments().at(-1)).toBeUndefined();
});

test('adds a guest without leaving the list; what was typed outlives a cancelled dialog', async () => {
  // Replaces the three guests with an empty answer, because the dialog is opened from the empty
  // state.
  listCustomers.mockImplementation(async () => ({ data: { data: [] } }) as never);
  createCustomer.mockImplementation(async () => ({ data: { data: { id: 'new' } } }) as never);
  await open();
  const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));
  await screen.findByText('No customers yet');
  await press('Add customer');
  // Only nine digits, so the save stops at the alert and the dialog stays open.
  fireEvent.changeText(screen.getByLabelText('Phone *'), '98220 4567');
  await press('Save');
  expect(sandbox.calls).toContainEqual(
    expect.objectContaining({
      args: expect.arrayContaining(['Customer', 'Enter a valid 10-digit mobile number.']),
    }),
  );
  await press('Cancel');
  await waitFor(() => expect(screen.queryByLabelText('Phone *')).toBeNull());
  await press('Add customer');
  // The draft is still there after "Cancel".
  expect(screen.getByLabelText('Phone *').props.value).toBe('98220 4567');
  fireEvent.changeText(screen.getByLabelText('Phone *'), '+91 98220-45678');
  await press('Save');
  expect(createCustomer).toHaveBeenCalledTimes(1);
  // The plus sign, space and hyphen are gone but the 91 stays, and the blank fields are not sent.
  expect(createCustomer.mock.calls[0]?.[0]).toEqual({ phone: '919822045678' });
  await waitFor(() => expect(screen.queryByLabelText('Phone *')).toBeNull());
});
