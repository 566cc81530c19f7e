/*
 * Draws a supplier's initials in a tile whose letters and look both come from the name.
 */
import { Initials } from '@/components/Initials';
import { vendorAvatarTheme, vendorInitials } from '@/domain/procurement/vendorNames';
import { Colors } from '@/theme';

/**
 * The corner radius grows with the size: 40 × 0.32 = 12.8, rounded to 13.
 */
export const SupplierAvatar = ({ name, size = 40 }: { name: string; size?: number }) => (
  <Initials
    letters={vendorInitials(name)}
    size={size}
    radius={Math.round(size * 0.32)}
    look={vendorAvatarTheme(name, Colors)}
  />
);
