import { Colors } from './colors';
import { BorderRadius, Layout, Space } from './spacing';

const thin = { borderWidth: Layout.divider, borderColor: Colors.border };

/** A thin frame, by the radius of its corners. */
export const Frame = {
  md: { ...thin, borderRadius: BorderRadius.md },
  lg: { ...thin, borderRadius: BorderRadius.lg },
} as const;

/** The same around white. */
export const Box = {
  md: { ...Frame.md, backgroundColor: Colors.surface },
  lg: { ...Frame.lg, backgroundColor: Colors.surface },
} as const;

/** Browsers draw an outline around what has the focus. This leaves it out, where a frame shows the focus already. */
export const NoOutline = { outlineStyle: 'solid', outlineWidth: 0 } as const;

/** A text input that fills the frame around it. Give it a height and a font size. */
export const FramedInput = {
  ...NoOutline,
  flex: 1,
  minWidth: 0,
  paddingVertical: Space[2],
  paddingHorizontal: 0,
  color: Colors.textPrimary,
} as const;
