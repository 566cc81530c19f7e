/*
 * Drives the waste form through two saves that both fail, with the reason changed in between, and
 * checks that the second request repeats the key of the first. The ingredient list comes from a
 * mocked HTTP client, and the stock call is mocked to reject.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { rawMaterialAPI } from '@/domain/inventory/api';
import { apiClient } from '@/server/http/client';
import { useAuthStore } from '@/server/session/authStore';
import { renderInApp } from '@/testing/renderInApp';
import { WastageFormScreen } from './WastageFormScreen';

const Stack = createNativeStackNavigator();

test('another reason after a lost reply makes no second waste', async () => {
  useAuthStore.setState({ user: { restaurantId: 'r1' } as never });
  const data = [{ _id: 'paneer', name: 'Paneer', unit: 'kg', currentStock: 4 }];
  jest.spyOn(apiClient, 'get').mockResolvedValue({ data: { data } });
  const adjust = jest.spyOn(rawMaterialAPI, 'adjustStock').mockRejectedValue(new Error('No reply'));
  await renderInApp(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="WastageForm" component={WastageFormScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  fireEvent.changeText(await screen.findByPlaceholderText(/^Search/), 'Paneer');
  fireEvent.press(screen.getByText('Paneer'));
  fireEvent.changeText(screen.getByPlaceholderText('0'), '2');
  // The async act lets the rejected write settle, so the second press doesn't meet a save still
  // running.
  const save = () => act(async () => void fireEvent.press(screen.getByRole('button', { name: /^Save/ })));
  await save();
  fireEvent.press(screen.getByText('Expired'));
  await save();
  const [first, second] = adjust.mock.calls;
  // No chip was pressed before the first save, so it carries the form's preset reason.
  expect([first?.[1].reason, second?.[1].reason]).toEqual(['Kitchen waste', 'Expired']);
  // The third argument is the key: the retry must send the same one.
  expect(second?.[2]).toBe(first?.[2]);
});
