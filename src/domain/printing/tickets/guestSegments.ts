import { cartLinesFromOrderPayload } from '@/domain/orders/rules/cartLines';
import type { CartLine, PosOrder, PosOrderItem, QrOrderSegment } from '@/domain/orders/types';

/** The number that tickets of additions carry: 1 for the first. Null for any other ticket. */
export function qrKotExtensionNo(kind: string, version?: number | null): number | null {
  if (kind.toUpperCase() !== 'ADD') return null;
  return version && Number.isFinite(version) && version >= 2 ? version - 1 : 1;
}

const segmentsOf = (order: PosOrder | null | undefined) => order?.qrOrderSegments ?? [];

const isAddOn = ({ kind, items }: QrOrderSegment) => kind !== 'initial' && Boolean(items?.length);
const versionOf = ({ version }: QrOrderSegment) => Number(version) || 0;

/** A guest's addition in the order's version `version`. */
export const addOnOf = (order: PosOrder | null | undefined, version: number): QrOrderSegment | undefined =>
  segmentsOf(order).find((one) => version > 0 && isAddOn(one) && versionOf(one) === Number(version));

export const addonItemsFromQrSegments = (
  order: PosOrder | null | undefined,
  { version = 0 }: { version?: number },
): readonly PosOrderItem[] => addOnOf(order, version)?.items ?? [];

export function latestAddOn(order: PosOrder | null | undefined): QrOrderSegment | undefined {
  const addOns = segmentsOf(order).filter(isAddOn);
  const newest = Math.max(...addOns.map(versionOf));
  return addOns.findLast((one) => versionOf(one) === newest);
}

export interface TitledSegment {
  kind: 'initial' | 'addon';
  version: number;
  extensionNo: number | null;
  items: CartLine[];
  createdAt?: string;
  pendingAccept: boolean;
  title: string;
  subtitle?: string;
}

const TEXTS = {
  en: {
    initial: 'Original order',
    addOn: (n: number) => `Added items · Extension ${n}`,
    pending: 'Awaiting accept',
  },
  hi: {
    initial: 'पहला ऑर्डर',
    addOn: (n: number) => `जोड़े गए · एक्सटेंशन ${n}`,
    pending: 'स्वीकृति की प्रतीक्षा',
  },
};

/** What guests sent, submission by submission, as the table's sheet shows it. */
export function qrOrderSegmentsFromOrder(
  order: PosOrder | null | undefined,
  language: string = 'en',
): TitledSegment[] {
  const texts = language === 'hi' ? TEXTS.hi : TEXTS.en;
  return segmentsOf(order).flatMap((segment) => {
    const items = cartLinesFromOrderPayload({ items: segment.items });
    if (items.length === 0) return [];
    const kind = segment.kind === 'initial' ? 'initial' : 'addon';
    const version = versionOf(segment) || 1;
    const ownNo = Number(segment.extensionNo) || 0;
    const extensionNo = ownNo > 0 ? ownNo : kind === 'addon' ? qrKotExtensionNo('ADD', version) : null;
    const pendingAccept = Boolean(segment.pendingAccept);
    return {
      kind,
      version,
      extensionNo,
      items,
      ...(segment.createdAt && { createdAt: String(segment.createdAt) }),
      pendingAccept,
      title: kind === 'initial' ? texts.initial : texts.addOn(extensionNo ?? 1),
      ...(pendingAccept && { subtitle: texts.pending }),
    };
  });
}
