/*
 * Asks for the foreground permission and reads the position through expo-location, which is loaded
 * on demand inside each method.
 */
import type { LocationModule } from './types';

export const location: LocationModule = {
  async requestForeground() {
    const { requestForegroundPermissionsAsync } = await import('expo-location');
    return (await requestForegroundPermissionsAsync()).granted;
  },
  async current(accuracy) {
    const { Accuracy, getCurrentPositionAsync } = await import('expo-location');
    // Whatever isn't 'high' gets the balanced accuracy.
    const { coords } = await getCurrentPositionAsync({
      accuracy: accuracy === 'high' ? Accuracy.High : Accuracy.Balanced,
    });
    return { latitude: coords.latitude, longitude: coords.longitude };
  },
};
