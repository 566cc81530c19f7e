/** The illustrations have a palette and measures of their own, apart from the theme's. */
export const IllustrationTokens = {
  primary: '#0099FF',
  primaryDark: '#0077CC',
  primaryLight: '#E6F4FF',
  secondary: '#00C2A8',
  secondaryDark: '#009E8A',
  secondaryLight: '#E6FAF7',
  accent: '#FFB547',
  accentLight: '#FFF4E0',
  success: '#10B981',
  successLight: '#ECFDF5',
  warning: '#F59E0B',
  warningLight: '#FFFBEB',
  danger: '#EF4444',
  dangerLight: '#FEF2F2',
  bg: '#F8FAFC',
  bgDeep: '#EEF2F6',
  surface: '#FFFFFF',
  skin: '#FDBA74',
  skinShadow: '#FB923C',
  hair: '#1E293B',
  uniform: '#0F172A',
  uniformLight: '#334155',
  outline: '#CBD5E1',
  outlineSoft: '#E2E8F0',
  shadow: 'rgba(15, 23, 42, 0.12)',
  shadowDeep: 'rgba(15, 23, 42, 0.2)',
  /** The coordinate space of every scene; a scene is 0.75 × as high as it is wide. */
  viewBox: '0 0 320 240',
  size: { sm: 160, md: 240, lg: 280, xl: 320 },
  characters: {
    chef: 'Chef Arjun',
    manager: 'Manager Meera',
    supplier: 'Supplier Ravi',
    deliveryPartner: 'Delivery Partner',
    cashier: 'Cashier',
  },
} as const;

export type IllustrationVariant = 'default' | 'onPrimary';

export interface SceneProps {
  width?: number;
  height?: number;
  variant?: IllustrationVariant;
  /** The scenes ignore it: they are still drawings, which `AppIllustration` moves. */
  animate?: boolean;
}

export const sceneHeight = (width: number) => Math.round(width * 0.75);
