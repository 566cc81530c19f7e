import { Colors } from './colors';
import { BorderRadius, Layout, Space } from './spacing';

const framed = { borderWidth: Layout.divider, backgroundColor: Colors.surface, borderColor: Colors.border };

/** White boxes with a thin frame, by the radius of their corners. */
export const Box = {
  md: { ...framed, borderRadius: BorderRadius.md },
  lg: { ...framed, borderRadius: BorderRadius.lg },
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
