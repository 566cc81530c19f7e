/*
 * Draws a name in the middle of an otherwise empty page.
 */
import { Text, View } from 'react-native';

export function ApplicationRoot() {
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center' }}>
      <Text>TAVOLEX POS</Text>
    </View>
  );
}
