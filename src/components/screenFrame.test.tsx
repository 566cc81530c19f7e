/*
 * Walks between a list and a detail screen in a real native stack, to check the two-line header's
 * back button and the reading anew on return together. `Orders` stays mounted below `Order`, so
 * coming back is a change of focus and no new mount.
 */
import { NavigationContainer, useNavigation } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { renderInApp } from '@/testing/renderInApp';
import { useScreenHeader } from './ScreenHeader';
import { useRefetchOnReturn } from './useRefetchOnReturn';

/**
 * Shared by both rounds and not cleared between them, so the counts add up.
 */
const refetch = jest.fn();

function Orders() {
  const navigation = useNavigation<{ navigate(name: string): void }>();
  useRefetchOnReturn(() => refetch());
  return <Text onPress={() => navigation.navigate('Order')}>All orders</Text>;
}

function Order() {
  useScreenHeader({ title: 'PO-12', subtitle: 'Fresh Farms' });
  return <Text>Rice</Text>;
}

const Stack = createNativeStackNavigator();

test('the way back in a header of two lines leads to a list that is read anew', async () => {
  await renderInApp(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Orders" component={Orders} />
        <Stack.Screen name="Order" component={Order} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  expect(refetch).not.toHaveBeenCalled();
  // Round one expects 0 calls after leaving and 1 after the return, round two 1 and 2: leaving
  // alone reads nothing.
  for (const times of [1, 2]) {
    await act(async () => fireEvent.press(screen.getByText('All orders')));
    expect(screen.getByText('Fresh Farms')).toBeTruthy();
    expect(refetch).toHaveBeenCalledTimes(times - 1);
    await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Back' })));
    expect(refetch).toHaveBeenCalledTimes(times);
  }
});
