import { Colors } from './colors';
import { BorderRadius, Layout } from './spacing';

const framed = { borderWidth: Layout.divider, backgroundColor: Colors.surface, borderColor: Colors.border };

/** White boxes with a thin frame, by the radius of their corners. */
export const Box = {
  md: { ...framed, borderRadius: BorderRadius.md },
  lg: { ...framed, borderRadius: BorderRadius.lg },
} as const;
