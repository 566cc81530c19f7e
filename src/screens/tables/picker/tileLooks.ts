import type { IconName } from '@/components/Icon';
import type { TableDisplayStatus } from '@/domain/tables/tableStatus';
import { Colors } from '@/theme';

interface TileLook {
  icon: IconName;
  /** Colour of the strip at the top, and of the text on it. */
  strip: string;
  ink: string;
  tile: { backgroundColor: string; borderColor: string; borderWidth?: number; borderStyle?: 'dashed' };
}

/** For people who can't tell red from green, strips differ in brightness and icon. A thick frame means: staff needed. */
export const tileLooks: Record<TableDisplayStatus | 'selected', TileLook> = {
  available: {
    icon: 'ellipse-outline',
    strip: 'transparent',
    ink: '#085041',
    tile: { backgroundColor: Colors.surface, borderColor: '#B7DCCF' },
  },
  occupied: {
    icon: 'people',
    strip: '#8C2323',
    ink: Colors.surface,
    tile: { backgroundColor: '#FFF9F9', borderColor: '#8C2323' },
  },
  qr_pending: {
    icon: 'notifications',
    strip: '#FDA85C',
    ink: '#431407',
    tile: { backgroundColor: '#FFEDD5', borderColor: '#B93815', borderWidth: 4 },
  },
  reserved: {
    icon: 'calendar',
    strip: '#FDE68A',
    ink: '#713F12',
    tile: { backgroundColor: '#FFFBF0', borderColor: '#B45309', borderStyle: 'dashed', borderWidth: 2 },
  },
  cleaning: {
    icon: 'sparkles',
    strip: '#D5D9DF',
    ink: '#27303B',
    tile: { backgroundColor: '#ECEEF1', borderColor: '#D5D9DF' },
  },
  selected: {
    icon: 'checkmark-circle',
    strip: Colors.primary,
    ink: Colors.textInverse,
    tile: { backgroundColor: Colors.primarySubtle, borderColor: Colors.primary, borderWidth: 4 },
  },
};
