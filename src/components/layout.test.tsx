import { renderHook } from '@testing-library/react-native';
import { Dimensions } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { markBox } from './NativeSplashMark';
import { useTabletLayout } from './useTabletLayout';

test.each([
  [600, 420, 0, true, 600],
  [599, 1000, 0, false, 599],
  [1000, 419, 48, false, 952],
  [300, 640, 48, false, 280],
  [800, 600, -10, true, 800],
])('a window of %d × %d with %d taken at the right', (width, height, right, isTablet, room) => {
  const size = { width, height, scale: 1, fontScale: 1 };
  Dimensions.set({ window: size, screen: size });
  const metrics = { frame: { x: 0, y: 0, width, height }, insets: { top: 0, bottom: 0, left: 0, right } };
  const { result } = renderHook(useTabletLayout, {
    wrapper: ({ children }) => <SafeAreaProvider initialMetrics={metrics}>{children}</SafeAreaProvider>,
  });
  expect(result.current).toMatchObject({ isTablet, contentWidth: width, effectiveContentWidth: room });
});

test.each([
  [108, 512, 512, { width: 108, height: 108, borderRadius: 13 }],
  [108, 800, 400, { width: 108, height: 54, borderRadius: 6 }],
  [0, 512, 512, { width: 1, height: 1, borderRadius: 0 }],
])('the brand mark at %d points from a picture of %d × %d', (size, width, height, box) => {
  expect(markBox(size, width, height)).toEqual(box);
});
