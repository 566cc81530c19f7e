import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';
import type { ThemeColors } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { readText } from '@/utils/serverValues';
import { faint } from './orderLabels';
import type { PurchaseVendor } from './types';

export const vendorDisplayName = (vendor: Pick<PurchaseVendor, 'name'> | null): string =>
  vendor ? vendor.name || 'Vendor' : '—';

/** For a choice among vendors: where some have the same name, their phone numbers tell them apart. */
export function vendorChoices(vendors: readonly PurchaseVendor[]): { value: string; label: string }[] {
  const nameOf = ({ name }: PurchaseVendor) => name.toLowerCase();
  return vendors.map((vendor) => {
    const isAlone = vendors.every((other) => other === vendor || nameOf(other) !== nameOf(vendor));
    const { _id, name, phone } = vendor;
    return { value: _id, label: isAlone || !phone ? name : `${name} · ${phone}` };
  });
}

export const vendorGstin = (vendor: PurchaseVendor | null): string | undefined =>
  vendor?.gstin.trim() || undefined;

/** How the restaurant signs what it sends to vendors. */
export const restaurantDisplayName = (user: AuthUser | null): string =>
  readText(restaurantOf(user)?.name) || 'Our Restaurant';

export function vendorAvatarTheme(name: string, colors: ThemeColors) {
  const { primarySubtle, primary, primaryTintBorder, infoBg, info } = colors;
  const looks = [
    { bg: primarySubtle, fg: primary, border: primaryTintBorder },
    { bg: infoBg, fg: info, border: faint(info) },
    { bg: colors.successBg, fg: colors.success, border: faint(colors.success) },
    { bg: colors.warningBg, fg: colors.warning, border: faint(colors.warning) },
  ];
  let place = 0;
  for (let i = 0; i < name.length; i++) place = (place + name.charCodeAt(i) * (i + 1)) % looks.length;
  return looks[place]!;
}

/** "FF" for "Fresh Farms Ltd", "ME" for "metro". */
export function vendorInitials(name: string): string {
  const [first = '', second] = name.trim().split(/\s+/);
  const letters = second ? firstLetters(first, 1) + firstLetters(second, 1) : firstLetters(first, 2);
  return letters.toUpperCase() || 'VN';
}
