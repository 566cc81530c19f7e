import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

export const TABLET_SIDEBAR_BREAKPOINT = 600;
/** A phone on its side is wide enough for a tablet, but not this high. */
export const TABLET_SIDEBAR_MIN_HEIGHT = 420;

/** True for a phone on its side, where screens have to save height. */
export const isLowWindow = (height: number): boolean => height < 520;

export const useIsLowWindow = (): boolean => isLowWindow(useWindowDimensions().height);

const WIDE_FROM = 520;

/** A phone on its side: what stands below each other elsewhere can stand side by side there, to save height. */
export function useIsLowAndWide(): boolean {
  const { width, height } = useWindowDimensions();
  return isLowWindow(height) && width >= WIDE_FROM;
}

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
    /** Always 0: the app has no sidebar. */
    sidebarWidth: 0,
    contentWidth: width,
    /** The window's width without the part at the right that a camera or the device's bar covers. */
    effectiveContentWidth: Math.max(MIN_CONTENT_WIDTH, width - Math.max(0, insets.right)),
  };
}
