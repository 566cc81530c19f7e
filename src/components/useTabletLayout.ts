import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

export const TABLET_SIDEBAR_BREAKPOINT = 600;
/** Keeps a phone held sideways from counting as a tablet. */
export const TABLET_SIDEBAR_MIN_HEIGHT = 420;

/** A phone on its side: each point of height counts. */
export const isLowWindow = (height: number): boolean => height < 520;

export const useIsLowWindow = (): boolean => isLowWindow(useWindowDimensions().height);

const MIN_CONTENT_WIDTH = 280;

export const useTabletLayoutBreakpoint = (width: number, height: number) =>
  width >= TABLET_SIDEBAR_BREAKPOINT && height >= TABLET_SIDEBAR_MIN_HEIGHT;

/** Whether the window has room for the wider layouts, and how much of it; follows rotation and split screen. */
export function useTabletLayout() {
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  return {
    isTablet: useTabletLayoutBreakpoint(width, height),
    windowWidth: width,
    windowHeight: height,
    /** There is no sidebar. */
    sidebarWidth: 0,
    contentWidth: width,
    /** What is left beside the right-hand inset. */
    effectiveContentWidth: Math.max(MIN_CONTENT_WIDTH, width - Math.max(0, insets.right)),
  };
}
