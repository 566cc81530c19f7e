import { readText } from '@/utils/serverValues';
import type { MenuItem } from './types';

/** "Mini Thali — Dal + Rice + Roti (Veg)": combos carry what they hold in their name. */
export interface ComboDisplay {
  headline: string;
  includes: string[];
  hasComboBreakdown: boolean;
  variantLabel: string | null;
}

export function parseMenuItemComboDisplay(title: string): ComboDisplay {
  const text = title.trim();
  for (const separator of [' — ', ' – ', ' - ']) {
    const at = text.indexOf(separator);
    if (at < 0) continue;
    const headline = text.slice(0, at).trim();
    const includes = text
      .slice(at + separator.length)
      .split(/[+/|·]/)
      .map((part) => part.trim())
      .filter(Boolean);
    if (headline && includes.length >= 2) {
      const variantLabel = extractComboVariantLabel(includes);
      return { headline, includes, hasComboBreakdown: true, variantLabel };
    }
  }
  return { headline: text, includes: [], hasComboBreakdown: false, variantLabel: null };
}

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

const KIND = /\b(chicken|paneer|mutton|egg|fish|prawn|lamb|beef|non[- ]?veg|veg)\b/i;

/** Which kind of the combo it is: "(Veg)", or the kind of the main dish near the end. */
export function extractComboVariantLabel(includes: readonly string[]): string | null {
  for (const part of [...includes].reverse()) {
    const inBrackets = /\(([^)]+)\)/.exec(part)?.[1]?.trim();
    if (inBrackets) return capitalized(inBrackets);
  }
  for (const part of includes.slice(-2)) {
    const kind = KIND.exec(part)?.[1];
    if (kind) return capitalized(kind);
  }
  return null;
}

export function comboMenuCardTitle(
  { headline, hasComboBreakdown, variantLabel }: ComboDisplay,
  fallback: string,
): string {
  if (!hasComboBreakdown) return fallback;
  return variantLabel ? `${headline} (${variantLabel})` : headline;
}

/** One part more than fits is written out: "+1" would take the same room. */
export function menuItemCardSubtitle(includes: readonly string[], max = 3): string | null {
  if (includes.length === 0) return null;
  if (includes.length <= max + 1) return includes.join(' • ');
  return `${includes.slice(0, max).join(' • ')} +${includes.length - max}`;
}

export const menuItemDescription = ({ description }: MenuItem): string => readText(description);
